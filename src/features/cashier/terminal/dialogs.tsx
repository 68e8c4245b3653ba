import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { useState } from 'react'
import { formatRupiahSymbol, parseIntTrimmed } from '@/core/numbers'
import type { Container } from '@/core/state'
import { TextEntry } from '@/ui/entries'
import { openPage } from '@/ui/open-page'
import { type Close, confirm, overlaysProvider } from '@/ui/overlays'
import { parseCash } from './cart'
import type { KatalogItem } from './catalogue'
import { MoneyPrefix } from './MoneyPrefix'
import { CASH_PROBLEM, tell } from './messages'
import styles from './terminal.module.css'

interface AmountQuestion {
  readonly title: string
  readonly text?: string
  readonly label: string
  readonly initial: string
  readonly confirm: string
  readonly danger?: boolean
  /** The amount that the text is; none keeps the dialog open, with the problem. */
  readonly read: (text: string) => number | null
  readonly problem: string
}

export function askClosingCash(container: Container): Promise<number | undefined> {
  return askAmount(container, {
    title: 'Tutup Shift Kasir',
    text: 'Apakah Anda yakin ingin menutup shift kasir saat ini?',
    label: 'Total Uang Kas Akhir (Rp)',
    initial: '0',
    confirm: 'Tutup Shift',
    danger: true,
    read: parseCash,
    problem: CASH_PROBLEM,
  })
}

export function askCatalogPrice(container: Container, { price }: KatalogItem): Promise<number | undefined> {
  return askAmount(container, {
    title: 'Edit Harga Katalog',
    label: 'Harga Baru (Rp)',
    initial: String(price),
    confirm: 'Simpan',
    read: text => {
      const typed = parseIntTrimmed(text) ?? 0
      return typed > 0 ? typed : null
    },
    problem: 'Harga harus lebih besar dari 0',
  })
}

function askAmount(container: Container, question: AmountQuestion): Promise<number | undefined> {
  const refuse = () => tell(container, question.problem, { isError: true })
  return container
    .get(overlaysProvider.notifier)
    .dialog<number>(close => <AmountDialog {...question} close={close} refuse={refuse} />, {
      dismissible: false,
    })
}

function AmountDialog(props: AmountQuestion & { close: Close<number>; refuse: () => void }) {
  const { title, text, label, initial, confirm, danger, read, close, refuse } = props
  const [typed, setTyped] = useState(initial)
  return (
    <form
      onSubmit={event => {
        event.preventDefault()
        const amount = read(typed)
        if (amount === null) refuse()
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

/** Leads a cashier who has left the terminal to the list of all sales. True when the shift's own list is wanted. */
export async function sendToHistory(
  container: Container,
  total: number,
  { isAtTerminal }: { isAtTerminal: boolean },
): Promise<boolean> {
  const isWanted = await confirm(container, {
    title: 'Pembayaran Belum Pasti',
    text: `Server tidak memberi jawaban. Pembayaran ${formatRupiahSymbol(total)} mungkin sudah tercatat: periksa "Riwayat" sebelum menagih lagi.`,
    cancel: 'Tutup',
    confirm: 'Buka Riwayat',
    dismissible: false,
  })
  if (isWanted && !isAtTerminal) void openPage(container, '/riwayat_transaksi_kasir', 'Riwayat Transaksi')
  return isWanted && isAtTerminal
}
