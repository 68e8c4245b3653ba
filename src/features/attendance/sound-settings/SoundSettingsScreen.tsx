import DevicesIcon from '@mui/icons-material/DevicesOutlined'
import RestartIcon from '@mui/icons-material/RestartAlt'
import Button from '@mui/material/Button'
import { soundSettingsProvider } from '@/core/sounds'
import type { Container } from '@/core/state'
import { confirm, snackbarsProvider } from '@/ui/overlays'
import { InfoNote } from '@/ui/pieces'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useContainer } from '@/ui/state'
import { kindLooks } from './looks'
import { MasterVolumeCard } from './MasterVolumeCard'
import { SoundKindCard } from './SoundKindCard'

/** How the desks of this device sound; each change counts from the next scan on. */
export function SoundSettingsScreen() {
  const container = useContainer()
  return (
    <>
      <ScreenBar title="Pengaturan Suara" fallback="/absensi">
        <Button
          size="small"
          startIcon={<RestartIcon />}
          onClick={() => resetSoundSettingsToDefaults(container)}
        >
          Reset ke Bawaan
        </Button>
      </ScreenBar>
      <ScreenContent columns={380}>
        <MasterVolumeCard />
        {kindLooks.map(look => (
          <SoundKindCard key={look.kind} look={look} />
        ))}
        <InfoNote icon={<DevicesIcon />} title="Pengaturan Lokal Perangkat">
          Pengaturan volume dan suara ini tersimpan secara lokal di perangkat Anda (penyimpanan aplikasi) dan
          otomatis langsung aktif saat proses pemindaian RFID maupun Biometrik Wajah.
        </InfoNote>
      </ScreenContent>
    </>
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
