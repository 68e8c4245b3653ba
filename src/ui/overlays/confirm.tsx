import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogTitle from '@mui/material/DialogTitle'
import type { ReactNode } from 'react'
import type { Container } from '@/core/state'
import { tintOf } from '../pieces'
import { DialogText } from './DialogText'
import { overlaysProvider } from './overlays'
import styles from './overlays.module.css'

export interface Question {
  icon?: ReactNode
  title: string
  text: ReactNode
  confirm: string
  /** Left out for a notice that only wants to be read. */
  cancel?: string
  danger?: boolean
  /** The colour of the confirming button and the icon, where they have one of their own. */
  accent?: string
  dismissible?: boolean
}

/** Asks one question; true only when it was confirmed. */
export const confirm = async (container: Container, question: Question): Promise<boolean> =>
  (await ask(container, question)) === true

/** Asks one question, and gives nothing when neither button was pressed. */
export function ask(container: Container, question: Question): Promise<boolean | undefined> {
  return container.get(overlaysProvider.notifier).dialog<boolean>(
    close => (
      <>
        <DialogTitle className={styles.question} style={tintOf(question.accent)}>
          {question.icon}
          {question.title}
        </DialogTitle>
        <DialogText>{question.text}</DialogText>
        <DialogActions>
          {question.cancel && <Button onClick={() => close(false)}>{question.cancel}</Button>}
          <Button
            variant="contained"
            color={question.danger ? 'error' : 'primary'}
            style={question.accent ? { color: '#fff', background: question.accent } : undefined}
            onClick={() => close(true)}
          >
            {question.confirm}
          </Button>
        </DialogActions>
      </>
    ),
    { dismissible: question.dismissible ?? true },
  )
}
