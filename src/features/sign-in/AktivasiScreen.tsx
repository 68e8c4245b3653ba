import ArrowBack from '@mui/icons-material/ArrowBack'
import VerifiedUserOutlined from '@mui/icons-material/VerifiedUserOutlined'
import IconButton from '@mui/material/IconButton'
import { useCallback, useEffect, useRef, useState } from 'react'
import { settings } from '@/settings'
import { ProblemBox } from '@/ui/entries'
import { pageStackProvider, useBackHandler } from '@/ui/pages'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { AktivasiNotifier, type AktivasiStep } from './aktivasi'
import styles from './aktivasi.module.css'
import { OtpStep, PasswordStep, PhoneStep, SuccessStep } from './aktivasi-steps'

const steps = [
  { step: 'phone', label: '1. No. HP' },
  { step: 'otp', label: '2. Kode OTP' },
  { step: 'password', label: '3. Password' },
] as const

const contents = { phone: PhoneStep, otp: OtpStep, password: PasswordStep, success: SuccessStep }

export function AktivasiScreen() {
  const container = useContainer()
  const pages = useNotifier(pageStackProvider)
  const [aktivasi] = useState(() => new AktivasiNotifier(container))
  const { step, errorText } = useWatch(aktivasi.stateAtom)
  useBackHandler(useCallback(() => aktivasi.goBackOneStep(), [aktivasi]))
  const card = useRef<HTMLElement>(null)
  // Moves the focus to the first field of the next step, or to the heading that reports success.
  useEffect(() => () => card.current?.querySelector<HTMLElement>('input, [tabindex="-1"]')?.focus(), [step])
  const Content = contents[step]
  return (
    <main className={styles.screen}>
      <div className={styles.column}>
        <div className={styles.top}>
          {step !== 'success' && (
            <IconButton edge="start" aria-label="Kembali" onClick={() => pages.back('/login')}>
              <ArrowBack />
            </IconButton>
          )}
          <span className={styles.badge}>Aktivasi Wali</span>
        </div>
        <header className={styles.header}>
          <span className={styles.shield}>
            <VerifiedUserOutlined fontSize="inherit" />
          </span>
          <h1>Aktivasi Akun Wali Murid</h1>
          <p>CORVANTA — {settings.schoolName}</p>
        </header>
        {step !== 'success' && <StepIndicator current={step} />}
        <section ref={card} className={styles.card}>
          {errorText && <ProblemBox text={errorText} />}
          <Content aktivasi={aktivasi} />
        </section>
      </div>
    </main>
  )
}

function StepIndicator({ current }: { current: AktivasiStep }) {
  const reached = steps.findIndex(({ step }) => step === current)
  return (
    <ol className={styles.steps}>
      {steps.map(({ step, label }, index) => (
        <li key={step} aria-current={step === current ? 'step' : undefined} data-reached={index <= reached}>
          {label}
        </li>
      ))}
    </ol>
  )
}
