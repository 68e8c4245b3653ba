import { ApiException } from '@/core/api/contract'
import { isJsonMap, valueIn } from '@/core/json'
import { roleKeyOf } from '@/core/session/role-names'
import {
  activeKeyOf,
  assignmentsOfRole,
  permissionsIn,
  roleAssignmentFromMap,
  type UserModel,
} from '@/core/session/user'
import { type SignIn, tokensIn } from './sign-in'

export function holdsRole(user: UserModel, role: string): boolean {
  return user.roles.includes(role) || user.roles.includes(roleKeyOf(role))
}

/** What the school's answer to a role switch makes of the user. The old role's rights are gone. */
export function readRoleSwitch(body: unknown, user: UserModel, role: string): SignIn {
  if (body === null) throw new ApiException('Gagal mengganti peran, tidak ada respon dari server.')
  const tokens = tokensIn(body)
  if (!tokens || !isJsonMap(body)) throw new ApiException('Token baru tidak diterima dari server.')
  const assignments = Array.isArray(body.assignments)
    ? body.assignments.map(roleAssignmentFromMap)
    : user.assignments
  const ownId = String(valueIn(body, 'role_id', 'roleId') ?? '')
  const active = assignmentsOfRole(assignments, role, ownId)
  return {
    tokens,
    user: {
      ...user,
      role: activeKeyOf(role),
      roleId: ownId || active[0]?.roleId || null,
      assignments,
      permissions: permissionsIn(body, active),
    },
  }
}
