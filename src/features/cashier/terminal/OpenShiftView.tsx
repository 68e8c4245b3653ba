import PersonIcon from '@mui/icons-material/PersonOutlined'
import StoreIcon from '@mui/icons-material/StorefrontOutlined'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { useEffect } from 'react'
import { TextEntry } from '@/ui/entries'
import { focusPage } from '@/ui/pages'
import { MoneyPrefix } from './MoneyPrefix'
import type { KasirPosTerminal } from './terminal'
import styles from './terminal.module.css'
import type { KasirPosState } from './terminal-state'

export function OpenShiftView({ terminal, state }: { terminal: KasirPosTerminal; state: KasirPosState }) {
  const { activeMerchant, cashierNameInput, openingCashInput, isBusy } = state
  // When this form goes, the focus would be lost with it.
  useEffect(() => focusPage, [])
  return (
    <form
      className={styles.opening}
      data-messages-above
      onSubmit={event => {
        event.preventDefault()
        void terminal.openShift()
      }}
    >
      <StoreIcon className={styles.shop} />
      <h2>Buka Shift Kasir - {activeMerchant?.merchantName}</h2>
      <p>Buka shift kasir baru sebelum mencatat transaksi di terminal POS merchant.</p>
      <TextEntry
        label="Nama Kasir / Operator"
        icon={<PersonIcon />}
        value={cashierNameInput}
        autoComplete="off"
        onChange={text => terminal.edit({ cashierNameInput: text })}
      />
      <TextEntry
        label="Modal Kas Awal (Rp)"
        icon={<MoneyPrefix />}
        value={openingCashInput}
        inputMode="numeric"
        autoComplete="off"
        onChange={text => terminal.edit({ openingCashInput: text })}
      />
      <Button type="submit" variant="contained">
        {isBusy ? (
          <CircularProgress size={20} color="inherit" aria-label="Membuka shift" />
        ) : (
          'Buka Shift Sekarang'
        )}
      </Button>
    </form>
  )
}
