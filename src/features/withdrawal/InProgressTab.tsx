import LogoutIcon from '@mui/icons-material/Logout'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import { CardList, ListCard, ListContent, ListMessage } from '@/ui/lists'
import { ColorTag, IconTile } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenContent } from '@/ui/screen'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { CancelButton } from './CancelButton'
import { showBoyongDetailSheet } from './DetailSheet'
import { isInProgress, requestStatus } from './status'
import { boyongSubmissionsProvider } from './withdrawals'

export function InProgressTab() {
  const { value, ...state } = useWatch(boyongSubmissionsProvider)
  const submissions = useNotifier(boyongSubmissionsProvider)
  const container = useContainer()
  const rows = (value ?? []).filter(isInProgress)
  return (
    <PullToRefresh onRefresh={() => submissions.reload()}>
      <ScreenContent>
        <ListContent
          {...state}
          count={rows.length}
          onRetry={() => void submissions.reload()}
          empty={<ListMessage icon={<LogoutIcon />} title="Belum ada pengajuan boyong." />}
        >
          <CardList label="Pengajuan boyong">
            {rows.map(({ id, siswaId, nama, nis, tanggalPengajuan, status }) => {
              const { label, colour } = requestStatus(status)
              return (
                <ListCard
                  key={id}
                  lead={
                    <IconTile size={40}>
                      <PersonIcon />
                    </IconTile>
                  }
                  title={nama}
                  text={`${nis} · ${tanggalPengajuan}`}
                  trailing={<ColorTag label={label} color={colour} />}
                  onOpen={siswaId ? () => void showBoyongDetailSheet(container, siswaId) : undefined}
                >
                  <CancelButton id={id} nama={nama} status={status} />
                </ListCard>
              )
            })}
          </CardList>
        </ListContent>
      </ScreenContent>
    </PullToRefresh>
  )
}
