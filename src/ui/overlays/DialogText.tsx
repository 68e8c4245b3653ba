import DialogContent from '@mui/material/DialogContent'
import type { ReactNode } from 'react'
import styles from './overlays.module.css'

/** What a dialog says; its paragraphs stand apart. */
export const DialogText = ({ children }: { children: ReactNode }) => (
  <DialogContent className={styles.text}>{children}</DialogContent>
)
