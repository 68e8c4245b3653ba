import BusinessIcon from '@mui/icons-material/BusinessOutlined'
import CheckCircleIcon from '@mui/icons-material/CheckCircle'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import PointOfSaleIcon from '@mui/icons-material/PointOfSaleOutlined'
import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import { assignmentMatchesRole, type UserModel } from '@/core/session/user'
import { tintOf } from '@/ui/pieces'
import styles from './header.module.css'
import { roleColor, roleLabel } from './roles'

interface RoleChooserSheetProps {
  user: UserModel
  onSelect: (role: string) => void
}

export function RoleChooserSheet({ user, onSelect }: RoleChooserSheetProps) {
  return (
    <>
      <h2 className={styles.chooserTitle}>Pilih Peran Aktif</h2>
      <ul className={styles.roles}>{user.roles.map(role => buildRoleOption(role, user, onSelect))}</ul>
    </>
  )
}

function buildRoleOption(role: string, user: UserModel, onSelect: (role: string) => void) {
  const isCurrent = isActiveRole(role, user)
  const lembaga = user.assignments.find(each => assignmentMatchesRole(each, role))?.lembagaName
  return (
    <li key={role}>
      <button type="button" className={styles.role} aria-current={isCurrent} onClick={() => onSelect(role)}>
        <span className={styles.roleIcon} style={tintOf(roleColor(role))}>
          {iconOf(role.toLowerCase())}
        </span>
        <span className={styles.roleText}>
          {roleLabel(role)}
          {lembaga && (
            <span className={styles.lembaga}>
              <BusinessIcon />
              <span>{lembaga}</span>
            </span>
          )}
        </span>
        {isCurrent && <CheckCircleIcon className={styles.check} />}
      </button>
    </li>
  )
}

export const isActiveRole = (role: string, user: UserModel | null) =>
  role.toLowerCase() === user?.role.toLowerCase()

function iconOf(role: string) {
  if (role === 'santri') return <SchoolIcon />
  return role === 'kasir' ? <PointOfSaleIcon /> : <PersonIcon />
}
