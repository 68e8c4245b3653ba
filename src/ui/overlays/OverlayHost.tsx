import Dialog from '@mui/material/Dialog'
import Drawer from '@mui/material/Drawer'
import { useEffect } from 'react'
import { ErrorBoundary, focusPage } from '../pages'
import { useNotifier, useWatch } from '../state'
import { type Overlay, overlaysProvider } from './overlays'
import styles from './overlays.module.css'

export function OverlayHost() {
  const overlays = useWatch(overlaysProvider)
  const operations = useNotifier(overlaysProvider)
  return overlays.map(overlay => (
    <Shown key={overlay.key} overlay={overlay} gone={() => operations.remove(overlay.key)} />
  ))
}

function Shown({ overlay, gone }: { overlay: Overlay; gone: () => void }) {
  // When the overlay closes, the button that opened it may be gone, and the focus needs another place.
  useEffect(() => focusPage, [])
  const onClose = (_event: object, reason: 'backdropClick' | 'escapeKeyDown') => {
    if (overlay.dismissible || reason === 'escapeKeyDown') overlay.close()
  }
  const content = <ErrorBoundary close={() => overlay.close()}>{overlay.content}</ErrorBoundary>
  if (overlay.kind === 'dialog') {
    return (
      <Dialog
        open={overlay.open}
        onClose={onClose}
        fullWidth
        slotProps={{
          paper: {
            sx: { maxWidth: overlay.width, width: 'calc(100% - 32px)', m: 2 },
            'aria-label': overlay.label,
          },
          transition: { onExited: gone },
        }}
      >
        {content}
      </Dialog>
    )
  }
  return (
    <Drawer
      anchor="bottom"
      open={overlay.open}
      onClose={onClose}
      slotProps={{
        paper: {
          className: styles.sheet,
          sx: { maxWidth: overlay.width },
          role: 'dialog',
          'aria-modal': true,
          'aria-label': overlay.label,
        },
        transition: { onExited: gone },
      }}
    >
      <div className={styles.handle} aria-hidden />
      {content}
    </Drawer>
  )
}
