import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { useState } from 'react'
import type { Container } from '@/core/state'
import { TextEntry } from '@/ui/entries'
import { type Close, overlaysProvider } from '@/ui/overlays'
import { parseCash } from '../cart'
import type { KatalogItem } from '../catalogue'
import { CASH_PROBLEM, tell } from '../messages'
import { MoneyPrefix } from './MoneyPrefix'
import styles from './terminal.module.css'

interface AmountQuestion {
  readonly title: string
  readonly text?: string
  readonly label: string
  readonly initial: string
  readonly confirm: string
  readonly danger?: boolean
  /** The amount in the text, or a message about what is wrong with it: then the dialog stays open. */
  readonly read: (text: string) => number | string
}

export function askClosingCash(container: Container): Promise<number | undefined> {
  return askAmount(container, {
    title: 'Tutup Shift Kasir',
    text: 'Apakah Anda yakin ingin menutup shift kasir saat ini?',
    label: 'Total Uang Kas Akhir (Rp)',
    initial: '0',
    confirm: 'Tutup Shift',
    danger: true,
    read: text => parseCash(text) ?? CASH_PROBLEM,
  })
}

export function askCatalogPrice(container: Container, { price }: KatalogItem): Promise<number | undefined> {
  return askAmount(container, {
    title: 'Edit Harga Katalog',
    label: 'Harga Baru (Rp)',
    initial: String(price),
    confirm: 'Simpan',
    read: text => {
      const typed = parseCash(text) ?? CASH_PROBLEM
      return typed === 0 ? 'Harga harus lebih besar dari 0' : typed
    },
  })
}

function askAmount(container: Container, question: AmountQuestion): Promise<number | undefined> {
  const refuse = (problem: string) => tell(container, problem, { isError: true })
  return container
    .get(overlaysProvider.notifier)
    .dialog<number>(close => <AmountDialog {...question} close={close} refuse={refuse} />, {
      dismissible: false,
    })
}

function AmountDialog(props: AmountQuestion & { close: Close<number>; refuse: (problem: string) => void }) {
  const { title, text, label, initial, confirm, danger, read, close, refuse } = props
  const [typed, setTyped] = useState(initial)
  return (
    <form
      onSubmit={event => {
        event.preventDefault()
        const amount = read(typed)
        if (typeof amount === 'string') refuse(amount)
        else close(amount)
      }}
    >
      <DialogTitle>{title}</DialogTitle>
      <DialogContent className={styles.question}>
        {text && <p>{text}</p>}
        <TextEntry
          label={label}
          icon={<MoneyPrefix />}
          value={typed}
          inputMode="numeric"
          maxLength={11}
          autoComplete="off"
          // Typing replaces the amount that stands there.
          onFocus={event => event.target.select()}
          onChange={setTyped}
        />
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>Batal</Button>
        <Button type="submit" variant="contained" color={danger ? 'error' : 'primary'}>
          {confirm}
        </Button>
      </DialogActions>
    </form>
  )
}
