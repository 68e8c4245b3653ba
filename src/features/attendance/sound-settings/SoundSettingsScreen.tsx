import DevicesIcon from '@mui/icons-material/DevicesOutlined'
import RestartIcon from '@mui/icons-material/RestartAlt'
import Button from '@mui/material/Button'
import { soundSettingsProvider } from '@/core/sounds'
import type { Container } from '@/core/state'
import { confirm, snackbarsProvider } from '@/ui/overlays'
import { useContainer } from '@/ui/state'
import { ScreenBar } from '../pieces'
import { kindLooks } from './looks'
import { MasterVolumeCard } from './MasterVolumeCard'
import { SoundKindCard } from './SoundKindCard'
import styles from './sounds.module.css'

/** How the desks of this device sound; each change counts from the next scan on. */
export function SoundSettingsScreen() {
  const container = useContainer()
  return (
    <div className={styles.screen}>
      <ScreenBar title="Pengaturan Suara" fallback="/absensi">
        <Button
          variant="text"
          size="small"
          className={styles.reset}
          startIcon={<RestartIcon />}
          onClick={() => resetSoundSettingsToDefaults(container)}
        >
          Reset ke Bawaan
        </Button>
      </ScreenBar>
      <div className={styles.blocks}>
        <MasterVolumeCard />
        {kindLooks.map(look => (
          <SoundKindCard key={look.kind} look={look} />
        ))}
        <aside className={styles.note}>
          <DevicesIcon />
          <div>
            <h2>Pengaturan Lokal Perangkat</h2>
            <p>
              Pengaturan volume dan suara ini tersimpan secara lokal di perangkat Anda (penyimpanan aplikasi)
              dan otomatis langsung aktif saat proses pemindaian RFID maupun Biometrik Wajah.
            </p>
          </div>
        </aside>
      </div>
    </div>
  )
}

async function resetSoundSettingsToDefaults(container: Container): Promise<void> {
  const isConfirmed = await confirm(container, {
    title: 'Reset Pengaturan Suara?',
    text: 'Seluruh preferensi suara dan volume absensi akan dikembalikan ke pengaturan awal bawaan aplikasi.',
    cancel: 'Batal',
    confirm: 'Reset',
  })
  if (!isConfirmed) return
  await container.get(soundSettingsProvider.notifier).resetSoundSettings()
  const text = 'Pengaturan suara berhasil direset ke bawaan.'
  container.get(snackbarsProvider.notifier).show({ text, durationMs: 2000 })
}
