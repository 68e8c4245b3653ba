/*
 * Lets a person put together a new filter and hands it over in one piece. Every control goes
 * through `change`, which merges its fields into a local copy, and the chips, lists and date field
 * are drawn from that copy. Reset works on the copy as well, so it too takes effect only through
 * the button at the bottom, which passes the copy to `apply`. Dismissing the sheet instead drops
 * the edits.
 */
import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown'
import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import Button from '@mui/material/Button'
import { useState } from 'react'
import { WibTime } from '@/core/time'
import { pickDateRange } from '../date-range'
import { SheetTitle } from '../overlays'
import { tintOf } from '../pieces'
import { useContainer } from '../state'
import { ChoiceChips, ChoiceList, ValueChips } from './choices'
import {
  allTime,
  isThisMonthPeriod,
  isTodayPeriod,
  type MonitoringFilter,
  noChoices,
  periodDays,
  thisMonth,
  today,
} from './filter'
import styles from './sheet.module.css'

/** A section without options is not shown. */
export interface FilterChoices {
  /**
   * An empty array hides the section, because `ChoiceList` and `ValueChips` draw nothing without
   * options.
   */
  kamarOptions: readonly string[]
  kelasOptions: readonly string[]
  statusOptions: readonly string[]
  statusLabel: string
  /**
   * Left out, it counts as an empty array, so owners without categories need not mention them.
   */
  kategoriOptions?: readonly string[]
  /**
   * Falls back to "Kategori".
   */
  kategoriLabel?: string
  accentColor?: string
}

interface MonitoringFilterSheetProps extends FilterChoices {
  initial: MonitoringFilter
  /**
   * Receives the whole copy, including fields without a control here, such as the search. The
   * sheet does not close itself: the bar passes its closing function in.
   */
  apply: (filter: MonitoringFilter) => void
}

/** Edits a copy: the list changes only with "Terapkan Filter". */
export function MonitoringFilterSheet({
  initial,
  apply,
  accentColor,
  ...choices
}: MonitoringFilterSheetProps) {
  // Taken while rendering, because a hook cannot be called inside the click handler that needs it.
  const container = useContainer()
  // `initial` is read on the first render only. A later change of it does not overwrite what is
  // being edited.
  const [filter, setFilter] = useState(initial)
  // Merges into the latest state rather than the one of this render, so a change made after
  // waiting for the calendar keeps the others. `change({ kelas: '7B' })` leaves room, status and
  // dates as they were.
  const change = (changes: Partial<MonitoringFilter>) => setFilter(old => ({ ...old, ...changes }))
  const { dateFrom, dateTo } = filter

  // Waits for the calendar, which opens over the sheet's own copy and reports nothing to the list.
  const pickDays = async () => {
    // The calendar starts with a period only if both ends are set. Otherwise `initial` is null.
    const range = await pickDateRange(container, {
      first: new WibTime(2020, 1, 1),
      last: new WibTime(2035, 1, 1),
      initial: dateFrom && dateTo && { from: dateFrom, to: dateTo },
      accent: accentColor,
    })
    // Without a range the old period stays. Both ends are set together, because a period lacking
    // one is shown as "Semua Tanggal".
    if (range) change({ dateFrom: range.from, dateTo: range.to })
  }

  return (
    <>
      <SheetTitle title="Filter Monitoring">
        <Button color="error" onClick={() => change({ ...thisMonth(), ...noChoices })}>
          Reset
        </Button>
      </SheetTitle>
      <div className={styles.sheet} style={tintOf(accentColor)}>
        <section aria-label="Periode Tanggal">
          <h3 className={styles.title}>Periode Tanggal</h3>
          <button type="button" className={styles.dateField} onClick={pickDays}>
            <CalendarIcon />
            <span>{periodDays(filter, 'dd MMM yyyy') ?? 'Semua Tanggal'}</span>
            <ArrowDropDownIcon />
          </button>
          <ChoiceChips
            solid
            options={[
              { label: 'Bulan Ini', isChosen: isThisMonthPeriod(filter), choose: () => change(thisMonth()) },
              { label: 'Hari Ini', isChosen: isTodayPeriod(filter), choose: () => change(today()) },
              { label: 'Semua Tanggal', isChosen: !dateFrom || !dateTo, choose: () => change(allTime) },
            ]}
          />
        </section>
        <ChoiceList
          title="Kamar / Asrama"
          placeholder="Semua Kamar / Asrama"
          none="Semua Kamar"
          options={choices.kamarOptions}
          value={filter.kamar}
          onChange={kamar => change({ kamar })}
        />
        <ChoiceList
          title="Kelas"
          placeholder="Semua Kelas"
          none="Semua Kelas"
          options={choices.kelasOptions}
          value={filter.kelas}
          onChange={kelas => change({ kelas })}
        />
        <ValueChips
          title={choices.statusLabel}
          options={choices.statusOptions}
          value={filter.status}
          onChange={status => change({ status })}
        />
        <ValueChips
          title={choices.kategoriLabel ?? 'Kategori'}
          options={choices.kategoriOptions ?? []}
          value={filter.kategori}
          onChange={kategori => change({ kategori })}
        />
      </div>
      <footer className={styles.footer} style={tintOf(accentColor)}>
        <Button variant="contained" fullWidth onClick={() => apply(filter)}>
          Terapkan Filter
        </Button>
      </footer>
    </>
  )
}
