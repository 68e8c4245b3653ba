import UsbIcon from '@mui/icons-material/Usb'
import WarningIcon from '@mui/icons-material/WarningAmberRounded'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogTitle from '@mui/material/DialogTitle'
import type { Container } from '@/core/state'
import { formatYmd, toWib } from '@/core/time'
import { confirm, DialogText, overlaysProvider, snackbarsProvider } from '@/ui/overlays'
import styles from './dialogs.module.css'
import { messageColours } from './looks'

/** After its battery ran empty, a tablet may start with a date years ago, which would spoil the reports. */
const FIRST_YEAR = 2026

/** Does nothing while the dialog is open: a tablet that sleeps and wakes would pile up copies of it. */
export function oneAtATime(ask: () => Promise<void>): () => void {
  let isOpen = false
  return () => {
    if (isOpen) return
    isOpen = true
    void ask().finally(() => {
      isOpen = false
    })
  }
}

const clockTitle = (
  <DialogTitle className={styles.warningTitle}>
    <WarningIcon />
    Jam Sistem Belum Sinkron
  </DialogTitle>
)

export async function warnAboutClock(container: Container): Promise<void> {
  const now = new Date()
  const { year } = toWib(now)
  if (year >= FIRST_YEAR) return
  const answer = await container.get(overlaysProvider.notifier).dialog<'check'>(
    close => (
      <>
        {clockTitle}
        <DialogText>
          <p>
            <strong>
              ⚠️ Peringatan: Jam sistem perangkat terdeteksi tahun {year} ({formatYmd(now)}).
            </strong>
          </p>
          <p>
            Hal ini umumnya terjadi jika tablet kehabisan baterai total sehingga RTC ter-reset ke pengaturan
            pabrik. Melakukan presensi dengan tanggal salah akan merusak laporan kehadiran.
          </p>
          <p className={styles.solution}>
            Solusi: Sambungkan perangkat ke Wi-Fi/Internet agar jam tersinkronisasi otomatis, atau atur
            tanggal secara manual di Pengaturan Tablet.
          </p>
        </DialogText>
        <DialogActions>
          <Button onClick={() => close('check')}>Cek Ulang Jam</Button>
          <Button variant="contained" color="error" onClick={() => close()}>
            Tetap Lanjut
          </Button>
        </DialogActions>
      </>
    ),
    { dismissible: false },
  )
  if (answer === 'check') await warnAboutClock(container)
}

/** A shorter warning for the multi-face desk, whose tablet lies on its side. */
export async function noticeClock(container: Container): Promise<void> {
  const { year } = toWib(new Date())
  if (year >= FIRST_YEAR) return
  await container.get(overlaysProvider.notifier).dialog(
    close => (
      <>
        {clockTitle}
        <DialogText>
          <p>
            Jam sistem terdeteksi tahun {year}. Sambungkan ke Wi-Fi/Internet atau perbaiki tanggal perangkat
            sebelum mencatat absensi.
          </p>
        </DialogText>
        <DialogActions>
          <Button variant="contained" color="error" onClick={() => close()}>
            Mengerti
          </Button>
        </DialogActions>
      </>
    ),
    { dismissible: false },
  )
}

/** True when the person wants to go on with the USB reader. */
export function offerUsbReader(container: Container): Promise<boolean> {
  return confirm(container, {
    title: 'NFC Tidak Tersedia',
    text: (
      <>
        <p>NFC internal tidak tersedia di perangkat ini.</p>
        <p>Gunakan mode USB OTG untuk menghubungkan external RFID reader via kabel USB.</p>
      </>
    ),
    confirm: 'Gunakan USB OTG',
    cancel: 'Tutup',
  })
}

export function reportUnreadableCard(container: Container): void {
  container.get(snackbarsProvider.notifier).show({
    text: 'Gagal membaca UID dari kartu. Pastikan tipe kartu didukung.',
    colour: messageColours.bad,
    durationMs: 3000,
  })
}

const usbSteps = [
  'Hubungkan USB OTG adapter ke port USB-C/Micro-USB ponsel.',
  'Colokkan RFID reader ke port USB OTG adapter.',
  'Pastikan mode USB OTG aktif di pengaturan ponsel.',
  'Scan kartu RFID — reader akan mengirim UID otomatis.',
]

export function showUsbGuide(container: Container): void {
  void container.get(overlaysProvider.notifier).dialog(close => (
    <>
      <DialogTitle className={styles.guideTitle}>
        <UsbIcon />
        Panduan USB OTG Reader
      </DialogTitle>
      <DialogText>
        <ol className={styles.steps}>
          {usbSteps.map(step => (
            <li key={step}>{step}</li>
          ))}
        </ol>
        <p className={styles.note}>
          ⚡ Reader bekerja sebagai keyboard HID — pastikan input sudah aktif (indikator biru) sebelum scan.
        </p>
      </DialogText>
      <DialogActions>
        <Button onClick={() => close()}>Mengerti</Button>
      </DialogActions>
    </>
  ))
}
