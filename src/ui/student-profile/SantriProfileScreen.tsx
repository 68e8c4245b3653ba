/*
 * Lays out a student's whole profile from one record: header, current status, personal details,
 * violations and achievements. It loads and changes nothing; everything is derived from the record
 * on each render. Missing values are mostly drawn as a dash instead of being left out, so the
 * layout stays the same for incomplete records. The two histories share HistoryRow and differ in
 * their facts, mark and colours.
 */
import BadgeIcon from '@mui/icons-material/BadgeOutlined'
import TrophyIcon from '@mui/icons-material/EmojiEventsOutlined'
import GavelIcon from '@mui/icons-material/GavelOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import type { SantriProfileRecord } from '@/core/student-profile'
import { buildDetailRow } from '../details'
import { buildStudentPhoto } from '../photos'
import { ScreenContent } from '../screen'
import { CurrentStatus } from './CurrentStatus'
import { HistoryRow, ProfileSection } from './ProfileSection'
import { profileDate } from './profile-date'
import styles from './student-profile.module.css'

/**
 * Used for both the violations section and the points in its rows.
 */
const RED = '#C62828'
/**
 * Colours the frame of the achievements section, while the marks inside it are green.
 */
const AMBER = '#B45309'
const GREEN = '#2E7D32'

/** What staff should know of a student who stands before them. The page around it has the bar. */
export function SantriProfileScreen({ profile }: { profile: SantriProfileRecord }) {
  // The three lists must be arrays, even when empty, because their length or map is used without a
  // check. An empty history shows a 0 in its title and the section's fallback text. Status and
  // personal details pass no such text, since they always have something to draw.
  const { statusSaatIni, wali, pelanggaran, prestasi } = profile
  return (
    <ScreenContent>
      <ProfileHeader profile={profile} />
      <ProfileSection title="Status saat ini" icon={<ShieldIcon />}>
        <CurrentStatus status={statusSaatIni} />
      </ProfileSection>
      <ProfileSection title="Biodata" icon={<BadgeIcon />}>
        {buildDetailRow('Kamar', profile.kamar ?? '-')}
        {buildDetailRow('Kelas', profile.kelas ?? '-')}
        {buildDetailRow('Kelas madin', profile.kelasMadin ?? '-')}
        {buildDetailRow('Alamat', profile.alamat ?? '-')}
        {buildDetailRow('Nama ayah', profile.namaAyah ?? '-')}
        {buildDetailRow('Nama ibu', profile.namaIbu ?? '-')}
        {wali.map(({ nama, telepon, hubungan }, index) => (
          <div key={index}>
            {buildDetailRow(`Wali (${hubungan ?? '-'})`, `${nama ?? '-'} · ${telepon ?? '-'}`)}
          </div>
        ))}
      </ProfileSection>
      <ProfileSection
        title={`Pelanggaran (${pelanggaran.length})`}
        icon={<GavelIcon />}
        color={RED}
        empty="Tidak ada pelanggaran"
      >
        {pelanggaran.map(({ nama, tanggal, statusSanksi, poin }, index) => (
          <HistoryRow
            key={index}
            title={nama}
            facts={[profileDate(tanggal), statusSanksi]}
            mark={`${poin ?? 0} poin`}
            color={RED}
          />
        ))}
      </ProfileSection>
      <ProfileSection
        title={`Prestasi (${prestasi.length})`}
        icon={<TrophyIcon />}
        color={AMBER}
        empty="Tidak ada prestasi"
      >
        {prestasi.map(({ nama, tanggal, penyelenggara, tingkat, kategoriJuara }, index) => (
          <HistoryRow
            key={index}
            title={nama}
            facts={[profileDate(tanggal), penyelenggara]}
            mark={`${tingkat ?? '-'} · juara ${kategoriJuara ?? '-'}`}
            color={GREEN}
          />
        ))}
      </ProfileSection>
    </ScreenContent>
  )
}

/**
 * The active flag ignores letter case, so "Aktif" gives true, while any other status or none gives
 * false. React writes false out as the attribute's text, so a style has to match the value and not
 * merely the attribute's presence.
 */
function ProfileHeader({ profile: { foto, nama, nis, status } }: { profile: SantriProfileRecord }) {
  return (
    <header className={styles.header}>
      <span className={styles.ring}>{buildStudentPhoto(foto)}</span>
      <h2>{nama}</h2>
      <p>
        <span>NIS {nis ?? '-'}</span>
        <span data-active={status?.toLowerCase() === 'aktif'}>{status ?? '-'}</span>
      </p>
    </header>
  )
}
