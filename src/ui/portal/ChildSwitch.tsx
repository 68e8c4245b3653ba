import MenuItem from '@mui/material/MenuItem'
import Select from '@mui/material/Select'
import { useEffect } from 'react'
import { selectedChildProvider } from '@/core/portal'
import { focusPage } from '../pages'
import { useNotifier, useWatch } from '../state'
import styles from './portal.module.css'

/** Lets guardians choose between several children. Works without records, even if the current child has none. */
export function ChildSwitch() {
  const { children, currentId } = useWatch(selectedChildProvider)
  const selection = useNotifier(selectedChildProvider)
  // This switch disappears with the previous child's records, and the focus needs another place.
  useEffect(() => focusPage, [])
  if (!children || children.length < 2) return null
  return (
    <Select
      className={styles.childSwitch}
      value={children.some(({ id }) => id === currentId) ? currentId : ''}
      displayEmpty
      renderValue={value => (
        <span className={styles.childName}>
          {children.find(({ id }) => id === value)?.name ?? 'Pilih Anak'}
        </span>
      )}
      SelectDisplayProps={{ 'aria-label': 'Pilih Anak' }}
      onChange={event => event.target.value !== null && selection.selectChild(event.target.value)}
    >
      {children.map(({ id, name }) => (
        <MenuItem key={id} value={id}>
          <span className={styles.childName}>{name}</span>
        </MenuItem>
      ))}
    </Select>
  )
}
