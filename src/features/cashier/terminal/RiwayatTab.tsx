import WalletIcon from '@mui/icons-material/AccountBalanceWalletOutlined'
import ArrowDownIcon from '@mui/icons-material/ArrowDownward'
import ReceiptIcon from '@mui/icons-material/ReceiptLongOutlined'
import StoreIcon from '@mui/icons-material/StorefrontOutlined'
import type { ReactNode } from 'react'
import { formatRupiahSymbol } from '@/core/numbers'
import { formatWib, readInstant } from '@/core/time'
import { CardList, keysOf, ListCard, ListContent, ListMessage } from '@/ui/lists'
import { IconTile, tintOf } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import type { MerchantShiftModel } from '../merchants'
import { type PosTransactionModel, saleId } from '../pos-transaction'
import type { KasirPosTerminal } from './terminal'
import styles from './terminal.module.css'
import type { KasirPosState } from './terminal-state'
import { Waiting } from './Waiting'

interface RiwayatTabProps {
  terminal: KasirPosTerminal
  state: KasirPosState
  shift: MerchantShiftModel
}

/** What the shift has sold. All sums are the school's own. */
export function RiwayatTab({ terminal, state, shift }: RiwayatTabProps) {
  const { activeMerchant, merchantTransactions, tab } = state
  const { value, isLoading, failure } = merchantTransactions
  const reload = () => terminal.loadMerchantTransactions()
  const sold = (value ?? []).filter(({ shiftId }) => shiftId === shift.id)
  return (
    <PullToRefresh onRefresh={reload}>
      {isLoading ? (
        <Waiting />
      ) : (
        <div className={styles.history}>
          <div className={styles.figures}>
            <Figure
              icon={<WalletIcon />}
              title="Saldo Kas Shift"
              value={formatRupiahSymbol(shift.openingCash + shift.salesAmount)}
            />
            <Figure
              icon={<StoreIcon />}
              title="Saldo Merchant"
              value={formatRupiahSymbol(activeMerchant?.balance ?? 0)}
              color="#1565C0"
            />
            <Figure
              icon={<ReceiptIcon />}
              title="Jumlah Transaksi Shift Ini"
              value={`${value ? sold.length : '-'} Transaksi`}
              detail={`Omset penjualan: ${formatRupiahSymbol(shift.salesAmount)}`}
              color="#E65100"
            />
          </div>
          <h2>Riwayat Transaksi Shift Ini</h2>
          <ListContent
            count={sold.length}
            isLoading={false}
            failure={failure}
            onRetry={reload}
            empty={<ListMessage icon={<ReceiptIcon />} title="Belum ada transaksi di shift ini." />}
          >
            {/* Only while shown: otherwise each tap on another tab would draw a day's sales again. */}
            {tab === 'riwayat' && <Sales sold={sold} />}
          </ListContent>
        </div>
      )}
    </PullToRefresh>
  )
}

function Sales({ sold }: { sold: readonly PosTransactionModel[] }) {
  const keys = keysOf(sold, saleId)
  return (
    <CardList label="Transaksi shift ini">
      {sold.map((transaction, index) => (
        <TransactionRow key={keys[index]} transaction={transaction} />
      ))}
    </CardList>
  )
}

interface FigureProps {
  icon: ReactNode
  title: string
  value: string
  detail?: string
  color?: string
}

const Figure = ({ icon, title, value, detail, color }: FigureProps) => (
  <section style={tintOf(color)}>
    <IconTile size={36}>{icon}</IconTile>
    <h3>{title}</h3>
    <b>{value}</b>
    {detail && <small>{detail}</small>}
  </section>
)

function TransactionRow({ transaction }: { transaction: PosTransactionModel }) {
  const { description, transactionTime, debit, credit } = transaction
  const time = readInstant(transactionTime)
  return (
    <ListCard
      lead={
        <IconTile size={36} color="#0B7A43">
          <ArrowDownIcon />
        </IconTile>
      }
      title={description}
      text={time ? formatWib(time, 'HH:mm - dd MMM') : transactionTime}
      trailing={
        <b className={styles.income} style={tintOf('#0B7A43')}>
          +{formatRupiahSymbol(debit ?? credit)}
        </b>
      }
    />
  )
}
