import ArrowBackIcon from '@mui/icons-material/ArrowBack'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import type { ReactNode } from 'react'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier } from '@/ui/state'
import styles from './pieces.module.css'

interface ScreenBarProps {
  title: string
  /** Where "back" leads when nothing lies below the page. */
  fallback?: string
  /** The actions at its end. */
  children?: ReactNode
}

export function ScreenBar({ title, fallback, children }: ScreenBarProps) {
  const stack = useNotifier(pageStackProvider)
  return (
    <header className={styles.bar}>
      <Tooltip title="Kembali">
        <IconButton onClick={() => stack.back(fallback)}>
          <ArrowBackIcon />
        </IconButton>
      </Tooltip>
      <h1>{title}</h1>
      {children}
    </header>
  )
}
