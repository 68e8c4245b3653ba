import School from '@mui/icons-material/School'
import Avatar from '@mui/material/Avatar'
import CircularProgress from '@mui/material/CircularProgress'
import Drawer from '@mui/material/Drawer'
import LinearProgress from '@mui/material/LinearProgress'
import { type SantriProfileBundle, santriProfileBundleProvider } from '@/core/portal'
import { settings } from '@/settings'
import { RefreshFailure } from '../lists'
import { useCloseOnBack } from '../overlays'
import { PortalMessage } from '../pieces'
import { useNotifier, useWatch } from '../state'
import { ChildSwitch } from './ChildSwitch'
import styles from './portal.module.css'
import { SectionMenu } from './SectionMenu'

interface PortalDrawerProps {
  open: boolean
  onClose: () => void
}

/** The side drawer of the home screen, for guardians and students: the way to all that is recorded about a child. */
export function PortalDrawer({ open, onClose }: PortalDrawerProps) {
  useCloseOnBack(open, onClose)
  return (
    <Drawer
      open={open}
      onClose={onClose}
      slotProps={{ paper: { className: styles.drawer, role: 'dialog', 'aria-label': 'Menu Portal Santri' } }}
    >
      <header className={styles.header}>
        <Avatar variant="rounded" src="/assets/images/logo_selva_gra.webp" alt="" className={styles.logo}>
          <School />
        </Avatar>
        <div>
          <strong>CORVANTA</strong>
          <span>{settings.schoolName}</span>
        </div>
      </header>
      <Content close={onClose} />
    </Drawer>
  )
}

function Content({ close }: { close: () => void }) {
  const { value, isLoading, failure } = useWatch(santriProfileBundleProvider)
  const operations = useNotifier(santriProfileBundleProvider)
  const retry = () => operations.refreshProfileBundle()
  const hasFailed = !!failure && !isLoading
  return (
    <>
      {value && isLoading && <LinearProgress className={styles.refreshing} aria-label="Memperbarui data" />}
      <div className={styles.content}>
        {value && hasFailed && <RefreshFailure onRetry={retry} />}
        <ChildSwitch />
        {value ? (
          <Menu bundle={value} close={close} />
        ) : hasFailed ? (
          <PortalMessage message={`${failure}`} onRetry={retry} />
        ) : (
          <CircularProgress className={styles.loading} aria-label="Memuat data santri" />
        )}
      </div>
    </>
  )
}

function Menu({ bundle, close }: { bundle: SantriProfileBundle; close: () => void }) {
  if (!bundle.hasData) return <PortalMessage message={bundle.message ?? 'Data santri belum terhubung.'} />
  return <SectionMenu bundle={bundle} close={close} />
}
