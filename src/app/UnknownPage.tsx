import ConstructionOutlined from '@mui/icons-material/ConstructionOutlined'
import Button from '@mui/material/Button'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier } from '@/ui/state'
import styles from './app.module.css'

export function UnknownPage() {
  const stack = useNotifier(pageStackProvider)
  return (
    <main className={styles.absent}>
      <ConstructionOutlined fontSize="large" />
      <h1>Halaman ini belum tersedia</h1>
      <Button variant="outlined" onClick={() => stack.popOrGo()}>
        Kembali
      </Button>
    </main>
  )
}
