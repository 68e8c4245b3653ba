import { useState } from 'react'
import { StudentRecordsScreen } from '../StudentRecordsScreen'
import { studentOf } from '../student'
import { AccountCard, NoAccountCard } from './AccountCard'
import { Mutations } from './Mutations'
import { noFilter, readSavings } from './mutasi'

/** What a student has saved, and what has come and gone. */
export function TabunganScreen() {
  // Kept here, so that it stays when a guardian chooses another child.
  const [filter, setFilter] = useState(noFilter)
  return (
    <StudentRecordsScreen title="Tabungan Santri">
      {bundle => {
        const student = studentOf(bundle)
        const { account, mutations } = readSavings(bundle.data)
        if (!account) return <NoAccountCard student={student} />
        return (
          <Mutations
            accountCard={<AccountCard account={account} student={student} />}
            mutations={mutations}
            filter={filter}
            onFilter={setFilter}
          />
        )
      }}
    </StudentRecordsScreen>
  )
}
