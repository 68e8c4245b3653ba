import ReceiptIcon from '@mui/icons-material/ReceiptLongOutlined'
import { formatRupiah } from '@/core/numbers'
import { FilterTiles } from '@/ui/found-records'
import { tintOf } from '@/ui/pieces'
import styles from '../finance.module.css'
import type { RingkasanTagihan, StatusTagihan, TagihanModel } from './bills'
import billStyles from './bills.module.css'
import { StatusPill } from './StatusPill'
import { billStatuses } from './statuses'

const { BELUM_LUNAS, CICILAN, LUNAS } = billStatuses

interface BillSummaryProps {
  summary: RingkasanTagihan
  bills: readonly TagihanModel[]
  status: StatusTagihan | null
  onStatus: (status: StatusTagihan | null) => void
}

export function BillSummary({ summary, bills, status, onStatus }: BillSummaryProps) {
  const { sisaTagihan, totalDibayar, totalPotonganBeasiswa, isSettled } = summary
  const count = (wanted: StatusTagihan) => bills.filter(bill => bill.status === wanted).length
  return (
    <section className={styles.card} aria-label="Ringkasan Tagihan">
      <header className={billStyles.heading}>
        <ReceiptIcon />
        <h2>Ringkasan Tagihan</h2>
        {isSettled ? (
          <StatusPill label="Lunas" color={LUNAS.color} />
        ) : (
          <StatusPill label="Ada Tanggungan" color={CICILAN.color} />
        )}
      </header>
      <div className={billStyles.figures}>
        <p style={tintOf(sisaTagihan > 0 ? BELUM_LUNAS.color : LUNAS.color)}>
          <span>Sisa Tagihan</span>
          <b>{formatRupiah(sisaTagihan)}</b>
        </p>
        <p>
          <span>Sudah Dibayar</span>
          <b>{formatRupiah(totalDibayar)}</b>
        </p>
      </div>
      {totalPotonganBeasiswa > 0 && (
        <p className={billStyles.scholarship} style={tintOf(LUNAS.color)}>
          <span>Potongan Beasiswa</span>
          <b>{formatRupiah(totalPotonganBeasiswa)}</b>
        </p>
      )}
      <FilterTiles
        tiles={(Object.keys(billStatuses) as StatusTagihan[]).map(key => ({
          key,
          ...billStatuses[key],
          value: count(key),
        }))}
        chosen={status}
        onChoose={onStatus}
        hint="Ketuk status di atas untuk menyaring daftar tagihan."
      />
    </section>
  )
}
