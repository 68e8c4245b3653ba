import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import ChevronIcon from '@mui/icons-material/ChevronRight'
import UpdateIcon from '@mui/icons-material/Update'
import Button from '@mui/material/Button'
import { type ReactNode, useEffect } from 'react'
import { toWib } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { focusPage } from '@/ui/pages'
import { ColorTag, IconTile, InfoChip, tintOf } from '@/ui/pieces'
import { useContainer, usePart } from '@/ui/state'
import { extendExcuse, finishExcuse, studentOf } from './change-excuse'
import type { ExcuseListProvider, ExcuseRecord } from './excuse-list'
import styles from './input.module.css'
import type { ExcuseKind } from './kind'

/** The colour of what is over. */
const ended = '#2E7D32'

interface EnteredExcuseCardProps<F> {
  record: ExcuseRecord
  kind: ExcuseKind<F>
  list: ExcuseListProvider
  isStaff: boolean
  canUpdate: boolean
}

export function EnteredExcuseCard<F>(props: EnteredExcuseCardProps<F>) {
  const { record, kind, isStaff, canUpdate } = props
  const container = useContainer()
  const { isActive, catatan } = record
  const { facts, period, open } = kind.card
  const colour = isActive ? kind.accent : 'var(--outline)'
  const isOpenable = isStaff && open !== undefined
  return (
    <ListCard
      accentColor={colour}
      isOutlined={isActive}
      lead={<IconTile>{kind.icon}</IconTile>}
      title={studentOf(record)}
      trailing={
        <span className={styles.status}>
          <ColorTag
            label={isActive ? kind.ongoing.toUpperCase() : 'SELESAI'}
            color={isActive ? kind.ongoingColour : ended}
          />
          {isOpenable && <ChevronIcon />}
        </span>
      }
      onOpen={isOpenable ? () => open(container, record) : undefined}
    >
      {facts(record).map(fact => (
        <p key={fact} className={styles.fact}>
          {fact}
        </p>
      ))}
      <InfoChip icon={<CalendarIcon />} label={period(record)} color={colour} />
      {catatan && <p className={styles.note}>Catatan: {catatan}</p>}
      {canUpdate && <Actions {...props} />}
    </ListCard>
  )
}

function Actions<F>({ record, kind, list }: EnteredExcuseCardProps<F>) {
  const container = useContainer()
  const { canExtendAfterEnd, moreActions } = kind.card
  const { variant, button } = kind.finish
  const { isActive } = record
  const operations = container.get(list.notifier)
  const more = moreActions?.(record, list)
  const isExtendable = isActive || canExtendAfterEnd?.(record, toWib())
  if (!isExtendable && !more) return null
  return (
    <ActionGroup record={record} list={list}>
      {isActive && (
        <Button
          variant={variant}
          startIcon={<CheckIcon />}
          className={variant === 'contained' ? styles.tinted : styles.outlined}
          style={variant === 'contained' ? undefined : tintOf(ended)}
          onClick={() => finishExcuse(container, operations, kind, record)}
        >
          {button}
        </Button>
      )}
      {isExtendable && (
        <Button
          variant="outlined"
          startIcon={<UpdateIcon />}
          className={styles.outlined}
          onClick={() => extendExcuse(container, operations, kind, record)}
        >
          Perpanjang
        </Button>
      )}
      {more}
    </ActionGroup>
  )
}

interface ActionGroupProps extends Pick<EnteredExcuseCardProps<unknown>, 'record' | 'list'> {
  children: ReactNode
}

function ActionGroup({ record, list, children }: ActionGroupProps) {
  const isChanging = usePart(list, ({ changing }) => changing.includes(record.id))
  // The buttons of a finished excuse disappear, and the focus would be lost with them.
  useEffect(() => focusPage, [])
  return (
    <fieldset
      className={styles.actions}
      disabled={isChanging}
      aria-label={`Tindakan untuk ${studentOf(record)}`}
    >
      {children}
    </fieldset>
  )
}
