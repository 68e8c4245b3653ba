import ArrowBackIcon from '@mui/icons-material/ArrowBack'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import LockIcon from '@mui/icons-material/LockOutlined'
import BellIcon from '@mui/icons-material/NotificationsActiveOutlined'
import ResetIcon from '@mui/icons-material/RestartAlt'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import type { CSSProperties } from 'react'
import { notificationSettingsProvider } from '@/core/notifications'
import { confirm, snackbarsProvider } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'
import { tintOf } from '@/ui/pieces'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { categoryRows } from './categories'
import styles from './notification-settings.module.css'
import { SwitchRow } from './SwitchRow'

const arriving = (ms: number): CSSProperties => ({ animationDuration: `${ms}ms` })

export function NotificationSettingsScreen() {
  const container = useContainer()
  const settings = useWatch(notificationSettingsProvider)
  const notifier = useNotifier(notificationSettingsProvider)
  const isOff = !settings.showInStatusBar

  const reset = async () => {
    const isSure = await confirm(container, {
      title: 'Reset Pengaturan Notifikasi?',
      text: 'Seluruh preferensi notifikasi status bar, lock screen, dan kategori peristiwa akan diaktifkan kembali ke konfigurasi standar bawaan.',
      cancel: 'Batal',
      confirm: 'Reset',
    })
    if (!isSure) return
    await notifier.resetToDefaults()
    const text = 'Pengaturan notifikasi berhasil direset ke bawaan.'
    container.get(snackbarsProvider.notifier).show({ text, durationMs: 2000 })
  }

  return (
    <div className={styles.screen}>
      <header className={styles.bar}>
        <Tooltip title="Kembali">
          <IconButton onClick={() => container.get(pageStackProvider.notifier).back()}>
            <ArrowBackIcon />
          </IconButton>
        </Tooltip>
        <h1>Pengaturan Notifikasi</h1>
        <Tooltip title="Reset ke Bawaan">
          <IconButton onClick={reset}>
            <ResetIcon />
          </IconButton>
        </Tooltip>
      </header>
      <main className={styles.content}>
        <h2>Tampilan Sistem Perangkat</h2>
        <p>Tentukan lokasi tampilan notifikasi pada layar ponsel Anda.</p>
        <div className={styles.card} style={{ ...tintOf(), ...arriving(250) }}>
          <SwitchRow
            icon={<BellIcon />}
            title="Tampilkan di Status Bar"
            text="Munculkan ikon dan bilah pemberitahuan di atas layar ponsel Anda."
            checked={settings.showInStatusBar}
            onChange={enabled => notifier.setShowInStatusBar(enabled)}
          />
          <hr />
          <SwitchRow
            icon={<LockIcon />}
            title="Tampilkan di Layar Terkunci (Lock Screen)"
            text="Tampilkan isi notifikasi peristiwa secara lengkap saat layar terkunci."
            checked={settings.showOnLockScreen}
            disabled={isOff}
            onChange={enabled => notifier.setShowOnLockScreen(enabled)}
          />
        </div>

        <h2>Notifikasi Peristiwa Aplikasi</h2>
        <p>Gunakan sakelar slide on/off pada setiap peristiwa di bawah ini.</p>
        <div className={styles.categories}>
          {categoryRows.map(({ category, colour, ...row }, position) => (
            <div
              key={category}
              className={styles.card}
              data-active={!isOff && settings[category]}
              style={{ ...tintOf(colour), ...arriving(250 + 40 * position) }}
            >
              <SwitchRow
                {...row}
                checked={settings[category]}
                disabled={isOff}
                onChange={enabled => notifier.setCategoryEnabled(category, enabled)}
              />
            </div>
          ))}
        </div>

        <aside className={styles.note} style={arriving(400)}>
          <InfoIcon />
          <div>
            <strong>Penyimpanan Preferensi Lokal</strong>
            <p>
              Preferensi notifikasi ini disimpan secara lokal di perangkat Anda (SharedPreferences).
              Pengaturan otomatis tersimpan dan langsung berlaku untuk setiap aksi di dalam aplikasi.
            </p>
          </div>
        </aside>
      </main>
    </div>
  )
}
