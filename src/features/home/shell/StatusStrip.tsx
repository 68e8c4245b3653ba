import CheckCircleIcon from '@mui/icons-material/CheckCircleOutlined'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import SyncProblemIcon from '@mui/icons-material/SyncProblem'
import WarningIcon from '@mui/icons-material/WarningAmberOutlined'
import WifiOffIcon from '@mui/icons-material/WifiOff'
import { type ReactNode, useEffect, useReducer } from 'react'
import { dashboardProvider } from '@/core/dashboard'
import { platformProvider } from '@/core/device'
import { useNotifier, useWatch } from '@/ui/state'
import { paletteColour } from '@/ui/theme'
import { onlineStatusProvider } from './online-status'
import styles from './strip.module.css'
import { type SyncNews, statusColour, syncNewsOf } from './sync-news'

const icons: Readonly<Record<SyncNews['kind'], ReactNode>> = {
  running: <span className={styles.ring} />,
  failed: <SyncProblemIcon />,
  waiting: <WarningIcon />,
  incomplete: <InfoIcon />,
  done: <CheckCircleIcon />,
}

/** Tells on every page whether the device is offline and what waits to be sent. */
export function StatusStrip() {
  const isOnline = useWatch(onlineStatusProvider) ?? true
  const state = useWatch(dashboardProvider)
  useRedrawWhenResumed()
  const news = syncNewsOf(state)
  const colour = statusColour(isOnline, state)
  useSystemBarColour(paletteColour(colour ?? 'pageBackground'))
  return (
    <div className={styles.strip} data-colour={colour}>
      {!isOnline && <OfflineBanner />}
      {news && <SyncStatusBanner news={news} />}
    </div>
  )
}

/** The strip says "today", which may be wrong when the phone is taken out again on another day. */
function useRedrawWhenResumed(): void {
  const { lifecycle } = useWatch(platformProvider)
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    const ended = new AbortController()
    lifecycle.watch(redraw, ended.signal)
    return () => ended.abort()
  }, [lifecycle])
}

function OfflineBanner() {
  return (
    <div className={styles.banner} data-kind="offline" role="status">
      <WifiOffIcon />
      <span>Mode Offline — Data disimpan lokal</span>
    </div>
  )
}

function SyncStatusBanner({ news: { kind, text, action } }: { news: SyncNews }) {
  const dashboard = useNotifier(dashboardProvider)
  return (
    <div className={styles.banner} data-kind={kind} role={kind === 'failed' ? 'alert' : undefined}>
      {icons[kind]}
      <span>{text}</span>
      {action && (
        <button type="button" onClick={() => void dashboard.syncNow()}>
          {action}
        </button>
      )}
    </div>
  )
}

/** An installed app paints the device's status bar in the page's theme colour. */
function useSystemBarColour(colour: string): void {
  useEffect(() => {
    const theme = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
    if (!theme) return
    const before = theme.content
    theme.content = colour
    return () => {
      theme.content = before
    }
  }, [colour])
}
