import VerifiedIcon from '@mui/icons-material/CheckCircle'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import PhoneIcon from '@mui/icons-material/PhoneOutlined'
import PlaceIcon from '@mui/icons-material/PlaceOutlined'
import CallIcon from '@mui/icons-material/RecordVoiceOver'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { tintOf } from '@/ui/pieces'
import type { Visit } from '../desk-state'
import { KtpTag } from '../KtpTag'
import type { WaliScanResult } from '../records'
import type { KunjunganWaliNotifier } from '../visit-desk'
import { calledTodayNote } from './announcement'
import styles from './call.module.css'
import { SantriChoice } from './SantriChoice'

interface VisitPanelProps {
  desk: KunjunganWaliNotifier
  visit: Visit
}

/** A family is at the desk: whom does it visit? */
export function ScanResultPanel({ desk, visit }: VisitPanelProps) {
  const { scan, selectedSantri, notes, isCalling } = visit
  const isCalledToday = selectedSantri?.isAlreadyCalledToday ?? false
  const action = isCalledToday ? 'Panggil Ulang Suara' : 'Panggil Santri'
  return (
    <>
      <h2 className={styles.heading}>Pilih Santri yang Dikunjungi ({scan.santri.length})</h2>
      {scan.santri.length === 0 && (
        <p className={styles.warning}>Belum ada santri yang terhubung dengan wali ini.</p>
      )}
      {scan.santri.map((santri, index) => (
        <SantriChoice
          key={index}
          santri={santri}
          selected={santri === selectedSantri}
          onSelect={() => desk.selectSantri(santri)}
        />
      ))}
      <textarea
        className={styles.notes}
        rows={2}
        value={notes}
        placeholder="Catatan kunjungan (opsional)..."
        aria-label="Catatan kunjungan (opsional)"
        onChange={event => desk.writeNotes(event.target.value)}
      />
      {selectedSantri && isCalledToday && <p className={styles.warning}>{calledTodayNote(selectedSantri)}</p>}
      <div className={styles.actions}>
        <Button variant="outlined" size="large" onClick={() => desk.cancelVisit()}>
          Batal
        </Button>
        <Button
          variant="contained"
          size="large"
          className={isCalledToday ? styles.again : undefined}
          disabled={isCalling || !selectedSantri}
          startIcon={isCalling ? <CircularProgress size={18} color="inherit" /> : <CallIcon />}
          onClick={() => void desk.callSelectedSantri()}
        >
          {isCalling ? 'Memanggil...' : action}
        </Button>
      </div>
    </>
  )
}

export function GuardianCard({ scan: { wali, jenisRfid } }: { scan: WaliScanResult }) {
  return (
    <section className={styles.guardian} style={tintOf('#1B7A43')}>
      <span className={styles.head}>
        <span className={styles.valid}>
          <VerifiedIcon />
          RFID Valid – Data Wali
        </span>
        <KtpTag jenisRfid={jenisRfid} />
      </span>
      <span className={styles.fact}>
        <PersonIcon />
        <b>{wali.nama}</b>
      </span>
      {wali.phone !== null && (
        <span className={styles.fact}>
          <PhoneIcon />
          {wali.phone}
        </span>
      )}
      {wali.alamat !== null && (
        <span className={styles.fact}>
          <PlaceIcon />
          {wali.alamat}
        </span>
      )}
    </section>
  )
}
