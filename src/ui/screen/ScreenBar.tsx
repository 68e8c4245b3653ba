import ArrowBackIcon from '@mui/icons-material/ArrowBack'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import type { ReactNode } from 'react'
import { pageStackProvider } from '../pages'
import { useNotifier, usePart } from '../state'
import styles from './screen.module.css'

interface ScreenBarProps {
  title: string
  /** Where "back" leads when nothing lies below the page; null for a tab, which then has no way back. */
  fallback?: string | null
  /** The actions at its end. */
  children?: ReactNode
}

export function ScreenBar({ title, fallback = '/', children }: ScreenBarProps) {
  const stack = useNotifier(pageStackProvider)
  const canGoBack = usePart(pageStackProvider, ({ pages }) => pages.length > 1) || fallback !== null
  return (
    <header className={styles.bar}>
      {canGoBack && (
        <Tooltip title="Kembali">
          <IconButton color="primary" onClick={() => stack.back(fallback ?? undefined)}>
            <ArrowBackIcon />
          </IconButton>
        </Tooltip>
      )}
      <h1>{title}</h1>
      {children}
    </header>
  )
}
