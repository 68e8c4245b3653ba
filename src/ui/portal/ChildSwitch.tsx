import MenuItem from '@mui/material/MenuItem'
import Select from '@mui/material/Select'
import { asJsonMap, nameIn, type SantriProfileBundle, selectedChildProvider, textOr } from '@/core/portal'
import { useNotifier } from '../state'
import styles from './portal.module.css'

/** For guardians of several children. */
export function ChildSwitch({ bundle: { daftarAnak, data } }: { bundle: SantriProfileBundle }) {
  const selection = useNotifier(selectedChildProvider)
  if (daftarAnak.length < 2) return null
  const children = daftarAnak.map(child => ({ id: idOf(child.id), name: textOr(nameIn(child)) }))
  const current = idOf(asJsonMap(data.profil).id)
  return (
    <Select
      className={styles.childSwitch}
      value={children.some(({ id }) => id === current) ? current : ''}
      displayEmpty
      renderValue={value => (
        <span className={styles.childName}>
          {children.find(({ id }) => id === value)?.name ?? 'Pilih Anak'}
        </span>
      )}
      SelectDisplayProps={{ 'aria-label': 'Pilih Anak' }}
      onChange={event => selection.selectChild(event.target.value)}
    >
      {children.map(({ id, name }) => (
        <MenuItem key={id} value={id}>
          <span className={styles.childName}>{name}</span>
        </MenuItem>
      ))}
    </Select>
  )
}

const idOf = (value: unknown) => String(value ?? '')
