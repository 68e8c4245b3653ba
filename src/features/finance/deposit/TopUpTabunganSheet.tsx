import TransferIcon from '@mui/icons-material/AccountBalanceOutlined'
import KeyIcon from '@mui/icons-material/KeyOutlined'
import QrIcon from '@mui/icons-material/QrCode'
import type { ReactNode } from 'react'
import { useRef, useState } from 'react'
import { TextEntry } from '@/ui/entries'
import { type Close, SheetTitle } from '@/ui/overlays'
import { ActionRow } from '@/ui/pieces'
import type { Student } from '../student'
import { type Deposit, depositMethodsFor, type MetodeSetoran, validasiNominalSetoran } from './deposit'
import styles from './deposit.module.css'

const methods: Readonly<Record<MetodeSetoran, { icon: ReactNode; title: string; text: string }>> = {
  transfer: {
    icon: <TransferIcon />,
    title: 'Transfer Bank (Verifikasi Manual)',
    text: 'Transfer ke rekening pondok',
  },
  va: { icon: <KeyIcon />, title: 'Virtual Account (VA - Instan)', text: 'BSI, Mandiri, BRI, dll' },
  qris: { icon: <QrIcon />, title: 'QRIS (Instan)', text: 'Scan e-wallet (Gopay, OVO, dll)' },
}

interface TopUpTabunganSheetProps {
  student: Student
  close: Close<Deposit>
}

export function TopUpTabunganSheet({ student, close }: TopUpTabunganSheetProps) {
  const [amount, setAmount] = useState('')
  const [problem, setProblem] = useState<string | null>(null)
  const form = useRef<HTMLDivElement>(null)

  const choose = (method: MetodeSetoran) => {
    const refusal = validasiNominalSetoran(amount)
    setProblem(refusal)
    if (refusal) form.current?.querySelector('input')?.focus()
    else close({ method, amount: Number(amount) })
  }

  return (
    <>
      <SheetTitle title="Top Up Tabungan" onClose={() => close()} />
      <div ref={form} className={styles.sheet}>
        <p>Masukkan nominal uang yang ingin ditabung untuk {student.name || 'santri'}.</p>
        <TextEntry
          label="Nominal Setoran (Rp)"
          icon={<span className={styles.currency}>Rp</span>}
          value={amount}
          inputMode="numeric"
          autoComplete="off"
          problem={problem}
          onChange={text => {
            setAmount(text.replace(/\D/g, ''))
            setProblem(null)
          }}
        />
        <h3>Pilih Metode Pembayaran</h3>
        <div>
          {depositMethodsFor(student).map(method => (
            <ActionRow key={method} {...methods[method]} run={() => choose(method)} />
          ))}
        </div>
      </div>
    </>
  )
}
