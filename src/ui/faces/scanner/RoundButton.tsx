import Tooltip from '@mui/material/Tooltip'
import type { ReactNode } from 'react'
import styles from './scanner.module.css'

interface RoundButtonProps {
  label: string
  onClick: () => void
  children: ReactNode
}

/** Lies over the camera's picture, whatever that shows. */
export function RoundButton({ label, onClick, children }: RoundButtonProps) {
  return (
    <Tooltip title={label}>
      <button type="button" className={styles.round} onClick={onClick}>
        {children}
      </button>
    </Tooltip>
  )
}
