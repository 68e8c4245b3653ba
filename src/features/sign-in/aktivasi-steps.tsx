import CheckCircle from '@mui/icons-material/CheckCircle'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import PhoneAndroid from '@mui/icons-material/PhoneAndroid'
import RadioButtonUnchecked from '@mui/icons-material/RadioButtonUnchecked'
import Button from '@mui/material/Button'
import type { FormEvent, ReactNode } from 'react'
import { PasswordEntry, TextEntry } from '@/ui/entries'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier, useWatch } from '@/ui/state'
import { canActivate, digitsOnly, passwordRules } from './activation-rules'
import type { AktivasiNotifier } from './aktivasi'
import styles from './aktivasi.module.css'
import { OtpBoxes } from './OtpBoxes'

interface StepProps {
  aktivasi: AktivasiNotifier
}

export function PhoneStep({ aktivasi }: StepProps) {
  const { phone, busy } = useWatch(aktivasi.stateAtom)
  return (
    <StepForm submit={() => aktivasi.requestActivation()}>
      <div className={styles.info}>
        <h2>
          <InfoOutlined fontSize="inherit" />
          Petunjuk Aktivasi
        </h2>
        {
          '1. Masukkan nomor WhatsApp terdaftar.\n2. Lakukan verifikasi 6 digit OTP.\n3. Buat password pribadi untuk login.'
        }
      </div>
      <TextEntry
        label="NOMOR WA / HP TERDAFTAR"
        placeholder="Contoh: 081234567890"
        icon={<PhoneAndroid />}
        type="tel"
        autoComplete="tel-national"
        enterKeyHint="send"
        value={phone}
        onChange={typed => aktivasi.edit({ phone: digitsOnly(typed) })}
      />
      <Button variant="contained" type="submit" loading={busy}>
        Kirim OTP Aktivasi
      </Button>
    </StepForm>
  )
}

export function OtpStep({ aktivasi }: StepProps) {
  const { phone, otp, devOtp, busy, resendSeconds } = useWatch(aktivasi.stateAtom)
  return (
    <StepForm submit={() => aktivasi.verifyOtp()}>
      {devOtp && (
        <div className={styles.development}>
          <span>
            Mode Dev: Kode OTP ditemukan
            <strong>OTP: {devOtp}</strong>
          </span>
          <Button size="small" onClick={() => aktivasi.fillDevOtp()}>
            Isi Otomatis
          </Button>
        </div>
      )}
      <p className={styles.sentTo}>Kode OTP dikirim ke {phone}</p>
      <OtpBoxes digits={otp} change={digits => aktivasi.edit({ otp: digits })} />
      <p className={resendSeconds > 0 ? styles.waiting : styles.resend}>
        {resendSeconds > 0 ? `Kirim ulang dalam ${minutesAndSeconds(resendSeconds)}` : 'Kirim Ulang OTP'}
      </p>
      <Button variant="contained" type="submit" loading={busy}>
        Verifikasi OTP
      </Button>
    </StepForm>
  )
}

export function PasswordStep({ aktivasi }: StepProps) {
  const state = useWatch(aktivasi.stateAtom)
  return (
    <StepForm submit={() => aktivasi.createPassword()}>
      <PasswordEntry
        label="PASSWORD BARU"
        placeholder="Minimal 8 karakter"
        autoComplete="new-password"
        enterKeyHint="next"
        value={state.password}
        onChange={password => aktivasi.edit({ password })}
      />
      <PasswordEntry
        label="KONFIRMASI PASSWORD BARU"
        placeholder="Ulangi password baru"
        autoComplete="new-password"
        enterKeyHint="go"
        value={state.confirmation}
        onChange={confirmation => aktivasi.edit({ confirmation })}
      />
      <ul className={styles.rules}>
        {passwordRules.map(({ text, isMet }) => (
          <li key={text} data-met={isMet(state)}>
            {isMet(state) ? <CheckCircle fontSize="inherit" /> : <RadioButtonUnchecked fontSize="inherit" />}
            {text}
          </li>
        ))}
      </ul>
      <Button variant="contained" type="submit" loading={state.busy} disabled={!canActivate(state)}>
        Aktifkan Akun Saya
      </Button>
    </StepForm>
  )
}

export function SuccessStep() {
  const pages = useNotifier(pageStackProvider)
  return (
    <div className={styles.success}>
      <CheckCircle fontSize="inherit" />
      <h2 tabIndex={-1}>Aktivasi Sukses!</h2>
      <p>
        Akun Wali Santri Anda telah berhasil diaktifkan. Silakan kembali ke halaman login dan masuk
        menggunakan nomor HP dan password baru Anda.
      </p>
      <Button variant="contained" fullWidth onClick={() => pages.popOrGo('/login')}>
        Kembali ke Login
      </Button>
    </div>
  )
}

function StepForm({ submit, children }: { submit: () => Promise<void>; children: ReactNode }) {
  const submitted = (event: FormEvent) => {
    event.preventDefault()
    void submit()
  }
  return (
    <form className={styles.step} onSubmit={submitted} noValidate>
      {children}
    </form>
  )
}

function minutesAndSeconds(seconds: number): string {
  return [Math.floor(seconds / 60), seconds % 60].map(part => String(part).padStart(2, '0')).join(':')
}
