import ErrorIcon from '@mui/icons-material/ErrorOutlineOutlined'
import { useEffect, useRef } from 'react'
import styles from './entries.module.css'

/** Why a form was refused as a whole; a single entry has a `problem` of its own. */
export function ProblemBox({ text }: { text: string }) {
  const box = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // The pressed button may be a whole screen further down, where this message would not be seen.
    box.current?.scrollIntoView({ block: 'nearest' })
  }, [])
  return (
    <div ref={box} className={styles.problemBox} role="alert">
      <ErrorIcon fontSize="small" />
      {text}
    </div>
  )
}
