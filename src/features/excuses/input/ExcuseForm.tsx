import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import Button from '@mui/material/Button'
import { type SubmitEvent, useRef, useState } from 'react'
import type { SantriModel } from '@/core/database'
import { toWib } from '@/core/time'
import { enterSavesNothing, NoteEntry } from '@/ui/entries'
import { showRefusal } from '@/ui/feedback'
import { IconTile } from '@/ui/pieces'
import { useContainer, useNotifier, usePart } from '@/ui/state'
import { StudentPicker } from '@/ui/student-picker'
import type { ExcuseListProvider } from './excuse-list'
import styles from './input.module.css'
import type { ExcuseKind } from './kind'

interface ExcuseFormProps<F> {
  kind: ExcuseKind<F>
  list: ExcuseListProvider
  onSaved: () => void
}

export function ExcuseForm<F>({ kind, list, onSaved }: ExcuseFormProps<F>) {
  const { title, subtitle, icon, studentLabel, noteLabel, noteHint, What, When, ...rules } = kind.form
  const container = useContainer()
  const operations = useNotifier(list)
  const isSaving = usePart(list, state => state.isSaving)
  const [begunOn, setBegunOn] = useState(() => toWib().startOfDay())
  const [form, setForm] = useState(() => rules.initial(begunOn))
  const [selectedStudent, setSelectedStudent] = useState<SantriModel | null>(null)
  const [note, setNote] = useState('')
  const studentSection = useRef<HTMLElement>(null)
  const [isRefused, setRefused] = useState(false)

  const required = Object.keys(rules.required) as (keyof F)[]
  const isMissing = (key: keyof F) => rules.required[key] !== undefined && String(form[key]).trim() === ''
  const change = (part: Partial<F>) => setForm(before => ({ ...before, ...part }))
  const fields = {
    form,
    change,
    problemOf: (key: keyof F) => (isRefused && isMissing(key) ? (rules.required[key] ?? null) : null),
    selectedStudent,
    accent: kind.accent,
  }

  /** Otherwise, in a form that stays open overnight, the first excuse of the morning would begin yesterday. */
  function beginToday() {
    const today = toWib().startOfDay()
    if (selectedStudent || !required.every(isMissing) || today.daysSince(begunOn) === 0) return
    setBegunOn(today)
    setForm(rules.initial(today))
  }

  async function save(event: SubmitEvent) {
    event.preventDefault()
    const isIncomplete = !selectedStudent || required.some(isMissing)
    const refusal = isIncomplete ? rules.refusal : rules.findFault?.(form)
    setRefused(isIncomplete)
    if (refusal) showRefusal(container, refusal)
    // When the button is pressed, the choice of the student may be out of sight above.
    if (!selectedStudent) studentSection.current?.scrollIntoView({ block: 'center' })
    if (refusal || !selectedStudent) return
    const body = { siswaId: selectedStudent.serverId, ...rules.body(form), catatan: note.trim() }
    if (!(await operations.create(body, rules.saved))) return
    rules.onSaved?.(container, selectedStudent, form)
    setSelectedStudent(null)
    setNote('')
    change(Object.fromEntries(required.map(key => [key, ''])) as Partial<F>)
    onSaved()
  }

  return (
    <form
      className={styles.form}
      noValidate
      data-messages-above
      onFocus={beginToday}
      onKeyDown={enterSavesNothing}
      onSubmit={save}
    >
      <header className={styles.formTitle}>
        <IconTile>{icon}</IconTile>
        <span>
          <h2>{title}</h2>
          {subtitle}
        </span>
      </header>
      <div className={styles.column}>
        <section ref={studentSection} className={styles.student} aria-label={studentLabel}>
          <b aria-hidden>{studentLabel}</b>
          <StudentPicker
            hintText="Ketik nama atau NIS santri..."
            selectedStudent={selectedStudent}
            onSelected={setSelectedStudent}
            onClear={() => setSelectedStudent(null)}
          />
        </section>
        {What && <What {...fields} />}
      </div>
      <div className={styles.column}>
        <When {...fields} />
        <div className={styles.last}>
          <NoteEntry label={noteLabel} placeholder={noteHint} value={note} onChange={setNote} />
          <Button
            type="submit"
            variant="contained"
            fullWidth
            size="large"
            className={styles.save}
            startIcon={<CheckIcon />}
            loading={isSaving}
          >
            SIMPAN {kind.title.toUpperCase()}
          </Button>
        </div>
      </div>
    </form>
  )
}
