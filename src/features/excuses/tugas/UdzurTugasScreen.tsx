import AssignmentIcon from '@mui/icons-material/AssignmentOutlined'
import WorkHistoryIcon from '@mui/icons-material/WorkHistoryOutlined'
import type { JsonMap } from '@/core/json'
import type { Container } from '@/core/state'
import { toWib } from '@/core/time'
import { overlaysProvider } from '@/ui/overlays'
import { studentOf } from '../input/change-excuse'
import { ExcuseScreen } from '../input/ExcuseScreen'
import type { ExcuseRecord } from '../input/excuse-list'
import type { ExcuseKind } from '../input/kind'
import { readTugas, tugasPeriod } from '../monitoring/tugas'
import { dutyDurationText, proposedReturn } from './duty'
import { ExtendTugasDialog } from './ExtendTugasDialog'
import { DutyTexts, DutyTimes, type TugasForm, tugasBody, tugasFormFrom } from './tugas-fields'

/** Dark enough for the white text on its buttons. */
const accent = '#CF4900'

const tugas: ExcuseKind<TugasForm> = {
  name: 'tugas',
  title: 'Udzur Tugas',
  accent,
  icon: <AssignmentIcon />,
  emptyIcon: <WorkHistoryIcon />,
  ongoing: 'Sedang Tugas',
  ongoingColour: '#E65100',
  inputTab: 'Input Tugas',
  card: {
    facts({ row }) {
      const { jenisTugas, lokasi, penanggungJawab, kamar } = readTugas(row)
      return [
        `Tugas: ${jenisTugas || '-'} (${lokasi || '-'})`,
        `PJ: ${penanggungJawab || '-'} • Kamar: ${kamar || '-'}`,
      ]
    },
    period: ({ row }) => tugasPeriod(readTugas(row)),
  },
  finish: {
    variant: 'outlined',
    button: 'Selesaikan (Kembali)',
    title: 'Selesaikan Tugas Santri?',
    state: 'sudah kembali dan menyelesaikan tugasnya',
    confirm: 'Ya, Selesai & Kembali',
  },
  chooseExtension: extendUdzurTugas,
  form: {
    icon: <AssignmentIcon />,
    title: 'Formulir Surat Tugas Santri',
    subtitle: 'Penerbitan surat izin penugasan resmi',
    studentLabel: 'Pilih Santri *',
    noteLabel: 'Catatan Tambahan (Opsional)',
    noteHint: 'Rincian tugas atau keperluan...',
    initial: tugasFormFrom,
    required: {
      jenisTugas: 'Jenis tugas wajib diisi',
      lokasi: 'Lokasi tugas wajib diisi',
      penanggungJawab: 'Penanggung jawab wajib diisi',
    },
    refusal: 'Silakan pilih santri dan lengkapi formulir!',
    findFault: form => (dutyDurationText(form) ? null : 'Waktu kembali harus setelah waktu berangkat.'),
    body: tugasBody,
    saved: 'Surat udzur tugas berhasil diinput.',
    What: DutyTexts,
    When: DutyTimes,
  },
}

function extendUdzurTugas(container: Container, record: ExcuseRecord): Promise<JsonMap | undefined> {
  const { row, end } = record
  const proposed = proposedReturn(end, readTugas(row).jamKembali, toWib().startOfDay())
  const shown = { student: studentOf(record), proposed, accent }
  return container
    .get(overlaysProvider.notifier)
    .dialog<JsonMap>(close => <ExtendTugasDialog {...shown} close={close} />, { width: 488 })
}

export const UdzurTugasScreen = () => <ExcuseScreen kind={tugas} />
