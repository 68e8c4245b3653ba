import PersonIcon from '@mui/icons-material/PersonOutlined'
import PointOfSaleIcon from '@mui/icons-material/PointOfSaleOutlined'
import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import { assignmentMatchesRole, isSameRole, type UserModel } from '@/core/session/user'
import { type Choice, ChoiceSheet } from '@/ui/choice-sheet'
import { IconTile } from '@/ui/pieces'
import { roleColor, roleLabel } from './roles'

interface RoleChooserSheetProps {
  user: UserModel
  onSelect: (role: string) => void
}

export function RoleChooserSheet({ user, onSelect }: RoleChooserSheetProps) {
  return (
    <ChoiceSheet
      title="Pilih Peran Aktif"
      choices={user.roles.map(role => buildRoleOption(role, user))}
      current={user.roles.find(role => isActiveRole(role, user))}
      close={role => role !== undefined && onSelect(role)}
    />
  )
}

function buildRoleOption(role: string, user: UserModel): Choice<string> {
  return {
    value: role,
    label: roleLabel(role),
    detail: user.assignments.find(each => assignmentMatchesRole(each, role))?.lembagaName ?? undefined,
    icon: <IconTile color={roleColor(role)}>{iconOf(role.toLowerCase())}</IconTile>,
  }
}

export const isActiveRole = (role: string, user: UserModel | null) => !!user && isSameRole(role, user.role)

function iconOf(role: string) {
  if (role === 'santri') return <SchoolIcon />
  return role === 'kasir' ? <PointOfSaleIcon /> : <PersonIcon />
}
