import { useRef } from 'react'
import { digitsOnly, fillDigits, nextBox, otpLength } from './activation-rules'
import styles from './aktivasi.module.css'

interface OtpBoxesProps {
  digits: readonly string[]
  change: (digits: string[]) => void
}

export function OtpBoxes({ digits, change }: OtpBoxesProps) {
  const boxes = useRef<(HTMLInputElement | null)[]>([])

  const typed = (at: number, text: string) => {
    if (digitsOnly(text) === digits[at]) return
    change(fillDigits(digits, at, text))
    boxes.current[nextBox(at, text)]?.focus()
  }

  return (
    <div className={styles.boxes}>
      {Array.from({ length: otpLength }, (_, at) => (
        <input
          key={at}
          ref={box => {
            boxes.current[at] = box
          }}
          aria-label={`Digit ${at + 1}`}
          value={digits[at]}
          inputMode="numeric"
          // Phones offer the code from the message here; it then fills all boxes.
          autoComplete={at === 0 ? 'one-time-code' : 'off'}
          onFocus={event => event.target.select()}
          onChange={event => typed(at, event.target.value)}
        />
      ))}
    </div>
  )
}
