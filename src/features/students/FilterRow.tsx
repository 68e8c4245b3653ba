import DownIcon from '@mui/icons-material/ArrowDropDown'
import DotIcon from '@mui/icons-material/Circle'
import CloseIcon from '@mui/icons-material/Close'
import BedIcon from '@mui/icons-material/KingBedOutlined'
import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { type Choice, ChoiceSheet } from '@/ui/choice-sheet'
import { overlaysProvider } from '@/ui/overlays'
import { Strip, tintOf } from '@/ui/pieces'
import { useNotifier, useWatch } from '@/ui/state'
import { directoryChoicesProvider, directoryProvider } from './directory'
import { ACTIVE, hasActiveDirectoryFilters } from './filter'
import styles from './filters.module.css'
import { statusColor } from './helpers'

/** A `value` of null means "all". The object tells it apart from a sheet that was left without a choice. */
interface Chosen {
  readonly value: string | null
}

export function FilterRow() {
  const filter = useWatch(directoryProvider)
  const { statuses, kamar, kelas } = useWatch(directoryChoicesProvider)
  const directory = useNotifier(directoryProvider)
  const { selectedStatus, selectedKamar, selectedKelas } = filter
  const statusChoices = statuses.map(({ label, count }) => ({
    value: label,
    label,
    detail: `${count} santri`,
    icon: <DotIcon style={{ color: statusColor(label), fontSize: 14 }} />,
  }))
  return (
    <>
      <div className={styles.filters}>
        <Menu
          title="Status"
          icon={<DotIcon />}
          all="Semua Status"
          shown={selectedStatus ?? 'Semua'}
          value={selectedStatus}
          choices={statusChoices}
          color={selectedStatus ? statusColor(selectedStatus) : undefined}
          isChanged={selectedStatus !== ACTIVE}
          clear={() => directory.filterBy({ selectedStatus: ACTIVE })}
          choose={next => directory.filterBy({ selectedStatus: next })}
        />
        {kamar.length > 0 && (
          <Menu
            title="Kamar"
            icon={<BedIcon />}
            all="Semua Kamar"
            shown={selectedKamar ?? 'Kamar'}
            value={selectedKamar}
            choices={kamar.map(value => ({ value, label: value }))}
            isChanged={selectedKamar !== null}
            clear={() => directory.filterBy({ selectedKamar: null })}
            choose={next => directory.filterBy({ selectedKamar: next })}
          />
        )}
        {kelas.length > 0 && (
          <Menu
            title="Kelas"
            icon={<SchoolIcon />}
            all="Semua Kelas"
            shown={selectedKelas ?? 'Kelas'}
            value={selectedKelas}
            choices={kelas.map(value => ({ value, label: value }))}
            isChanged={selectedKelas !== null}
            clear={() => directory.filterBy({ selectedKelas: null })}
            choose={next => directory.filterBy({ selectedKelas: next })}
          />
        )}
      </div>
      {hasActiveDirectoryFilters(filter) && <ActiveFilters />}
    </>
  )
}

interface MenuProps {
  title: string
  icon: ReactNode
  /** The entry that takes them all. */
  all: string
  shown: string
  value: string | null
  choices: Choice<string>[]
  color?: string
  isChanged: boolean
  clear: () => void
  choose: (value: string | null) => void
}

function Menu({ title, icon, all, shown, value, choices, color, isChanged, clear, choose }: MenuProps) {
  const overlays = useNotifier(overlaysProvider)
  const open = async () => {
    const chosen = await overlays.sheet<Chosen>(
      close => (
        <ChoiceSheet<string | null>
          title={title}
          current={value}
          choices={[{ value: null, label: all }, ...choices]}
          close={next => close(next === undefined ? undefined : { value: next })}
        />
      ),
      { label: title },
    )
    if (chosen) choose(chosen.value)
  }
  return (
    <div className={styles.menu} style={tintOf(color)} data-chosen={value !== null || undefined}>
      <button type="button" className={styles.choose} onClick={open} aria-label={`${title}: ${value ?? all}`}>
        {icon}
        <span>{shown}</span>
        {!isChanged && <DownIcon />}
      </button>
      {isChanged && (
        <button type="button" className={styles.clear} aria-label={`Hapus filter ${title}`} onClick={clear}>
          <CloseIcon />
        </button>
      )}
    </div>
  )
}

function ActiveFilters() {
  const { selectedStatus, selectedKamar, selectedKelas } = useWatch(directoryProvider)
  const directory = useNotifier(directoryProvider)
  const status = selectedStatus === null ? 'Semua Status' : `Status: ${selectedStatus}`
  return (
    <div className={styles.active}>
      <Strip>
        <span>Filter aktif:</span>
        {selectedStatus !== ACTIVE && (
          <ActiveChip
            label={status}
            color={selectedStatus ? statusColor(selectedStatus) : undefined}
            clear={() => directory.filterBy({ selectedStatus: ACTIVE })}
          />
        )}
        {selectedKamar && (
          <ActiveChip
            label={`Kamar: ${selectedKamar}`}
            clear={() => directory.filterBy({ selectedKamar: null })}
          />
        )}
        {selectedKelas && (
          <ActiveChip
            label={`Kelas: ${selectedKelas}`}
            clear={() => directory.filterBy({ selectedKelas: null })}
          />
        )}
        <Button size="small" onClick={() => directory.resetFilters()}>
          Reset Semua
        </Button>
      </Strip>
    </div>
  )
}

const ActiveChip = ({ label, color, clear }: { label: string; color?: string; clear: () => void }) => (
  <button
    type="button"
    className={styles.chip}
    style={tintOf(color)}
    aria-label={`Hapus ${label}`}
    onClick={clear}
  >
    {label}
    <CloseIcon />
  </button>
)
