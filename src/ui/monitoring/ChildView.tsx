import ChildCareIcon from '@mui/icons-material/ChildCareOutlined'
import {
  childProfilesOf,
  currentProfileOf,
  type SantriProfileBundle,
  santriProfileBundleProvider,
  selectedChildProvider,
} from '@/core/portal'
import { keysOf, ListContent, MonitoringEmptyState, ResponsiveCardGrid } from '../lists'
import { MissingChildHeader, RefreshProgress } from '../portal'
import { PullToRefresh } from '../pull-to-refresh'
import { ScreenContent } from '../screen'
import { useContainer, useNotifier, usePart, useWatch } from '../state'
import { ChildPickerCard } from './ChildPickerCard'
import type { ChildRecords, MonitoringKind } from './kind'
import styles from './monitoring.module.css'
import { RecordCount } from './pieces'

export function ChildCount<R>({ records }: { records: ChildRecords<R> }) {
  const hasData = usePart(santriProfileBundleProvider, ({ value }) => value?.hasData === true)
  return hasData && <CountOf records={records} />
}

const CountOf = <R,>({ records }: { records: ChildRecords<R> }) => (
  <RecordCount count={useWatch(records).value?.length} />
)

/** The records of one student: of the signed-in student, or of the child whom a guardian has chosen. */
export function ChildView<R>({ kind }: { kind: MonitoringKind<R> }) {
  const { value: bundle, isLoading, failure } = useWatch(santriProfileBundleProvider)
  const bundles = useNotifier(santriProfileBundleProvider)
  const container = useContainer()
  const { notifier } = kind.child.records
  const hasData = bundle?.hasData === true
  const reload = () =>
    Promise.all([bundles.reloadProfileBundle(), hasData && notifier && container.get(notifier).reload()])
  return (
    <PullToRefresh onRefresh={reload}>
      <ScreenContent>
        <RefreshProgress />
        <MissingChildHeader />
        <ListContent
          count={hasData ? 1 : 0}
          isLoading={isLoading}
          failure={failure}
          onRetry={() => bundles.refreshProfileBundle()}
          accentColor={kind.accentColor}
          empty={
            <MonitoringEmptyState
              icon={<ChildCareIcon />}
              title="Tidak Ada Data Santri"
              message={bundle?.message ?? 'Data santri belum terhubung dengan akun Anda.'}
              onRetry={() => bundles.refreshProfileBundle()}
              accentColor={kind.accentColor}
            />
          }
        >
          {bundle && <Records bundle={bundle} kind={kind} />}
        </ListContent>
      </ScreenContent>
    </PullToRefresh>
  )
}

function Records<R>({ bundle, kind }: { bundle: SantriProfileBundle; kind: MonitoringKind<R> }) {
  const { heading, records, empty, Card, Summary } = kind.child
  const { value, isLoading, failure } = useWatch(records)
  const selection = useNotifier(selectedChildProvider)
  const container = useContainer()
  const { notifier } = records
  const reload = notifier && (() => void container.get(notifier).reload())
  const rows = value ?? []
  const keys = keysOf(rows)
  return (
    <>
      <ChildPickerCard
        childProfiles={childProfilesOf(bundle)}
        current={currentProfileOf(bundle)}
        onChoose={({ siswaId }) => siswaId && selection.selectChild(siswaId)}
      />
      {Summary && <Summary bundle={bundle} />}
      <h2 className={styles.heading}>
        {heading}
        {value && ` (${value.length})`}
      </h2>
      <ListContent
        count={rows.length}
        isLoading={isLoading}
        failure={failure}
        onRetry={() => reload?.()}
        accentColor={kind.accentColor}
        empty={<MonitoringEmptyState {...empty} onRetry={reload} accentColor={kind.accentColor} />}
      >
        <ResponsiveCardGrid label={heading}>
          {rows.map((record, index) => (
            <Card key={keys[index]} record={record} />
          ))}
        </ResponsiveCardGrid>
      </ListContent>
    </>
  )
}
