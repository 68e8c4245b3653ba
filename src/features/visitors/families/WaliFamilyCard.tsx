import IdCardIcon from '@mui/icons-material/BadgeOutlined'
import PlaceIcon from '@mui/icons-material/PlaceOutlined'
import Button from '@mui/material/Button'
import { ListCard } from '@/ui/lists'
import { tintOf } from '@/ui/pieces'
import { parentColours } from '../KtpTag'
import type { WaliAnakModel, WaliRfidModel } from '../records'
import { shownAddress, shownNik } from './families'
import styles from './families.module.css'

interface WaliFamilyCardProps {
  family: WaliRfidModel
  onRecord: () => void
}

export function WaliFamilyCard({ family, onRecord }: WaliFamilyCardProps) {
  const nik = shownNik(family)
  const address = shownAddress(family)
  const numbers = [nik && `NIK: ${nik}`, family.phone && `HP: ${family.phone}`].filter(Boolean)
  return (
    <ListCard
      title={family.nama}
      trailing={
        <Button variant="contained" size="small" startIcon={<IdCardIcon />} onClick={onRecord}>
          Rekam
        </Button>
      }
    >
      <LinkedChildren anak={family.anak} />
      {numbers.length > 0 && <p className={styles.numbers}>{numbers.join(' · ')}</p>}
      {address && <Address text={address} />}
      <div className={styles.cards}>
        <CardTile label="Ayah" number={family.rfidAyah} color={parentColours.ayah} />
        <CardTile label="Ibu" number={family.rfidIbu} color={parentColours.ibu} />
      </div>
    </ListCard>
  )
}

interface CardTileProps {
  label: string
  number: string | null
  color: string
}

const CardTile = ({ label, number, color }: CardTileProps) => (
  <span className={styles.tile} style={tintOf(color)} data-recorded={Boolean(number)}>
    {label}: <span>{number || 'Belum ada'}</span>
  </span>
)

export const Address = ({ text }: { text: string }) => (
  <p className={styles.address}>
    <PlaceIcon />
    <span>{text}</span>
  </p>
)

export function LinkedChildren({ anak }: { anak: readonly WaliAnakModel[] }) {
  if (anak.length === 0) return null
  return (
    <ul className={styles.children}>
      {anak.map(({ namaLengkap, namaKamar, nis }, index) => (
        <li key={index}>
          {namaLengkap}
          {namaKamar && ` (${namaKamar})`}
          {nis && ` · NIS ${nis}`}
        </li>
      ))}
    </ul>
  )
}
