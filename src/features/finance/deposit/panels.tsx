import CopyIcon from '@mui/icons-material/ContentCopy'
import Button from '@mui/material/Button'
import { formatRupiah } from '@/core/numbers'
import { settings } from '@/settings'
import { useContainer } from '@/ui/state'
import { copyNumber } from './copy-number'
import { virtualAccountOf } from './deposit'
import styles from './deposit.module.css'

export function TransferPanel() {
  return (
    <>
      <h3>Rekening Tujuan Transfer</h3>
      {settings.bankAccounts.map(({ bank, number, holder }) => (
        <section key={number} className={styles.account}>
          <b>{bank}</b>
          <NumberToCopy what="Nomor rekening" number={number} />
          <span>a.n. {holder}</span>
        </section>
      ))}
      <Steps
        title="Petunjuk Transfer:"
        steps={[
          'Transfer sesuai nominal setoran ke salah satu rekening di atas.',
          'Simpan bukti transaksi transfer Anda.',
          'Kirim konfirmasi bukti transfer ke Admin Bendahara via WhatsApp.',
          'Saldo tabungan diperbarui setelah verifikasi bendahara.',
        ]}
      />
    </>
  )
}

export function VirtualAccountPanel({ nis }: { nis: string }) {
  return (
    <>
      <h3>Nomor Virtual Account BSI</h3>
      <section className={styles.account}>
        <NumberToCopy what="Nomor VA" number={virtualAccountOf(nis) ?? '-'} />
      </section>
      <Steps
        title="Petunjuk Pembayaran BSI Virtual Account:"
        steps={[
          'Buka aplikasi BSI Mobile Anda.',
          'Pilih menu "Bayar" lalu pilih "Virtual Account".',
          'Masukkan nomor VA di atas dan periksa detail santri.',
          'Masukkan PIN Anda dan konfirmasi pembayaran.',
        ]}
      />
    </>
  )
}

export function QrisPanel({ amount }: { amount: number }) {
  const { qris } = settings
  return (
    <>
      <h3>Scan Kode QRIS di bawah ini:</h3>
      {qris && (
        <section className={styles.qris}>
          <i>QRIS</i>
          <img src={qris.picture} alt={`Kode QRIS ${qris.name}`} />
          <b>{qris.name}</b>
          <span>
            Nominal: <b>{formatRupiah(amount)}</b>
          </span>
        </section>
      )}
      <Steps
        title="Petunjuk Pembayaran QRIS:"
        steps={[
          'Tangkapan layar (screenshot) kode QRIS di atas.',
          'Buka aplikasi e-wallet atau M-Banking Anda.',
          'Pilih menu "Bayar/Scan" lalu unggah gambar dari galeri.',
          // The code is the same for all families, so the payment itself does not say whose it is.
          'Kirim bukti pembayaran serta nama dan NIS santri ke Admin Bendahara via WhatsApp.',
        ]}
      />
    </>
  )
}

function NumberToCopy({ what, number }: { what: string; number: string }) {
  const container = useContainer()
  return (
    <p className={styles.number}>
      <code>{number}</code>
      <Button
        startIcon={<CopyIcon />}
        aria-label={`Salin ${what} ${number}`}
        onClick={() => void copyNumber(container, what, number)}
      >
        Salin
      </Button>
    </p>
  )
}

const Steps = ({ title, steps }: { title: string; steps: readonly string[] }) => (
  <>
    <h3>{title}</h3>
    <ol className={styles.steps}>
      {steps.map(step => (
        <li key={step}>{step}</li>
      ))}
    </ol>
  </>
)
