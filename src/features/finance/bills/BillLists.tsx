import PaymentsIcon from '@mui/icons-material/PaymentsOutlined'
import ReceiptIcon from '@mui/icons-material/ReceiptLongOutlined'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { FoundRecords, useFoundRows } from '@/ui/found-records'
import { CardList, keysOf } from '@/ui/lists'
import styles from '../finance.module.css'
import { BillCard } from './BillCard'
import { BillSummary } from './BillSummary'
import {
  filterBills,
  filterPayments,
  type PembayaranModel,
  type RingkasanTagihan,
  type StatusTagihan,
  type TagihanModel,
} from './bills'
import billStyles from './bills.module.css'
import { PaymentCard } from './PaymentCard'

export interface BillsView {
  readonly tab: 'bills' | 'payments'
  /** Narrows the bills only. */
  readonly status: StatusTagihan | null
  readonly search: string
}

interface BillListsProps {
  summary: RingkasanTagihan
  bills: readonly TagihanModel[]
  payments: readonly PembayaranModel[]
  view: BillsView
  onView: (view: BillsView) => void
}

export function BillLists({ summary, bills, payments, view, onView }: BillListsProps) {
  const { tab, status, search } = view
  const foundBills = useFoundRows(filterBills(bills, search, status), `${status} ${search}`)
  const foundPayments = useFoundRows(filterPayments(search, payments), search)
  const billKeys = keysOf(foundBills.rows, ({ invoiceNumber }) => invoiceNumber)
  const paymentKeys = keysOf(foundPayments.rows, ({ receiptNumber }) => receiptNumber)
  const filter = {
    isFiltering: status !== null || search.trim() !== '',
    onReset: () => onView({ tab, status: null, search: '' }),
  }
  const searchFor = (label: string) => ({
    label,
    text: search,
    onText: (text: string) => onView({ ...view, search: text }),
  })
  return (
    <>
      <BillSummary
        summary={summary}
        bills={bills}
        status={status}
        onStatus={next => onView({ ...view, status: next, tab: 'bills' })}
      />
      <div className={styles.group}>
        <Tabs
          value={tab}
          variant="fullWidth"
          className={billStyles.tabs}
          onChange={(_event, next) => onView({ ...view, tab: next })}
        >
          <Tab value="bills" label={`Daftar Tagihan (${bills.length})`} />
          <Tab value="payments" label={`Riwayat Bayar (${payments.length})`} />
        </Tabs>
        {tab === 'bills' ? (
          <FoundRecords
            label="Daftar Tagihan"
            noun="tagihan"
            found={foundBills}
            totalCount={bills.length}
            search={searchFor('Cari jenis tagihan atau nomor invoice...')}
            {...filter}
            empty={{
              icon: <ReceiptIcon />,
              none: 'Belum ada tagihan untuk santri ini.',
              noneFound: 'Tidak ada tagihan yang sesuai filter.',
            }}
          >
            <CardList label="Daftar Tagihan">
              {foundBills.rows.map((bill, index) => (
                <BillCard key={billKeys[index]} bill={bill} />
              ))}
            </CardList>
          </FoundRecords>
        ) : (
          <FoundRecords
            label="Riwayat Bayar"
            noun="pembayaran"
            found={foundPayments}
            totalCount={payments.length}
            search={searchFor('Cari nomor kuitansi atau metode bayar...')}
            {...filter}
            empty={{
              icon: <PaymentsIcon />,
              none: 'Belum ada riwayat pembayaran.',
              noneFound: 'Tidak ada pembayaran yang sesuai pencarian.',
            }}
          >
            <CardList label="Riwayat Bayar">
              {foundPayments.rows.map((payment, index) => (
                <PaymentCard key={paymentKeys[index]} payment={payment} />
              ))}
            </CardList>
          </FoundRecords>
        )}
      </div>
    </>
  )
}
