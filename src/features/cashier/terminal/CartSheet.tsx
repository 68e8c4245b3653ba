import AddIcon from '@mui/icons-material/Add'
import DeleteIcon from '@mui/icons-material/DeleteOutlined'
import RemoveIcon from '@mui/icons-material/Remove'
import IconButton from '@mui/material/IconButton'
import { formatRupiahSymbol } from '@/core/numbers'
import type { Container } from '@/core/state'
import { overlaysProvider, SheetTitle, snackbarsProvider } from '@/ui/overlays'
import { useWatch } from '@/ui/state'
import { useSteadyRows } from '@/ui/steady-rows'
import { cartTotal } from '../cart'
import styles from './checkout.module.css'
import type { KasirPosTerminal } from './terminal'
import { linesOf } from './terminal-state'

export function showCart(container: Container, terminal: KasirPosTerminal): void {
  // The message about the last added goods would cover the cart.
  container.get(snackbarsProvider.notifier).hide()
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <CartSheet terminal={terminal} close={close} />, { label: 'Keranjang Belanja' })
}

function CartSheet({ terminal, close }: { terminal: KasirPosTerminal; close: () => void }) {
  const lines = linesOf(useWatch(terminal.stateAtom))
  const rows = useSteadyRows<HTMLUListElement>()
  return (
    <>
      <SheetTitle title="Keranjang Belanja" onClose={() => close()} />
      {lines.length > 0 ? (
        <ul ref={rows} className={styles.lines}>
          {lines.map(({ product: { id, name, price }, quantity }) => (
            <li key={id}>
              <b>{formatRupiahSymbol(price)}</b>
              <IconButton aria-label={`Kurangi ${name}`} onClick={() => terminal.changeCartQuantity(id, -1)}>
                <RemoveIcon />
              </IconButton>
              <b>{quantity}</b>
              <IconButton aria-label={`Tambah ${name}`} onClick={() => terminal.changeCartQuantity(id, 1)}>
                <AddIcon />
              </IconButton>
              <IconButton
                color="error"
                aria-label={`Hapus ${name}`}
                onClick={() => terminal.removeCartLine(id)}
              >
                <DeleteIcon />
              </IconButton>
            </li>
          ))}
        </ul>
      ) : (
        <p className={styles.empty}>Keranjang Anda kosong.</p>
      )}
      <div className={styles.sum}>
        <b>TOTAL BELANJA</b>
        <b>{formatRupiahSymbol(cartTotal(lines))}</b>
      </div>
    </>
  )
}
