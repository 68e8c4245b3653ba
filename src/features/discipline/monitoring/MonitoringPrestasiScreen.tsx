import TrophyIcon from '@mui/icons-material/EmojiEventsOutlined'
import { prestasiListOf } from '@/core/portal'
import { byAnyRole, fromBundle, type MonitoringKind, MonitoringScreen } from '@/ui/monitoring'
import { PrestasiLogCard, PrestasiMonitorCard } from './AchievementCards'
import { type Achievement, matchesPrestasiFilter, readAchievement } from './achievement'

const achievementMonitoring: MonitoringKind<Achievement> = {
  audience: byAnyRole,
  staff: {
    title: 'Monitoring Prestasi Santri',
    source: {
      name: 'prestasi',
      path: 'achievements',
      readRecord: readAchievement,
      matches: matchesPrestasiFilter,
    },
    filters: {
      statusLabel: 'Kategori Juara',
      statusOptions: ['Juara 1', 'Juara 2', 'Juara 3', 'Harapan', 'Peserta'],
      kategoriLabel: 'Tingkat Prestasi',
      kategoriOptions: ['Internal', 'Kecamatan', 'Kabupaten', 'Provinsi', 'Nasional', 'Internasional'],
    },
    offlineText: 'Mode Offline — Menampilkan data prestasi dari cache',
    empty: {
      icon: <TrophyIcon />,
      title: 'Tidak Ada Prestasi',
      message: 'Belum ada catatan prestasi pada periode ini.',
      noMatch: 'Tidak ditemukan prestasi yang cocok dengan filter yang dipilih.',
    },
    Card: PrestasiMonitorCard,
  },
  child: {
    title: 'Riwayat Prestasi',
    heading: 'Daftar Prestasi',
    records: fromBundle(bundle => prestasiListOf(bundle).map(readAchievement)),
    empty: {
      icon: <TrophyIcon />,
      title: 'Belum Ada Prestasi',
      message: 'Tetap semangat dalam belajar dan menorehkan prestasi.',
    },
    Card: PrestasiLogCard,
  },
}

export const MonitoringPrestasiScreen = () => <MonitoringScreen kind={achievementMonitoring} />
