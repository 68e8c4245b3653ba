import type { Container } from '@/core/state'
import { overlaysProvider, snackbarsProvider } from '@/ui/overlays'
import type { Student } from '../student'
import type { Deposit } from './deposit'
import { InstruksiPembayaranSheet } from './InstruksiPembayaranSheet'
import { TopUpTabunganSheet } from './TopUpTabunganSheet'

/** Tells how to pay money in. It is paid outside the application, and the treasurer credits it. */
export async function topUpSavings(container: Container, student: Student): Promise<void> {
  const overlays = container.get(overlaysProvider.notifier)
  const deposit = await overlays.sheet<Deposit>(
    close => <TopUpTabunganSheet student={student} close={close} />,
    { label: 'Top Up Tabungan', width: 560, dismissible: false },
  )
  if (!deposit) return
  const hasPaid = await overlays.sheet<true>(
    close => <InstruksiPembayaranSheet deposit={deposit} student={student} close={close} />,
    { label: 'Instruksi Pembayaran', width: 560, dismissible: false },
  )
  if (hasPaid)
    container.get(snackbarsProvider.notifier).show({
      text: 'Saldo tabungan diperbarui setelah verifikasi bendahara.',
      colour: 'var(--brand-deep)',
      textColour: 'var(--on-brand)',
    })
}
