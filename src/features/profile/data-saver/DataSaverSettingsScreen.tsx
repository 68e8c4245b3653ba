import AccountIcon from '@mui/icons-material/AccountCircleOutlined'
import BatterySaverIcon from '@mui/icons-material/BatterySaverOutlined'
import CleaningIcon from '@mui/icons-material/CleaningServicesOutlined'
import OnlineFaceIcon from '@mui/icons-material/CloudUploadOutlined'
import DataSaverIcon from '@mui/icons-material/DataSaverOnOutlined'
import FaceIcon from '@mui/icons-material/FaceOutlined'
import GroupsIcon from '@mui/icons-material/GroupsOutlined'
import PhotoIcon from '@mui/icons-material/PhotoCameraOutlined'
import VerifiedIcon from '@mui/icons-material/VerifiedUserOutlined'
import ToggleButton from '@mui/material/ToggleButton'
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup'
import { type DataSaverSettings, dataSaverProvider } from '@/core/data-saver'
import { ActionRow, SettingsSectionCard, SwitchRow, tintOf } from '@/ui/pieces'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { tellFailure, tellSuccess } from '../feedback'
import styles from './data-saver.module.css'
import { modeOf, presets } from './rules'

/** How much mobile data this device may spend. */
export function DataSaverSettingsScreen() {
  const container = useContainer()
  const settings = useWatch(dataSaverProvider)
  const notifier = useNotifier(dataSaverProvider)
  const mode = modeOf(settings)
  const use = (next: DataSaverSettings) => {
    // A setting that could not be stored still applies until the application is closed.
    notifier.updateDataSaverSettings(next).catch(error => console.warn('[data saver]', error))
  }
  const change = (part: Partial<DataSaverSettings>) => use({ ...settings, ...part })

  const clearPhotos = async () => {
    if (await notifier.clearProfilePhotoCache())
      tellSuccess(container, 'Cache foto profil berhasil dibersihkan.')
    else tellFailure(container, 'Cache foto profil gagal dibersihkan. Silakan coba lagi.')
  }

  return (
    <>
      <ScreenBar title="Hemat Kuota & Mode Offline" />
      <ScreenContent columns={380}>
        <section className={styles.mode} style={tintOf(mode.colour)}>
          <h2>
            <DataSaverIcon />
            {mode.title}
          </h2>
          <p>
            Atur bagaimana scanner wajah, unggah foto audit, foto profil, dan sinkronisasi memakai paket data
            seluler Anda.
          </p>
          <div className={styles.presets}>
            <button
              type="button"
              className={styles.preset}
              style={tintOf()}
              onClick={() => use(presets.accurate)}
            >
              <VerifiedIcon />
              Standar Akurat (512-d)
            </button>
            <button
              type="button"
              className={styles.preset}
              style={tintOf('#00796B')}
              onClick={() => use(presets.thriftiest)}
            >
              <BatterySaverIcon />
              Ultra Hemat (0 KB Scan)
            </button>
          </div>
        </section>

        <SettingsSectionCard title="Biometrik Wajah & Kamera">
          <SwitchRow
            icon={<FaceIcon />}
            title="Verifikasi Wajah Offline-First (0 KB)"
            text="Gunakan vektor TFLite lokal di HP sebagai mesin utama. Matikan hanya jika pakai WiFi & butuh akurasi server penuh untuk wajah sangat jauh."
            checked={settings.offlineFirstFace}
            onChange={offlineFirstFace => change({ offlineFirstFace })}
          />
          <SwitchRow
            icon={<OnlineFaceIcon />}
            title="Fallback Online Single-Face"
            text="Kirim foto (~40 KB) ke server 512-d hanya jika verifikasi lokal 192-d gagal mengenali santri."
            checked={settings.allowOnlineFallback}
            disabled={!settings.offlineFirstFace}
            onChange={allowOnlineFallback => change({ allowOnlineFallback })}
          />
          <SwitchRow
            icon={<GroupsIcon />}
            title="Auto-Fallback Wajah Jauh (Multi-Face)"
            text="Wajah dekat diproses di HP (0 KB). Hanya wajah jauh 1–3m yang belum cocok dikirim ke InsightFace server (jeda ≥ 3,5 detik)."
            checked={settings.allowMultiRemoteFallback}
            disabled={!settings.offlineFirstFace}
            onChange={allowMultiRemoteFallback => change({ allowMultiRemoteFallback })}
          />
        </SettingsSectionCard>

        <SettingsSectionCard title="Foto, Audit & Sinkronisasi">
          <SwitchRow
            icon={<PhotoIcon />}
            title="Upload Foto Audit Absensi"
            text="Lampirkan thumbnail foto (~16 KB) ke riwayat absensi di server. Matikan untuk penghematan maksimal saat absensi masal."
            checked={settings.uploadAuditSnapshot}
            onChange={uploadAuditSnapshot => change({ uploadAuditSnapshot })}
          />
          <SwitchRow
            icon={<AccountIcon />}
            title="Muat & Cache Foto Profil Santri"
            text="Foto diunduh sekali dan disimpan permanen di memori HP. Nonaktifkan untuk menampilkan inisial nama saja."
            checked={settings.loadAvatarsOnScan}
            onChange={loadAvatarsOnScan => change({ loadAvatarsOnScan })}
          />
          <div className={styles.interval}>
            <strong id="interval">Interval Sinkronisasi Master Otomatis</strong>
            <p>
              Pengambilan data santri & izin keluar otomatis di background. Antrean absensi tetap dikirim
              bertahap setiap 20 detik.
            </p>
            <ToggleButtonGroup
              exclusive
              fullWidth
              color="primary"
              aria-labelledby="interval"
              value={settings.masterSyncMinutes}
              onChange={(_event, masterSyncMinutes: number | null) => {
                if (masterSyncMinutes !== null) change({ masterSyncMinutes })
              }}
            >
              {[15, 30, 60].map(minutes => (
                <ToggleButton key={minutes} value={minutes}>
                  {minutes} mnt
                </ToggleButton>
              ))}
            </ToggleButtonGroup>
          </div>
          <ActionRow
            icon={<CleaningIcon />}
            title="Bersihkan Cache Foto Profil"
            text="Hapus foto profil tersimpan di memori HP agar foto terbaru di server dimuat ulang."
            run={clearPhotos}
          />
        </SettingsSectionCard>
      </ScreenContent>
    </>
  )
}
