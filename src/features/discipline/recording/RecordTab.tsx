import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import DownIcon from '@mui/icons-material/ExpandMore'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import AlertIcon from '@mui/icons-material/ReportOutlined'
import Button from '@mui/material/Button'
import { FormCard, InfoNote } from '@/ui/pieces'
import { ScreenContent } from '@/ui/screen'
import { useContainer, useWatch } from '@/ui/state'
import { StudentPicker } from '@/ui/student-picker'
import { EvidencePhotos } from './EvidencePhotos'
import styles from './recording.module.css'
import { chooseViolationRule } from './ViolationRulePicker'
import type { ViolationForm } from './violation-form'

interface RecordTabProps {
  form: ViolationForm
  onSaved: () => void
}

export function RecordTab({ form, onSaved }: RecordTabProps) {
  const { selectedStudent, isSaving } = useWatch(form.stateAtom)
  const save = async () => {
    if (await form.savePelanggaran()) onSaved()
  }
  return (
    <ScreenContent as="div">
      <FormCard
        icon={<AlertIcon />}
        title="Form Catat Pelanggaran"
        text="Pilih santri dan jenis pelanggarannya"
      >
        <div className={styles.entry}>
          <b>Pilih Santri *</b>
          <StudentPicker
            selectedStudent={selectedStudent}
            onSelected={student => form.selectStudent(student)}
            onClear={() => form.clearStudent()}
            hintText="Cari nama atau NIS santri aktif..."
          />
        </div>
        {selectedStudent && (
          <>
            <RuleEntry form={form} />
            <EvidencePhotos form={form} />
            <Button
              variant="contained"
              startIcon={<CheckIcon />}
              loading={isSaving}
              loadingPosition="start"
              onClick={save}
            >
              SIMPAN LAPORAN
            </Button>
          </>
        )}
      </FormCard>
    </ScreenContent>
  )
}

function RuleEntry({ form }: { form: ViolationForm }) {
  const container = useContainer()
  const { selectedRule: rule } = useWatch(form.stateAtom)
  const choose = async () => {
    const chosen = await chooseViolationRule(container, rule)
    if (chosen) form.selectRule(chosen)
  }
  return (
    <>
      <button type="button" className={styles.rule} onClick={choose}>
        <b>Jenis Pelanggaran *</b>
        <span data-chosen={rule !== null}>
          {rule ? `${rule.ruleName} (${rule.points} Poin)` : 'Pilih jenis pelanggaran...'}
          <DownIcon />
        </span>
      </button>
      {rule && (
        <InfoNote icon={<InfoIcon />} title={`Pengurangan Poin: -${rule.points} Poin`}>
          Konsekuensi/
          <wbr />
          Sanksi: {rule.sanctionDesc}
        </InfoNote>
      )}
    </>
  )
}
