import { ApiException } from '@/core/api/contract'
import { roleKeyOf } from './role-names'
import { type SignIn, tokensIn } from './sign-in'
import {
  activeKeyOf,
  assignmentsOfRole,
  isMap,
  permissionsOf,
  type RoleAssignmentModel,
  roleAssignmentFromMap,
  textsOf,
  type UserModel,
  unique,
} from './user'

export function holdsRole(user: UserModel, role: string): boolean {
  return user.roles.includes(role) || user.roles.includes(roleKeyOf(role))
}

/** What the school's answer to a role switch makes of the user. */
export function readRoleSwitch(body: unknown, user: UserModel, role: string): SignIn {
  if (body === null) throw new ApiException('Gagal mengganti peran, tidak ada respon dari server.')
  const tokens = tokensIn(body)
  if (!tokens || !isMap(body)) throw new ApiException('Token baru tidak diterima dari server.')
  const assignments = Array.isArray(body.assignments)
    ? body.assignments.map(roleAssignmentFromMap)
    : user.assignments
  const active = assignmentsOfRole(assignments, role)
  return {
    tokens,
    user: {
      ...user,
      role: activeKeyOf(role),
      roleId: String(body.role_id ?? body.roleId ?? active[0]?.roleId ?? '') || null,
      assignments,
      permissions: permissionsAfter(body.permissions, active, assignments) ?? user.permissions,
    },
  }
}

/** An empty list takes the old role's permissions away; a missing one says nothing about them. */
function permissionsAfter(
  sent: unknown,
  active: readonly RoleAssignmentModel[],
  assignments: readonly RoleAssignmentModel[],
): readonly string[] | null {
  if (Array.isArray(sent)) {
    const granted = unique(textsOf(sent))
    return granted.length ? granted : permissionsOf(active)
  }
  const assigned = permissionsOf(active.length ? active : assignments)
  return assigned.length ? assigned : null
}
