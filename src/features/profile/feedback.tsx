import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import ErrorIcon from '@mui/icons-material/ErrorOutlineOutlined'
import type { Container } from '@/core/state'
import { type Snackbar, snackbarsProvider } from '@/ui/overlays'
import { AppPalette } from '@/ui/theme'

export function tellSuccess(container: Container, text: string): void {
  tell(container, { text, icon: <CheckIcon />, colour: AppPalette.brandDeep })
}

export function tellFailure(container: Container, text: string): void {
  tell(container, { text, icon: <ErrorIcon />, colour: AppPalette.error })
}

export function tell(container: Container, snackbar: Snackbar): void {
  container.get(snackbarsProvider.notifier).show({ textColour: AppPalette.onBrand, ...snackbar })
}
