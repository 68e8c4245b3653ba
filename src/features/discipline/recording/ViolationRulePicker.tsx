import { useState } from 'react'
import type { ViolationRuleModel } from '@/core/database'
import type { Container } from '@/core/state'
import { SyncedContent } from '@/ui/lists'
import { overlaysProvider, SheetTitle } from '@/ui/overlays'
import { ColorTag } from '@/ui/pieces'
import { SearchField } from '@/ui/search-field'
import { useNotifier, useWatch } from '@/ui/state'
import { violationRulesProvider } from './records'
import styles from './rule-picker.module.css'
import { matchingRules, pointsColour } from './rules'

const TITLE = 'Pilih Jenis Pelanggaran'

export const chooseViolationRule = (container: Container, selectedRule: ViolationRuleModel | null) =>
  container
    .get(overlaysProvider.notifier)
    .sheet<ViolationRuleModel>(
      close => <ViolationRulePicker selectedRule={selectedRule} onSelected={close} onClose={() => close()} />,
      { label: TITLE },
    )

interface ViolationRulePickerProps {
  selectedRule: ViolationRuleModel | null
  onSelected: (rule: ViolationRuleModel) => void
  onClose: () => void
}

function ViolationRulePicker({ selectedRule, onSelected, onClose }: ViolationRulePickerProps) {
  const { value, isLoading, failure } = useWatch(violationRulesProvider)
  const rules = useNotifier(violationRulesProvider)
  const [search, setSearch] = useState('')
  const matching = matchingRules(value ?? [], search)
  return (
    <>
      <SheetTitle title={TITLE} onClose={onClose} />
      <div className={styles.picker}>
        <SearchField label="Cari jenis pelanggaran..." text={search} onText={setSearch} />
        <div className={styles.rules}>
          <SyncedContent
            modules={['violationRules']}
            count={matching.length}
            isLoading={isLoading}
            failure={failure && 'Data di perangkat ini tidak dapat dibuka.'}
            onRetry={() => void rules.reload()}
            empty={<p className={styles.none}>Jenis pelanggaran tidak ditemukan.</p>}
          >
            <ul>
              {matching.map(rule => (
                <li key={rule.serverId}>
                  <button
                    type="button"
                    // Compares `serverId`, because each synchronisation gives the rules new local ids.
                    aria-pressed={rule.serverId === selectedRule?.serverId}
                    onClick={() => onSelected(rule)}
                  >
                    <b>{rule.ruleName}</b>
                    <ColorTag label={`${rule.points} Poin`} color={pointsColour(rule.points)} />
                    {rule.sanctionDesc && <small>Sanksi: {rule.sanctionDesc}</small>}
                  </button>
                </li>
              ))}
            </ul>
          </SyncedContent>
        </div>
      </div>
    </>
  )
}
