import ErrorIcon from '@mui/icons-material/ErrorOutlineOutlined'
import styles from './entries.module.css'

/** Why a form was refused as a whole; a single entry has a `problem` of its own. */
export function ProblemBox({ text }: { text: string }) {
  return (
    <div className={styles.problemBox} role="alert">
      <ErrorIcon fontSize="small" />
      {text}
    </div>
  )
}
