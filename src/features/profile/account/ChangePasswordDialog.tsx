import OpenLockIcon from '@mui/icons-material/LockOpenOutlined'
import { sessionScopeProvider } from '@/core/session/scope'
import type { Container } from '@/core/state'
import { PasswordEntry } from '@/ui/entries'
import { type Close, overlaysProvider, useIsOpen } from '@/ui/overlays'
import { useContainer } from '@/ui/state'
import { tellFailure, tellSuccess } from '../feedback'
import { changePassword } from './account'
import { PasswordForm } from './PasswordForm'
import { passwordProblem } from './password-rules'

export function showChangePasswordDialog(container: Container): void {
  void container
    .get(overlaysProvider.notifier)
    .dialog(close => <ChangePasswordDialog close={close} />, { dismissible: false })
}

function ChangePasswordDialog({ close }: { close: Close<void> }) {
  const container = useContainer()
  const isOpen = useIsOpen()

  const submitChangePassword = async (typed: (name: string) => string) => {
    const { signal } = container.get(sessionScopeProvider)
    const passwords = { current: typed('current'), next: typed('next'), repeated: typed('repeated') }
    const problem =
      passwordProblem(passwords) ??
      // The current password is sent as it was typed, because it may begin or end with a blank.
      (await changePassword(container, passwords.current, passwords.next.trim()))
    // A problem is reported even after the dialog was left: the old password may no longer open the account.
    if (problem !== null) {
      if (!isOpen.current && !signal.aborted) tellFailure(container, problem)
      return problem
    }
    close()
    if (!signal.aborted) tellSuccess(container, 'Password berhasil diperbarui.')
    return null
  }

  return (
    <PasswordForm title="Ubah Password" action="Simpan" submit={submitChangePassword} cancel={() => close()}>
      {isBusy => (
        <>
          <PasswordEntry
            label="PASSWORD SEKARANG"
            name="current"
            placeholder="Masukkan password saat ini"
            icon={<OpenLockIcon />}
            autoComplete="current-password"
            disabled={isBusy}
            autoFocus
          />
          <PasswordEntry
            label="PASSWORD BARU"
            name="next"
            placeholder="Minimal 8 karakter"
            autoComplete="new-password"
            disabled={isBusy}
          />
          <PasswordEntry
            label="KONFIRMASI PASSWORD BARU"
            name="repeated"
            placeholder="Ulangi password baru"
            autoComplete="new-password"
            disabled={isBusy}
          />
        </>
      )}
    </PasswordForm>
  )
}
