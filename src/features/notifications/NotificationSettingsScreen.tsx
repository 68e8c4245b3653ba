import InfoIcon from '@mui/icons-material/InfoOutlined'
import LockIcon from '@mui/icons-material/LockOutlined'
import BellIcon from '@mui/icons-material/NotificationsActiveOutlined'
import ResetIcon from '@mui/icons-material/RestartAlt'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import type { CSSProperties } from 'react'
import { notificationSettingsProvider } from '@/core/notifications'
import { confirm, snackbarsProvider } from '@/ui/overlays'
import { InfoNote, SwitchRow, tintOf } from '@/ui/pieces'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { categoryRows } from './categories'
import styles from './notification-settings.module.css'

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
    <>
      <ScreenBar title="Pengaturan Notifikasi">
        <Tooltip title="Reset ke Bawaan">
          <IconButton onClick={reset}>
            <ResetIcon />
          </IconButton>
        </Tooltip>
      </ScreenBar>
      <ScreenContent>
        <section className={styles.section}>
          <h2>Tampilan Sistem Perangkat</h2>
          <p>Tentukan lokasi tampilan notifikasi pada layar ponsel Anda.</p>
          <div className={styles.card} style={arriving(250)}>
            <SwitchRow
              icon={<BellIcon />}
              title="Tampilkan di Status Bar"
              text="Munculkan ikon dan bilah pemberitahuan di atas layar ponsel Anda."
              checked={settings.showInStatusBar}
              onChange={enabled => notifier.setShowInStatusBar(enabled)}
            />
            <SwitchRow
              icon={<LockIcon />}
              title="Tampilkan di Layar Terkunci (Lock Screen)"
              text="Tampilkan isi notifikasi peristiwa secara lengkap saat layar terkunci."
              checked={settings.showOnLockScreen}
              disabled={isOff}
              onChange={enabled => notifier.setShowOnLockScreen(enabled)}
            />
          </div>
        </section>
        <section className={styles.section}>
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
        </section>
        <InfoNote icon={<InfoIcon />} title="Penyimpanan Preferensi Lokal">
          Preferensi notifikasi ini disimpan secara lokal di perangkat Anda (SharedPreferences). Pengaturan
          otomatis tersimpan dan langsung berlaku untuk setiap aksi di dalam aplikasi.
        </InfoNote>
      </ScreenContent>
    </>
  )
}
