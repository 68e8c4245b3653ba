import InfoIcon from '@mui/icons-material/InfoOutlined'
import { formatRupiahSymbol } from '@/core/numbers'
import type { Container } from '@/core/state'
import { overlaysProvider, SheetTitle } from '@/ui/overlays'
import { ColorTag } from '@/ui/pieces'
import shared from '../earnings.module.css'
import { Notice } from '../Notice'
import styles from './salary.module.css'
import type { TierRow } from './tiers'

const title = 'Tabel Skema Insentif Satpam'

export function showIncentiveTiers(container: Container, rows: readonly TierRow[]): void {
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <IncentiveTierTable rows={rows} close={() => close()} />, { label: title, width: 560 })
}

function IncentiveTierTable({ rows, close }: { rows: readonly TierRow[]; close: () => void }) {
  const [best] = rows
  return (
    <>
      <SheetTitle title={title} onClose={close} />
      <div className={styles.sheet}>
        <p className={styles.hint}>Insentif bulanan resmi berdasarkan skor capaian KPI</p>
        <ul className={styles.tiers}>
          {rows.map(({ grade, range, label, incentive, isOwn }) => (
            <li key={grade} aria-current={isOwn || undefined}>
              <b className={shared.badge}>{grade}</b>
              <span className={styles.words}>
                <b>
                  Skor {range} {isOwn && <ColorTag label="Anda" color="var(--brand)" />}
                </b>
                {label}
              </span>
              <b className={styles.incentive} data-none={incentive <= 0 || undefined}>
                {formatRupiahSymbol(incentive)}
              </b>
            </li>
          ))}
        </ul>
        {best && (
          <Notice icon={<InfoIcon />}>
            Tingkatkan kehadiran tepat waktu dan patroli pos untuk meraih Grade {best.grade} (
            {formatRupiahSymbol(best.incentive)}).
          </Notice>
        )}
      </div>
    </>
  )
}
