import BirthIcon from '@mui/icons-material/CakeOutlined'
import FemaleIcon from '@mui/icons-material/Female'
import HomeIcon from '@mui/icons-material/HomeOutlined'
import MaleIcon from '@mui/icons-material/Male'
import RoomIcon from '@mui/icons-material/MeetingRoomOutlined'
import ReligiousClassIcon from '@mui/icons-material/MenuBookOutlined'
import ClassIcon from '@mui/icons-material/SchoolOutlined'
import StatusIcon from '@mui/icons-material/VerifiedOutlined'
import type { ReactNode } from 'react'
import { SELF, type StudentProfile } from '@/core/portal'
import { CachedAvatar, firstLetter } from '@/ui/photos'
import { IconTile, tintOf } from '@/ui/pieces'
import styles from './info.module.css'
import { birthText, looksFemale } from './personal-facts'

const PINK = '#C2185B'

export function ProfileCard({ profile }: { profile: StudentProfile }) {
  const { namaLengkap, nis, jenisKelamin, foto, relationship, statusMukim } = profile
  const isFemale = looksFemale(jenisKelamin)
  return (
    <section className={styles.profile} aria-label="Profil">
      <header style={tintOf(isFemale ? PINK : undefined)}>
        <span className={styles.avatar} aria-hidden>
          <CachedAvatar
            source={typeof foto === 'string' ? foto : null}
            placeholder={firstLetter(namaLengkap)}
            width={100}
            height={100}
          />
        </span>
        <h2>{namaLengkap}</h2>
        <p>
          NIS: {nis} •{' '}
          <span className={styles.badge}>{relationship === SELF ? statusMukim : relationship}</span>
        </p>
      </header>
      <dl>
        {profileInfoRow(<BirthIcon />, 'Tempat, Tanggal Lahir', birthText(profile))}
        {profileInfoRow(isFemale ? <FemaleIcon /> : <MaleIcon />, 'Jenis Kelamin', jenisKelamin)}
        {profileInfoRow(<RoomIcon />, 'Asrama & Kamar', profile.kamar)}
        {profileInfoRow(<ClassIcon />, 'Kelas Formal', profile.kelasFormal)}
        {profileInfoRow(<ReligiousClassIcon />, 'Kelas Madin', profile.kelasMadin)}
        {profileInfoRow(<StatusIcon />, 'Status Santri', profile.status)}
        {profileInfoRow(<HomeIcon />, 'Alamat Tinggal', profile.alamat)}
      </dl>
    </section>
  )
}

const profileInfoRow = (icon: ReactNode, label: string, value: string) => (
  <div>
    <IconTile size={36}>{icon}</IconTile>
    <dt>{label}</dt>
    <dd>{value}</dd>
  </div>
)
