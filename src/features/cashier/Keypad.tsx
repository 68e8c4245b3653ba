import BackspaceIcon from '@mui/icons-material/BackspaceOutlined'
import { tintOf } from '@/ui/pieces'
import styles from './keypad.module.css'

interface KeypadProps {
  /** What stands left of the zero. */
  leftKey: '00' | 'C'
  /** Gets the key's label, or "backspace". */
  onKey: (key: string) => void
}

export function Keypad({ leftKey, onKey }: KeypadProps) {
  return (
    <div className={styles.keypad}>
      {['1', '2', '3', '4', '5', '6', '7', '8', '9', leftKey, '0'].map(key => (
        <button
          key={key}
          type="button"
          aria-label={key === 'C' ? 'Hapus semua angka' : undefined}
          data-clears={key === 'C'}
          style={key === 'C' ? tintOf('#B45309') : undefined}
          onClick={() => onKey(key)}
        >
          {key}
        </button>
      ))}
      <button
        type="button"
        aria-label="Hapus angka terakhir"
        data-erases={leftKey === '00' ? 'amount' : 'pin'}
        onClick={() => onKey('backspace')}
      >
        <BackspaceIcon />
      </button>
    </div>
  )
}
