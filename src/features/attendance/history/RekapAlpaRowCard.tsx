import ChevronRightIcon from '@mui/icons-material/ChevronRight'
import { overlaysProvider, SheetTitle } from '@/ui/overlays'
import { useNotifier } from '@/ui/state'
import { absenceLine, type RekapAlpaEntry } from './recap-entries'
import styles from './rows.module.css'
import { statusTone, toneStyle } from './tones'

export function RekapAlpaRowCard({ entry }: { entry: RekapAlpaEntry }) {
  const overlays = useNotifier(overlaysProvider)
  const { namaLengkap, namaAsrama, namaKamar, nis, totalAlpa } = entry
  return (
    <li>
      <button
        type="button"
        className={styles.row}
        style={toneStyle(statusTone('Alpa'))}
        onClick={() => overlays.sheet(() => <AlpaDetailSheet entry={entry} />, { label: namaLengkap })}
      >
        <span className={styles.words}>
          <b>{namaLengkap}</b>
          <small>{[namaAsrama, namaKamar, nis].filter(Boolean).join(' · ')}</small>
        </span>
        <b className={styles.total}>{totalAlpa}×</b>
        <ChevronRightIcon />
      </button>
    </li>
  )
}

function AlpaDetailSheet({ entry: { namaLengkap, totalAlpa, rincianAlpa } }: { entry: RekapAlpaEntry }) {
  return (
    <>
      <SheetTitle title={`${namaLengkap} · ${totalAlpa} Alpa`} />
      <ul className={styles.absences}>
        {rincianAlpa.map((absence, index) => (
          <li key={index}>{absenceLine(absence)}</li>
        ))}
      </ul>
    </>
  )
}
