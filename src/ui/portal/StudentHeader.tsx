import PersonIcon from '@mui/icons-material/PersonOutlined'
import { asJsonMap, nameIn, type SantriProfileBundle, textOr } from '@/core/portal'
import { IconTile } from '../pieces'
import { ChildSwitch } from './ChildSwitch'
import styles from './portal.module.css'

/** Whose records follow; a guardian of several children changes between them. */
export function StudentHeader({ bundle }: { bundle: SantriProfileBundle }) {
  const profile = asJsonMap(bundle.data.profil)
  return (
    <section className={styles.student} aria-label="Santri">
      <IconTile>
        <PersonIcon />
      </IconTile>
      {bundle.daftarAnak.length < 2 ? (
        <p>
          <b>{textOr(nameIn(profile), 'Santri')}</b>
          <span>NIS: {textOr(profile.nis)}</span>
        </p>
      ) : (
        <ChildSwitch bundle={bundle} />
      )}
    </section>
  )
}
