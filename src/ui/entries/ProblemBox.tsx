import ErrorIcon from '@mui/icons-material/ErrorOutlineOutlined'
import styles from './entries.module.css'

const comeIntoView = (box: HTMLElement | null) => box?.scrollIntoView({ block: 'nearest' })

/** Why a form was refused as a whole; a single entry has a `problem` of its own. */
export function ProblemBox({ text }: { text: string }) {
  return (
    <div ref={comeIntoView} className={styles.problemBox} role="alert">
      <ErrorIcon fontSize="small" />
      {text}
    </div>
  )
}
