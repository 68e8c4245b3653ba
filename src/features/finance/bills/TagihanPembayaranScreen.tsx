import { useState } from 'react'
import { StudentRecordsScreen } from '../StudentRecordsScreen'
import { BillLists, type BillsView } from './BillLists'
import { readBills } from './bills'

/** What a family owes for a student, and what it has paid. */
export function TagihanPembayaranScreen() {
  // Kept here, so that it stays when a guardian chooses another child.
  const [view, setView] = useState<BillsView>({ tab: 'bills', status: null, search: '' })
  return (
    <StudentRecordsScreen title="Tagihan & Pembayaran">
      {({ data }) => <BillLists {...readBills(data)} view={view} onView={setView} />}
    </StudentRecordsScreen>
  )
}
