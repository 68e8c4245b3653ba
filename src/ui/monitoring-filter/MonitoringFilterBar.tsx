/*
 * Shows the current filter as a search field, a period button and one chip for each choice made,
 * and offers the ways to change it. The filter belongs to the owner: each change builds a whole
 * new object from the one passed in and goes out through `onChanged`, and the bar shows it once it
 * comes back as a prop. Search and chips report at once, while the sheet reports only when it is
 * applied.
 */
import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import CategoryIcon from '@mui/icons-material/CategoryOutlined'
import CloseIcon from '@mui/icons-material/Close'
import FlagIcon from '@mui/icons-material/FlagOutlined'
import BedIcon from '@mui/icons-material/KingBedOutlined'
import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import TuneIcon from '@mui/icons-material/Tune'
import { CenteredContent } from '../lists'
import { overlaysProvider } from '../overlays'
import { Strip, tintOf } from '../pieces'
import { useNotifier } from '../state'
import styles from './bar.module.css'
import { countActiveFilters, type MonitoringFilter, periodLabel } from './filter'
import { type FilterChoices, MonitoringFilterSheet } from './MonitoringFilterSheet'
import { SubmittedSearch } from './SubmittedSearch'

interface MonitoringFilterBarProps extends FilterChoices {
  filter: MonitoringFilter
  /**
   * Gets the complete filter, not just the changed field, so an owner can store it as it is.
   */
  onChanged: (filter: MonitoringFilter) => void
}

/**
 * `field` is both the key read from the filter and the word in the button's label, as in "Hapus
 * filter kelas 7A". The order here is the order of the chips. An empty field gets no chip, and the
 * cross sets its field back to empty.
 */
const choices = [
  { field: 'kamar', icon: BedIcon },
  { field: 'kelas', icon: SchoolIcon },
  { field: 'status', icon: FlagIcon },
  { field: 'kategori', icon: CategoryIcon },
] as const

/** Stands above a monitoring list. It filters nothing itself, but reports every new filter to its owner. */
export function MonitoringFilterBar({ filter, onChanged, ...options }: MonitoringFilterBarProps) {
  const overlays = useNotifier(overlaysProvider)
  // With 0 the button is labelled plainly and has no badge; with 2 it reads "Filter, 2 aktif".
  const active = countActiveFilters(filter)

  // Both the filter button and the period button open the sheet this way.
  const openSheet = async () => {
    // The sheet gets `close` as its `apply`, so applying both closes it and makes the edited
    // filter the result awaited here.
    const applied = await overlays.sheet<MonitoringFilter>(
      close => <MonitoringFilterSheet initial={filter} apply={close} {...options} />,
      { label: 'Filter Monitoring', width: 560 },
    )
    // A sheet dismissed without applying gives no filter, and the owner hears nothing.
    if (applied) onChanged(applied)
  }

  return (
    <CenteredContent>
      <div className={styles.bar} style={tintOf(options.accentColor)}>
        <div className={styles.searchRow}>
          <SubmittedSearch search={filter.search} onSearch={search => onChanged({ ...filter, search })} />
          <button
            type="button"
            className={active ? styles.activeFilterButton : styles.filterButton}
            aria-label={active ? `Filter, ${active} aktif` : 'Filter'}
            onClick={openSheet}
          >
            <TuneIcon />
            Filter
            {active > 0 && <span className={styles.badge}>{active}</span>}
          </button>
        </div>
        <Strip>
          <button type="button" className={styles.period} onClick={openSheet}>
            <CalendarIcon />
            {periodLabel(filter)}
          </button>
          {choices.map(
            ({ field, icon: Icon }) =>
              filter[field] && (
                <span key={field} className={styles.choice}>
                  <Icon />
                  {filter[field]}
                  <button
                    type="button"
                    aria-label={`Hapus filter ${field} ${filter[field]}`}
                    onClick={() => onChanged({ ...filter, [field]: '' })}
                  >
                    <CloseIcon />
                  </button>
                </span>
              ),
          )}
        </Strip>
      </div>
    </CenteredContent>
  )
}
