import Button from '@mui/material/Button'
import { useNotifier, useWatch } from '../state'
import styles from './overlays.module.css'
import { snackbarsProvider } from './snackbars'

export function SnackbarHost() {
  const shown = useWatch(snackbarsProvider)
  const snackbars = useNotifier(snackbarsProvider)
  const action = shown?.action
  return (
    <div className={styles.snackbar} role="status">
      {shown && (
        <div
          key={shown.key}
          className={styles.message}
          style={{ background: shown.colour, color: shown.textColour }}
        >
          {shown.icon}
          <span>{shown.text}</span>
          {action && (
            <Button
              size="small"
              variant="text"
              onClick={() => {
                snackbars.hide()
                action.run()
              }}
            >
              {action.label}
            </Button>
          )}
        </div>
      )}
    </div>
  )
}
