import Select from '@mui/material/Select'
import { useId } from 'react'
import type { MerchantModel } from '../merchants'
import styles from './terminal.module.css'

interface MerchantPickerProps {
  merchants: readonly MerchantModel[]
  chosen: MerchantModel | null
  onChoose: (merchant: MerchantModel) => void
}

/** For those who sell at more than one place. */
export function MerchantPicker({ merchants, chosen, onChoose }: MerchantPickerProps) {
  const id = useId()
  return (
    <div className={styles.picker}>
      <label htmlFor={id}>Merchant Aktif: </label>
      <Select
        native
        id={id}
        value={String(chosen?.id)}
        onChange={event => {
          const next = merchants.find(merchant => String(merchant.id) === event.target.value)
          if (next) onChoose(next)
        }}
      >
        {merchants.map(merchant => (
          <option key={merchant.id} value={String(merchant.id)}>
            {merchant.merchantName || 'Toko'}
          </option>
        ))}
      </Select>
    </div>
  )
}
