import { useState } from 'react'
import { FaceScanPage } from '../faces/scanner'
import { useContainer, useWatch } from '../state'
import { type FaceCheck, FaceVerification } from './face-verification'

export function FaceVerifySantriScreen({ check }: { check: FaceCheck }) {
  const container = useContainer()
  const [verification] = useState(() => new FaceVerification(container, check))
  const mismatchMessage = useWatch(verification.stateAtom)
  return (
    <FaceScanPage
      scan={verification.scan}
      title={check.title}
      subtitle={check.expectedName && `Verifikasi: ${check.expectedName}`}
      problem={mismatchMessage}
      onProblemClosed={() => verification.closeMismatch()}
    />
  )
}
