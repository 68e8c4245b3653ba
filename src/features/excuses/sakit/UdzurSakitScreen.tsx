import HealthIcon from '@mui/icons-material/HealthAndSafetyOutlined'
import HospitalIcon from '@mui/icons-material/LocalHospitalOutlined'
import { type JsonMap, textOr } from '@/core/json'
import { showEventNotification } from '@/core/notifications'
import type { Container } from '@/core/state'
import { formatYmd, toWib } from '@/core/time'
import { pickDate } from '@/ui/date-range'
import { studentOf } from '../input/change-excuse'
import { lastDayOrToday, lastPickableDay } from '../input/days'
import { ExcuseScreen } from '../input/ExcuseScreen'
import type { ExcuseRecord } from '../input/excuse-list'
import type { ExcuseKind } from '../input/kind'
import { formatMonitoringDate } from '../monitoring/excuse'
import { readSakit } from '../monitoring/sakit'
import { Diagnosis, SakitDates, type SakitForm, sakitBody, sakitFormFrom } from './sakit-fields'

const accent = '#C62828'

const sakit: ExcuseKind<SakitForm> = {
  name: 'sakit',
  title: 'Udzur Sakit',
  accent,
  icon: <HospitalIcon />,
  emptyIcon: <HospitalIcon />,
  ongoing: 'Sedang Sakit',
  ongoingColour: '#C62828',
  inputTab: 'Catat Sakit',
  card: {
    facts({ row, kamar }) {
      const { jenisSakit, tingkatKeparahan, tipeRawat } = readSakit(row)
      return [
        `Diagnosa: ${textOr(jenisSakit)} (${textOr(tingkatKeparahan)})`,
        `Rawat: ${textOr(tipeRawat)} • Kamar: ${kamar || '-'}`,
      ]
    },
    period: ({ start, end }) => `${formatMonitoringDate(start)} s/d ${formatMonitoringDate(end)}`,
  },
  finish: {
    variant: 'outlined',
    button: 'Selesaikan (Sembuh)',
    title: 'Selesaikan Udzur Sakit?',
    state: 'sudah sembuh',
    confirm: 'Ya, Selesai Sembuh',
  },
  chooseExtension: extendUdzurSakit,
  form: {
    icon: <HealthIcon />,
    title: 'Formulir Rekam Medis Santri',
    subtitle: 'Lengkapi diagnosa dan penanganan medis',
    studentLabel: 'Pilih Santri *',
    noteLabel: 'Catatan Tambahan (Opsional)',
    noteHint: 'Keterangan resep obat, rekomendasi dokter...',
    initial: sakitFormFrom,
    required: { diagnosis: 'Jenis sakit wajib diisi' },
    refusal: 'Silakan pilih santri dan lengkapi formulir!',
    body: sakitBody,
    saved: 'Data udzur sakit berhasil disimpan.',
    onSaved: (container, { nama }, { diagnosis }) =>
      void showEventNotification(container, {
        title: 'Status Udzur Sakit Santri',
        body: `${nama || 'Santri'} dicatat udzur sakit (${diagnosis.trim()}).`,
        category: 'udzur',
        payload: { route: '/riwayat_sakit', type: 'udzur' },
      }),
    What: Diagnosis,
    When: SakitDates,
  },
}

async function extendUdzurSakit(container: Container, record: ExcuseRecord): Promise<JsonMap | undefined> {
  const today = toWib().startOfDay()
  const day = await pickDate(container, {
    title: `Pilih Tanggal Estimasi Selesai Baru · ${studentOf(record)}`,
    first: today,
    last: lastPickableDay(today),
    initial: lastDayOrToday(record.end, today).plusDays(1),
    accent,
  })
  return day && { tanggalSelesai: formatYmd(day) }
}

export const UdzurSakitScreen = () => <ExcuseScreen kind={sakit} />
