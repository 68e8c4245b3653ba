import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { useEffect, useId, useState } from 'react'
import { focusPage } from '@/ui/pages'
import { tintOf } from '@/ui/pieces'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { usePart } from '@/ui/state'
import { ExcuseForm } from './ExcuseForm'
import { ExcuseRecords } from './ExcuseRecords'
import { type ExcuseListProvider, excuseList } from './excuse-list'
import styles from './input.module.css'
import type { ExcuseKind } from './kind'

interface ExcuseScreenProps<F> {
  kind: ExcuseKind<F>
  /** Students and guardians can only read. */
  isStaff?: boolean
  canUpdate?: boolean
  /** Shown instead of the form. */
  createBlockedMessage?: string | null
}

/** Staff record why students are excused, and follow them until they are back. */
export function ExcuseScreen<F>(props: ExcuseScreenProps<F>) {
  const { kind, isStaff = true, canUpdate = true, createBlockedMessage } = props
  const [list] = useState(() => excuseList(kind.name))
  const [tab, setTab] = useState<'list' | 'input'>('list')
  const id = useId()
  // A form that was sent gives way to the list. The focus must not stay in the hidden form.
  useEffect(focusPage, [tab])
  const label = (of: typeof tab) => ({ value: of, id: `${id}${of}`, 'aria-controls': `${id}${of}-panel` })
  const panel = (of: typeof tab) => ({
    id: `${id}${of}-panel`,
    role: 'tabpanel',
    'aria-labelledby': `${id}${of}`,
    className: styles.panel,
    hidden: tab !== of,
  })
  return (
    <div className={styles.screen} style={tintOf(kind.accent)}>
      <ScreenBar title={kind.title}>
        <OngoingCount list={list} />
      </ScreenBar>
      <Tabs value={tab} variant="fullWidth" className={styles.tabs} onChange={(_event, next) => setTab(next)}>
        <Tab label="Riwayat & Aktif" {...label('list')} />
        {isStaff && <Tab label={kind.inputTab} {...label('input')} />}
      </Tabs>
      <div {...panel('list')}>
        <ExcuseRecords kind={kind} list={list} isStaff={isStaff} canUpdate={isStaff && canUpdate} />
      </div>
      {isStaff && (
        <div {...panel('input')}>
          {createBlockedMessage ? (
            <p className={styles.blocked}>{createBlockedMessage}</p>
          ) : (
            <ScreenContent>
              <ExcuseForm kind={kind} list={list} onSaved={() => setTab('list')} />
            </ScreenContent>
          )}
        </div>
      )}
    </div>
  )
}

function OngoingCount({ list }: { list: ExcuseListProvider }) {
  const count = usePart(list, ({ items }) => items?.filter(({ isActive }) => isActive).length)
  return count !== undefined && <span className={styles.count}>{count} Aktif</span>
}
