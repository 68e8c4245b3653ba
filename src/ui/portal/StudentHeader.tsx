import PersonIcon from '@mui/icons-material/PersonOutlined'
import LinearProgress from '@mui/material/LinearProgress'
import { asJsonMap, textOr } from '@/core/json'
import {
  nameIn,
  type SantriProfileBundle,
  santriProfileBundleProvider,
  selectedChildProvider,
} from '@/core/portal'
import { IconTile } from '../pieces'
import { usePart } from '../state'
import { ChildSwitch } from './ChildSwitch'
import styles from './portal.module.css'

const useHasSeveralChildren = () =>
  usePart(selectedChildProvider, ({ children }) => children !== null && children.length > 1)

/** Whose records follow; a guardian of several children changes between them. */
export function StudentHeader({ bundle }: { bundle: SantriProfileBundle | null }) {
  const hasChoice = useHasSeveralChildren()
  const profile = asJsonMap(bundle?.data.profil)
  return (
    <section className={styles.student} aria-label="Santri">
      <IconTile>
        <PersonIcon />
      </IconTile>
      {hasChoice ? (
        <ChildSwitch />
      ) : (
        <p>
          <b>{textOr(nameIn(profile), 'Santri')}</b>
          <span>NIS: {textOr(profile.nis)}</span>
        </p>
      )}
    </section>
  )
}

/**
 * Stands above what is told while a child's records are on their way or cannot be had: the guardian may still turn
 * to another one.
 */
export function MissingChildHeader() {
  const hasChoice = useHasSeveralChildren()
  const isMissing = usePart(santriProfileBundleProvider, ({ value }) => !value?.hasData)
  return hasChoice && isMissing && <StudentHeader bundle={null} />
}

/** Stands above records of which newer ones are on their way: they may not know yet what the school has told. */
export function RefreshProgress() {
  const isRefreshing = usePart(santriProfileBundleProvider, ({ value, isLoading }) => !!value && isLoading)
  return isRefreshing && <LinearProgress className={styles.refreshingPage} aria-label="Memperbarui data" />
}
