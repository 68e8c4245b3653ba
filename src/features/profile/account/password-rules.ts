export interface TypedPasswords {
  readonly current: string
  readonly next: string
  readonly repeated: string
}

/** Why the new password is not even sent to the school; null when it can be. */
export function passwordProblem({ current, next, repeated }: TypedPasswords): string | null {
  if (!current.trim() || !next.trim() || !repeated.trim()) return 'Semua field wajib diisi.'
  if (next.trim().length < 8) return 'Password baru minimal 8 karakter.'
  return next.trim() === repeated.trim() ? null : 'Konfirmasi password baru tidak cocok.'
}
