import ErrorOutline from '@mui/icons-material/ErrorOutlineOutlined'
import styles from './app.module.css'

export function InitFailure({ reason }: { reason: string }) {
  return (
    <main className={styles.failure}>
      <div className={styles.failureIcon}>
        <ErrorOutline fontSize="inherit" />
      </div>
      <h1>Inisialisasi Gagal</h1>
      <p>Aplikasi gagal menginisialisasi database lokal atau konfigurasi awal. Detail kesalahan:</p>
      <pre>{reason}</pre>
      <p>
        Tutup aplikasi, lalu buka kembali. Langkah di bawah ini menghapus catatan yang belum terkirim, jadi
        lakukan hanya jika aplikasi tetap tidak dapat dibuka.
      </p>
      <p>Silakan coba bersihkan data aplikasi di pengaturan HP Anda atau install ulang aplikasi.</p>
    </main>
  )
}
