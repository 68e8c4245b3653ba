import AddShoppingCartIcon from '@mui/icons-material/AddShoppingCart'
import ClearIcon from '@mui/icons-material/CancelOutlined'
import Button from '@mui/material/Button'
import IconButton from '@mui/material/IconButton'
import { formatRupiahSymbol } from '@/core/numbers'
import { ChoiceChip } from '@/ui/pieces'
import { Keypad } from '../Keypad'
import type { KasirPosTerminal } from './terminal'
import styles from './terminal.module.css'

const quickAmounts = [3_000, 5_000, 10_000]

/** An amount without a product. */
export function InputTab({ terminal, amount }: { terminal: KasirPosTerminal; amount: number }) {
  return (
    <div className={styles.input}>
      <div className={styles.amount}>
        <span>Nominal:</span>
        <output>{formatRupiahSymbol(amount)}</output>
        {amount > 0 && (
          <IconButton color="error" aria-label="Hapus nominal" onClick={() => terminal.pressKeypadKey('C')}>
            <ClearIcon />
          </IconButton>
        )}
      </div>
      <div className={styles.quick}>
        {quickAmounts.map(each => (
          <ChoiceChip
            key={each}
            label={formatRupiahSymbol(each)}
            selected={each === amount}
            onClick={() => terminal.setKeypadAmount(each)}
          />
        ))}
      </div>
      <Keypad leftKey="00" onKey={key => terminal.pressKeypadKey(key)} />
      <Button
        variant="contained"
        fullWidth
        startIcon={<AddShoppingCartIcon />}
        onClick={() => terminal.addCustomAmount()}
      >
        Tambahkan Nominal
      </Button>
    </div>
  )
}
