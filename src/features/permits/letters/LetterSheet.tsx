import HouseIcon from '@mui/icons-material/HomeOutlined'
import QrIcon from '@mui/icons-material/QrCodeScanner'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import VerifiedIcon from '@mui/icons-material/Verified'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { resolveMediaUrl, serverRoot } from '@/core/media'
import { CachedAvatar, firstLetter } from '@/ui/photos'
import type { Letter } from './letter'
import styles from './letters.module.css'

/** A letter that the school knows. It stays until its button is pressed: the guard compares it with the paper. */
export function LetterSheet({ letter, close }: { letter: Letter; close: () => void }) {
  const { student } = letter
  return (
    <div className={styles.sheet}>
      <header className={styles.banner}>
        <VerifiedIcon />
        <div>
          <h2>SURAT RESMI & SAH</h2>
          <p>Terdaftar di Sistem Resmi KVRA (Read-Only)</p>
        </div>
      </header>
      <div className={styles.cards}>
        <section className={styles.student}>
          <LetterStudentAvatar photo={student.photo} name={student.name} />
          <div>
            <h3>{student.name}</h3>
            <span className={styles.nis}>NIS: {student.nis}</span>
            <p>Kelas {student.kelas}</p>
            <p>{student.room}</p>
          </div>
        </section>
        <section className={styles.card}>
          <h3>
            <HouseIcon />
            Detail Perizinan Pulang
          </h3>
          <dl>
            <LetterDetailRow label="Keperluan / Alasan" value={<strong>{letter.purpose}</strong>} />
            <LetterDetailRow label="Waktu Berangkat" value={letter.departure} />
            <LetterDetailRow
              label="Batas Kembali"
              value={
                <span className={styles.deadline}>
                  {letter.returnDeadline}
                  {letter.extensionNote && <strong>{letter.extensionNote}</strong>}
                </span>
              }
            />
            <LetterDetailRow
              label="Penjemput"
              value={letter.pickUp}
              more={letter.pickUpPhone && `Telp: ${letter.pickUpPhone}`}
            />
          </dl>
        </section>
        <section className={styles.card}>
          <h3>
            <ShieldIcon />
            Legalitas Dokumen
          </h3>
          <dl>
            <LetterDetailRow label="Nomor Surat" value={<code>{letter.letterNumber}</code>} />
            <LetterDetailRow label="Pemberi Izin" value={letter.signee} />
            <LetterDetailRow label="Jabatan" value={letter.signeeRole} />
            <LetterDetailRow label="Instansi" value={letter.institution} />
          </dl>
        </section>
      </div>
      <footer>
        <Button fullWidth variant="contained" size="large" startIcon={<QrIcon />} onClick={() => close()}>
          Selesai & Scan Surat Lain
        </Button>
      </footer>
    </div>
  )
}

function LetterDetailRow({ label, value, more }: { label: string; value: ReactNode; more?: string | null }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd>
        {value}
        {more && <small>{more}</small>}
      </dd>
    </div>
  )
}

function LetterStudentAvatar({ photo, name }: { photo: string | null; name: string }) {
  return (
    <span className={styles.avatar} aria-hidden>
      <CachedAvatar
        source={resolveMediaUrl(photo, serverRoot())}
        placeholder={firstLetter(name.trim() || 'S')}
      />
    </span>
  )
}
