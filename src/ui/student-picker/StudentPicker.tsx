/*
 * Switches between a search field with results and a card for the chosen student, depending solely
 * on what the owner passes in. Typed text goes to the search notifier, whose state comes back as
 * text, stage and results. A tapped result must first be confirmed in a sheet before the owner
 * hears of it.
 */
import { useRef, useState } from 'react'
import type { SantriModel } from '@/core/database'
import { SearchField } from '../search-field'
import { useContainer, useNotifier, useWatch } from '../state'
import { SearchNote } from './SearchNote'
import { SelectedStudentCard } from './SelectedStudentCard'
import { showConfirmStudentSheet } from './StudentPickerSheet'
import { StudentResultList } from './StudentResultList'
import styles from './student-picker.module.css'
import { studentSearch } from './student-search'

interface StudentPickerProps {
  /** The owner's choice; the picker keeps none of its own. */
  selectedStudent: SantriModel | null
  onSelected: (student: SantriModel) => void
  onClear: () => void
  hintText: string
}

/** Chooses one active student of those on this device, also offline. */
export function StudentPicker({ selectedStudent, onClear, ...search }: StudentPickerProps) {
  if (selectedStudent) return <SelectedStudentCard student={selectedStudent} onClear={onClear} />
  // The card replaces this component, so clearing the choice mounts a new one that starts with an
  // empty search.
  return <StudentSearchField {...search} />
}

function StudentSearchField({ onSelected, hintText }: Pick<StudentPickerProps, 'onSelected' | 'hintText'>) {
  const container = useContainer()
  // Passed as an initialiser, the factory runs once per mounted field. Calling it on each render
  // would make a new provider and lose the text.
  const [searchProvider] = useState(studentSearch)
  const { text, stage, results } = useWatch(searchProvider)
  const search = useNotifier(searchProvider)
  const input = useRef<HTMLInputElement>(null)

  const selectStudent = async (student: SantriModel) => {
    input.current?.blur()
    const isConfirmed = await showConfirmStudentSheet(container, student)
    // The field may be gone by the time the sheet is answered. The empty ref shows that, and the
    // late answer is then dropped.
    if (!isConfirmed || !input.current) return
    onSelected(student)
    search.clearStudentSearch()
  }

  return (
    <div className={styles.picker}>
      <SearchField
        ref={input}
        label={hintText}
        text={text}
        isSearching={stage === 'searching'}
        onText={next => search.scheduleStudentSearch(next)}
      />
      {results.length > 0 ? (
        <StudentResultList students={results} query={text} onTap={selectStudent} />
      ) : (
        <SearchNote stage={stage} text={text} onRetry={() => search.scheduleStudentSearch(text)} />
      )}
    </div>
  )
}
