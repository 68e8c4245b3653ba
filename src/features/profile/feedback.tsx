import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import ErrorIcon from '@mui/icons-material/ErrorOutlineOutlined'
import type { Container } from '@/core/state'
import { snackbarsProvider } from '@/ui/overlays'

export function tellSuccess(container: Container, text: string): void {
  show(container, { text, icon: <CheckIcon />, colour: '#1b6e3c' })
}

export function tellFailure(container: Container, text: string): void {
  show(container, { text, icon: <ErrorIcon />, colour: '#ba1a1a' })
}

const show = (container: Container, snackbar: { text: string; icon: React.ReactNode; colour: string }) =>
  container.get(snackbarsProvider.notifier).show(snackbar)
