import ChevronIcon from '@mui/icons-material/ChevronRight'
import HistoryIcon from '@mui/icons-material/History'
import PaymentsIcon from '@mui/icons-material/PaymentsOutlined'
import type { ProfileKpiState } from '@/core/kpi'
import { formatRupiahSymbol, roundHalfAway } from '@/core/numbers'
import { CardList, keysOf, ListCard, ListContent, ListMessage } from '@/ui/lists'
import { IconTile } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import shared from '../earnings.module.css'
import { formatKpiPeriod } from '../period'
import { showPayslip } from './SlipGajiSheet'
import styles from './salary.module.css'

const title = 'Riwayat Gaji Sebelumnya'

export function SalaryHistory({ kpi, onRetry }: { kpi: ProfileKpiState; onRetry: () => void }) {
  const container = useContainer()
  const keys = keysOf(kpi.history, ({ periodMonth }) => periodMonth)
  return (
    <section className={shared.column}>
      <h2>{title}</h2>
      <ListContent
        count={kpi.history.length}
        isLoading={false}
        failure={kpi.isHistoryMissing}
        onRetry={onRetry}
        empty={<ListMessage icon={<HistoryIcon />} title="Belum ada riwayat gaji yang tercatat." />}
      >
        <CardList label={title}>
          {kpi.history.map((item, index) => (
            <ListCard
              key={keys[index]}
              lead={
                <IconTile>
                  <PaymentsIcon />
                </IconTile>
              }
              title={formatKpiPeriod(item.periodMonth)}
              text={
                <>
                  KPI: {roundHalfAway(item.kpiScore)}%<br />
                  Bonus: {formatRupiahSymbol(item.totalBonus)}
                </>
              }
              trailing={
                <span className={styles.paid}>
                  <b>{formatRupiahSymbol(item.totalSalary)}</b>
                  <span className={styles.open}>
                    Lihat detail
                    <ChevronIcon />
                  </span>
                </span>
              }
              onOpen={() => showPayslip(container, item)}
            />
          ))}
        </CardList>
      </ListContent>
    </section>
  )
}
