import type { ReactNode } from 'react'
import { asJsonMap } from '@/core/json'
import type { SantriProfileBundle } from '@/core/portal'
import { StudentHeader, StudentScreen } from '@/ui/portal'
import styles from './finance.module.css'

interface StudentRecordsScreenProps {
  title: string
  /** What is shown of a student, side by side where there is room. It is mounted again for another student. */
  children: (bundle: SantriProfileBundle) => ReactNode
}

/** The money of one student, as the family follows it. */
export const StudentRecordsScreen = ({ title, children }: StudentRecordsScreenProps) => (
  <StudentScreen title={title}>
    {bundle => (
      <>
        <StudentHeader bundle={bundle} />
        <div key={String(asJsonMap(bundle.data.profil).id)} className={styles.columns}>
          {children(bundle)}
        </div>
      </>
    )}
  </StudentScreen>
)
