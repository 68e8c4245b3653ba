import NoteIcon from '@mui/icons-material/EditNoteOutlined'
import DropIcon from '@mui/icons-material/WaterDropOutlined'
import { type JsonMap, textOr, valueIn } from '@/core/json'
import type { Container } from '@/core/state'
import { formatYmd, toWib } from '@/core/time'
import { showFeedbackSnackBar } from '@/ui/feedback'
import { overlaysProvider, SheetTitle } from '@/ui/overlays'
import { studentOf } from '../input/change-excuse'
import type { ExcuseRecord } from '../input/excuse-list'
import type { ExcuseKind } from '../input/kind'
import { CancelHaidButton } from './CancelHaidButton'
import { ExtendHaidDialog } from './ExtendHaidDialog'
import { HaidHistoryReview } from './HaidHistoryReview'
import styles from './haid.module.css'
import { HaidDates, type HaidForm, HistoryOfStudent, haidFormFrom } from './haid-fields'
import { canExtendAfterEnd, haidExtension, haidPeriodOf } from './rules'

const accent = '#C2185B'

export const haid: ExcuseKind<HaidForm> = {
  name: 'haid',
  title: 'Udzur Haid',
  accent,
  icon: <DropIcon />,
  emptyIcon: <DropIcon />,
  ongoing: 'Sedang Haid',
  ongoingColour: '#C62828',
  inputTab: 'Catat Haid',
  card: {
    facts: ({ nis, kamar }) => [`NIS: ${nis || '-'} • Kamar: ${kamar || '-'}`],
    period: haidPeriodOf,
    canExtendAfterEnd,
    moreActions: (record, list) =>
      record.row.bisa_dibatalkan === true && <CancelHaidButton record={record} list={list} />,
    open: openHaidHistorySheet,
  },
  finish: {
    variant: 'contained',
    button: 'Selesai/Suci',
    title: 'Selesaikan Masa Haid?',
    state: 'sudah selesai masa haid (suci)',
    confirm: 'Ya, Selesaikan',
  },
  chooseExtension: extendUdzurHaid,
  form: {
    icon: <NoteIcon />,
    title: 'Formulir Pencatatan Udzur',
    subtitle: 'Pilih santri dan tentukan estimasi masa haid',
    studentLabel: 'Pilih Santri Putri *',
    noteLabel: 'Catatan (wajib bila jarak suci < 15 hari)',
    noteHint: 'Keterangan kondisi santri...',
    initial: haidFormFrom,
    required: {},
    refusal: 'Silakan pilih santri terlebih dahulu!',
    body: ({ startDate, endDate }) => ({
      tanggalMulai: formatYmd(startDate),
      tanggalSelesai: formatYmd(endDate),
    }),
    saved: 'Masa haid berhasil dicatat.',
    What: HistoryOfStudent,
    When: HaidDates,
  },
}

async function extendUdzurHaid(container: Container, record: ExcuseRecord): Promise<JsonMap | undefined> {
  const extension = haidExtension(record, toWib().startOfDay())
  if (!extension) {
    const refusal = 'Sudah lewat 15 hari. Darah setelahnya istihadhah, wajib shalat.'
    showFeedbackSnackBar(container, refusal, { isError: true, about: record.id })
    return undefined
  }
  const shown = { student: studentOf(record), ...extension, accent }
  return container
    .get(overlaysProvider.notifier)
    .dialog<JsonMap>(close => <ExtendHaidDialog {...shown} close={close} />, { width: 488 })
}

function openHaidHistorySheet(container: Container, record: ExcuseRecord): void {
  const title = `Riwayat haid ${studentOf(record)}`
  void container.get(overlaysProvider.notifier).sheet(
    close => (
      <>
        <SheetTitle title={title} onClose={() => close()} />
        <div className={styles.sheet}>
          <HaidHistoryReview siswaId={textOr(valueIn(record.row, 'siswa_id', 'siswaId'), '')} />
        </div>
      </>
    ),
    { label: title, width: 560 },
  )
}
