import { asJsonMap } from '@/core/json'
import { izinListOf } from '@/core/portal'
import { fromBundle, type MonitoringAnswer, type MonitoringKind, MonitoringScreen } from '@/ui/monitoring'
import { ChildPermitCard, StaffPermitCard } from './PermitCards'
import { matchesIzinFilter, type Permit, readPermit } from './permit'
import { exitPermits, homePermits, type PermitKind } from './permit-kinds'

/** The list of exit permits comes bare or under "data". */
function readExitPermits(answer: unknown): MonitoringAnswer | null {
  const rows = Array.isArray(answer) ? answer : asJsonMap(answer).data
  return Array.isArray(rows) ? { rows } : null
}

function permitMonitoring(
  kind: PermitKind,
  readAnswer?: (answer: unknown) => MonitoringAnswer | null,
): MonitoringKind<Permit> {
  const { word, icon, emptyIcon } = kind
  const lower = word.toLowerCase()
  return {
    staff: {
      title: `Santri Izin ${word}`,
      source: {
        name: `izin ${lower}`,
        path: 'exit-permits',
        query: () => ({ type: `izin_${lower}` }),
        readAnswer,
        readRecord: readPermit,
        matches: matchesIzinFilter,
      },
      filters: { statusLabel: 'Status Izin', statusOptions: ['Keluar', 'Kembali', 'Terlambat'] },
      offlineText: 'Mode Offline — Menampilkan data izin dari cache',
      empty: {
        icon: emptyIcon,
        title: `Tidak Ada Data Izin ${word}`,
        message: `Tidak ada catatan izin ${lower} pada periode ini.`,
      },
      Card: ({ record }) => <StaffPermitCard permit={record} kind={kind} />,
    },
    child: {
      title: `Santri Izin ${word}`,
      heading: `Daftar Izin ${word}`,
      records: fromBundle(bundle => izinListOf(bundle, kind === homePermits).map(readPermit)),
      empty: {
        icon,
        title: `Belum Ada Izin ${word}`,
        message: `Belum ada riwayat perizinan ${lower} santri.`,
      },
      Card: ({ record }) => <ChildPermitCard permit={record} kind={kind} />,
    },
  }
}

const exitMonitoring = permitMonitoring(exitPermits, readExitPermits)
const homeMonitoring = permitMonitoring(homePermits)

export const MonitoringIzinKeluarScreen = () => <MonitoringScreen kind={exitMonitoring} />
export const MonitoringIzinPulangScreen = () => <MonitoringScreen kind={homeMonitoring} />
