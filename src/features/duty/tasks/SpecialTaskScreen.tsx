import CampaignIcon from '@mui/icons-material/CampaignOutlined'
import EventBusyIcon from '@mui/icons-material/EventBusyOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import IconButton from '@mui/material/IconButton'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import Tooltip from '@mui/material/Tooltip'
import { useId, useState } from 'react'
import { dashboardProvider } from '@/core/dashboard'
import { CardList, ListMessage, SyncedContent } from '@/ui/lists'
import { ColorTag, IconTile } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useNotifier, useWatch } from '@/ui/state'
import { honorText } from './honor'
import { SpecialTaskCard } from './SpecialTaskCard'
import { type AttendedTask, specialTasksProvider, taskLists } from './special-tasks'
import styles from './tasks.module.css'

const titles = { today: 'Hari Ini', coming: 'Mendatang', done: 'Selesai' }
const tabs = ['today', 'coming', 'done'] as const
type TaskTab = (typeof tabs)[number]

/** The events at which guards can earn extra pay beside their shifts. */
export function SpecialTaskScreen() {
  const { value, isLoading, failure } = useWatch(specialTasksProvider)
  const tasks = useNotifier(specialTasksProvider)
  const dashboard = useNotifier(dashboardProvider)
  const [tab, setTab] = useState<TaskTab>('today')
  const id = useId()
  const lists = taskLists(value ?? [])
  const shown = lists[tab]

  const refreshSpecialTasks = () => {
    void dashboard.loadDashboard({ silent: true })
    return tasks.reload()
  }
  return (
    <>
      <ScreenBar title="Tugas Mingguan Satpam">
        <Tooltip title="Segarkan Data" disableInteractive>
          <IconButton onClick={() => void refreshSpecialTasks()}>
            <RefreshIcon />
          </IconButton>
        </Tooltip>
      </ScreenBar>
      <Tabs
        value={tab}
        variant="scrollable"
        scrollButtons={false}
        className={styles.tabs}
        onChange={(_event, next: TaskTab) => setTab(next)}
      >
        {tabs.map(each => (
          <Tab
            key={each}
            value={each}
            id={`${id}${each}`}
            aria-controls={`${id}list`}
            label={`${titles[each]} (${lists[each].length})`}
          />
        ))}
      </Tabs>
      <PullToRefresh onRefresh={refreshSpecialTasks}>
        <ScreenContent>
          <HonorCard done={lists.done} />
          <div id={`${id}list`} role="tabpanel" aria-labelledby={`${id}${tab}`}>
            <SyncedContent
              modules={['specialTasks']}
              count={shown.length}
              isLoading={isLoading}
              failure={failure && 'Tugas di perangkat ini tidak dapat dibuka.'}
              onRetry={() => void tasks.reload()}
              empty={
                <ListMessage icon={<EventBusyIcon />} title="Tidak ada penugasan khusus pada tab ini." />
              }
            >
              <CardList label={titles[tab]}>
                {shown.map(each => (
                  <SpecialTaskCard key={each.task.serverId} {...each} />
                ))}
              </CardList>
            </SyncedContent>
          </div>
        </ScreenContent>
      </PullToRefresh>
    </>
  )
}

function HonorCard({ done }: { done: readonly AttendedTask[] }) {
  const total = done.reduce((sum, { task }) => sum + task.honor, 0)
  return (
    <section className={styles.honor}>
      <header>
        <IconTile>
          <CampaignIcon />
        </IconTile>
        <h2>Pengamanan Acara Khusus</h2>
        <ColorTag label="Insentif Ekstra" color="#765A1B" />
      </header>
      <strong>Total Honor Terkumpul: {honorText(total)}</strong>
      <p>
        Modul ini dirancang khusus bagi satpam yang sedang lepas piket/libur untuk membantu pengamanan acara
        dan memperoleh honorarium.
      </p>
    </section>
  )
}
