import AddIcon from '@mui/icons-material/Add'
import BoxIcon from '@mui/icons-material/Inventory2Outlined'
import { formatRupiahSymbol } from '@/core/numbers'
import { ListMessage } from '@/ui/lists'
import type { KasirPosTerminal } from './terminal'
import styles from './terminal.module.css'
import type { KasirPosState } from './terminal-state'

/** What the merchant sells: a tap puts it in the cart, a long press changes its price. */
export function KatalogTab({ terminal, state }: { terminal: KasirPosTerminal; state: KasirPosState }) {
  const category = state.activeMerchant?.merchantCategory
  const items = state.catalogue.filter(item => item.category === category)
  if (items.length === 0) {
    return (
      <ListMessage
        icon={<BoxIcon />}
        title={`Belum ada katalog produk untuk kategori ${category}.`}
        message={'Silakan gunakan tab "Input Kustom" untuk memasukkan belanjaan secara manual.'}
      />
    )
  }
  return (
    <div className={styles.tiles}>
      {items.map(item => (
        <button
          key={item.id}
          type="button"
          aria-label={`${formatRupiahSymbol(item.price)}, ${item.name}`}
          onClick={() => terminal.addToCart(item)}
          // A finger that rests on it, the right mouse button, or the keyboard's menu key.
          onContextMenu={event => {
            event.preventDefault()
            void terminal.editCatalogPrice(item)
          }}
        >
          {formatRupiahSymbol(item.price)}
          <AddIcon />
        </button>
      ))}
    </div>
  )
}
