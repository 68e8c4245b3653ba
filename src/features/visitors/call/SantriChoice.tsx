import BedIcon from '@mui/icons-material/BedOutlined'
import PlaceIcon from '@mui/icons-material/PlaceOutlined'
import { ColorTag } from '@/ui/pieces'
import type { WaliScanSantri } from '../records'
import { formatCallTime } from './announcement'
import styles from './call.module.css'

interface SantriChoiceProps {
  santri: WaliScanSantri
  selected: boolean
  onSelect: () => void
}

/** A child of the family at the desk. */
export function SantriChoice({ santri, selected, onSelect }: SantriChoiceProps) {
  const { namaLengkap, nis, status, namaKamar, namaAsrama, alamat, latestLogToday } = santri
  const calledAt = formatCallTime(latestLogToday?.calledTime)
  return (
    <button type="button" className={styles.santri} aria-pressed={selected} onClick={onSelect}>
      <span className={styles.head}>
        <b>{namaLengkap}</b>
        {santri.isAlreadyCalledToday ? (
          <ColorTag label={`Sudah Dipanggil${calledAt && ` (${calledAt})`}`} color="#C2410C" />
        ) : (
          <ColorTag label={status ?? '-'} color="#286958" />
        )}
      </span>
      {nis !== null && <span>NIS: {nis}</span>}
      <span className={styles.fact}>
        <BedIcon />
        Kamar {namaKamar ?? '-'}
        {namaAsrama !== null && ` · ${namaAsrama}`}
      </span>
      <span className={styles.fact}>
        <PlaceIcon />
        <span className={styles.line}>{alamat ?? '-'}</span>
      </span>
    </button>
  )
}
