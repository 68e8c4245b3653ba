/*
 * Activates a guardian's account in three requests: the first notes when a code was asked for, the
 * second trades the code for a random token, and the third trades the token for a password. Two
 * maps keyed by phone number carry the state from one request to the next and live only in memory.
 */
import { Hono } from 'hono'
import { activation as demo } from '../data/accounts'
import { Refusal, textOf } from '../fields'
import { fieldsOf, type Routes, type SchoolEnv } from '../http'
import { minute } from '../time'

/** A guardian proves the phone number with a code, then chooses a password. */
export const activation: Routes = ({ accounts, now }) => {
  const codes = new Map<string, Date>()
  const proofs = new Map<string, string>()

  // Guards both the first and the last step, so a number that has gained a password meanwhile is
  // refused with 409.
  const waitingAccount = (phone: string) => {
    const account = accounts.find(candidate => candidate.phone === phone)
    if (!account) throw new Refusal(404, 'Nomor HP tidak terdaftar sebagai wali santri.')
    if (account.password) throw new Refusal(409, 'Akun ini sudah aktif. Silakan masuk.')
    return account
  }

  return new Hono<SchoolEnv>()
    .post('/auth/request-activation', async c => {
      const phone = textOf((await fieldsOf(c)).phone)
      waitingAccount(phone)
      codes.set(phone, now())
      return c.json({ success: true, message: 'Kode OTP telah dikirim.', devOtp: demo.code })
    })

    .post('/auth/verify-otp', async c => {
      const { phone, otpCode } = await fieldsOf(c)
      const sent = codes.get(textOf(phone))
      // The limit is inclusive, so a code requested at 10:00:00 still passes at exactly 10:05:00.
      // Asking again overwrites the time and starts the five minutes anew.
      if (!sent || otpCode !== demo.code || now().getTime() - sent.getTime() > 5 * minute)
        throw new Refusal(400, 'Kode OTP tidak valid atau sudah kedaluwarsa.')
      const token = crypto.randomUUID()
      proofs.set(textOf(phone), token)
      return c.json({ success: true, token })
    })

    .post('/auth/create-password', async c => {
      const { phone, otpToken, newPassword } = await fieldsOf(c)
      const account = waitingAccount(textOf(phone))
      // The test for a missing token must stay: a phone without a proof yields undefined, which
      // would equal an absent otpToken.
      if (!otpToken || proofs.get(account.phone) !== otpToken)
        throw new Refusal(403, 'Verifikasi nomor HP sudah tidak berlaku. Ulangi dari awal.')
      const password = textOf(newPassword)
      const faults = [
        password.length < 8 && 'Password minimal 8 karakter.',
        !/(?=.*[a-z])(?=.*\d)/i.test(password) && 'Password harus memuat huruf dan angka.',
        password === account.phone && 'Password tidak boleh sama dengan nomor HP.',
      ].filter(fault => fault !== false)
      if (faults.length > 0) throw new Refusal(422, faults)
      account.password = password
      // Cleared only after the password is stored, so a refused password leaves the token usable
      // for another try.
      codes.delete(account.phone)
      proofs.delete(account.phone)
      return c.json({ success: true, message: 'Akun berhasil diaktifkan.' })
    })
}
