import PersonIcon from '@mui/icons-material/PersonOutlined'
import type { ReactNode } from 'react'
import { asJsonMap, type SantriProfileBundle, santriProfileBundleProvider } from '@/core/portal'
import { ListContent, ListMessage } from '@/ui/lists'
import { IconTile } from '@/ui/pieces'
import { ChildSwitch } from '@/ui/portal'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useNotifier, useWatch } from '@/ui/state'
import styles from './finance.module.css'
import { studentOf } from './student'

interface StudentRecordsScreenProps {
  title: string
  /** What is shown of a student, side by side where there is room. It begins anew with another one. */
  children: (bundle: SantriProfileBundle) => ReactNode
}

/** What families follow of one student; a guardian of several children changes between them. */
export function StudentRecordsScreen({ title, children }: StudentRecordsScreenProps) {
  const { value: bundle, isLoading, failure } = useWatch(santriProfileBundleProvider)
  const bundles = useNotifier(santriProfileBundleProvider)
  return (
    <>
      <ScreenBar title={title} />
      <PullToRefresh onRefresh={() => bundles.reloadProfileBundle()}>
        <ScreenContent>
          <ListContent
            count={bundle?.hasData ? 1 : 0}
            isLoading={isLoading}
            failure={failure}
            onRetry={() => bundles.refreshProfileBundle()}
            empty={
              <ListMessage icon={<PersonIcon />} title={bundle?.message ?? 'Data santri belum terhubung.'} />
            }
          >
            {bundle && (
              <>
                <StudentHeader bundle={bundle} />
                <div key={String(asJsonMap(bundle.data.profil).id)} className={styles.columns}>
                  {children(bundle)}
                </div>
              </>
            )}
          </ListContent>
        </ScreenContent>
      </PullToRefresh>
    </>
  )
}

function StudentHeader({ bundle }: { bundle: SantriProfileBundle }) {
  const { name, nis } = studentOf(bundle)
  return (
    <section className={styles.student} aria-label="Santri">
      <IconTile>
        <PersonIcon />
      </IconTile>
      {bundle.daftarAnak.length < 2 ? (
        <p>
          <b>{name || 'Santri'}</b>
          <span>NIS: {nis || '-'}</span>
        </p>
      ) : (
        <ChildSwitch bundle={bundle} />
      )}
    </section>
  )
}
