import CalendarIcon from '@mui/icons-material/EventBusyOutlined'
import { useState } from 'react'
import { BagianPortal, type SantriProfileBundle } from '@/core/portal'
import { FoundRecords, PeriodChips, useFoundRows } from '@/ui/found-records'
import { StudentHeader, StudentScreen } from '@/ui/portal'
import { AttendanceSummaryCard } from './AttendanceSummaryCard'
import { AttendanceTable } from './AttendanceTable'
import {
  type AttendanceFilter,
  filterStudentAttendanceLogs,
  isFilterActive,
  noFilter,
  studentAttendanceLogs,
  summarizeStudentAttendance,
} from './attendance'

/** The activities that one student has attended or missed. */
export function StudentAttendanceHistoryScreen() {
  // Kept here, so that it stays when a guardian chooses another child.
  const [filter, setFilter] = useState(noFilter)
  return (
    <StudentScreen title={BagianPortal.absensi.title}>
      {bundle => (
        <>
          <StudentHeader bundle={bundle} />
          <History bundle={bundle} filter={filter} onFilter={setFilter} />
        </>
      )}
    </StudentScreen>
  )
}

interface HistoryProps {
  bundle: SantriProfileBundle
  filter: AttendanceFilter
  onFilter: (filter: AttendanceFilter) => void
}

function History({ bundle: { data }, filter, onFilter }: HistoryProps) {
  const now = new Date()
  const logs = studentAttendanceLogs(data)
  // The figures count every status, even while one of them filters the list.
  const matching = filterStudentAttendanceLogs(logs, { ...filter, status: null }, now)
  const found = useFoundRows(filterStudentAttendanceLogs(matching, { status: filter.status }, now), filter)
  return (
    <>
      <AttendanceSummaryCard
        summary={summarizeStudentAttendance(data, matching, filter)}
        filter={filter}
        onStatus={status => onFilter({ ...filter, status })}
      />
      <FoundRecords
        label="Riwayat Absensi"
        noun="catatan"
        found={found}
        totalCount={logs.length}
        search={{
          label: 'Cari nama kegiatan atau kategori...',
          text: filter.search,
          onText: search => onFilter({ ...filter, search }),
        }}
        isFiltering={isFilterActive(filter)}
        onReset={() => onFilter(noFilter)}
        filters={
          <PeriodChips
            title="Pilih Rentang Tanggal Absensi"
            period={filter}
            onPeriod={period => onFilter({ ...filter, ...period })}
          />
        }
        empty={{
          icon: <CalendarIcon />,
          none: 'Belum ada riwayat absensi kegiatan.',
          noneFound: 'Tidak ada catatan yang sesuai filter.',
        }}
      >
        <AttendanceTable logs={found.rows} />
      </FoundRecords>
    </>
  )
}
