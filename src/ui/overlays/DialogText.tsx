import DialogContent from '@mui/material/DialogContent'
import type { ReactNode } from 'react'
import styles from './overlays.module.css'

/** The text of a dialog, with space between its paragraphs. */
export const DialogText = ({ children }: { children: ReactNode }) => (
  <DialogContent className={styles.text}>{children}</DialogContent>
)
