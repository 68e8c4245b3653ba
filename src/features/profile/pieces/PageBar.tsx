import ArrowBackIcon from '@mui/icons-material/ArrowBack'
import IconButton from '@mui/material/IconButton'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier } from '@/ui/state'
import styles from './pieces.module.css'

export function PageBar({ title }: { title: string }) {
  const pages = useNotifier(pageStackProvider)
  return (
    <header className={styles.bar}>
      <IconButton aria-label="Kembali" onClick={() => pages.back('/')}>
        <ArrowBackIcon />
      </IconButton>
      <h1>{title}</h1>
    </header>
  )
}
