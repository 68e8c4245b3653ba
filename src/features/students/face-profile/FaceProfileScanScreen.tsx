import FaceIcon from '@mui/icons-material/FaceRetouchingNatural'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import { type ProfileStage, type SantriProfileRecord, santriProfileProvider } from '@/core/student-profile'
import { FaceScan, FaceScanPage } from '@/ui/faces/scanner'
import { ScreenBar } from '@/ui/screen'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { SantriProfileScreen } from '@/ui/student-profile'
import styles from './face-profile.module.css'

/** Staff point the camera at a student, and read who that is and how they are. */
export function FaceProfileScanScreen() {
  const state = useWatch(santriProfileProvider)
  return state.stage === 'shown' ? <Profile profile={state.profile} /> : <Scanner state={state} />
}

function Scanner({ state }: { state: Exclude<ProfileStage, { stage: 'shown' }> }) {
  const container = useContainer()
  const profiles = useNotifier(santriProfileProvider)
  const [scan] = useState(
    () =>
      new FaceScan(container, {
        isProcessing: () => profiles.state.stage !== 'scanning',
        onFaceResult: student => void profiles.openSantriProfile(student),
      }),
  )
  return (
    <FaceScanPage
      scan={scan}
      title="Pindai Wajah • Profil Santri"
      problem={state.stage === 'scanning' ? state.profileError : null}
      onProblemClosed={() => profiles.scanAgain()}
    >
      {state.stage === 'loading' && (
        <div className={styles.scrim}>
          <p role="status">
            <CircularProgress size={24} aria-hidden />
            Memuat profil {state.loadingName || 'santri'}...
          </p>
        </div>
      )}
    </FaceScanPage>
  )
}

function Profile({ profile }: { profile: SantriProfileRecord }) {
  const profiles = useNotifier(santriProfileProvider)
  const scanAgain = () => profiles.scanAgain()
  return (
    <div className={styles.profile}>
      <ScreenBar title="Profil Santri">
        <Tooltip title="Pindai Santri Lain">
          <IconButton color="primary" onClick={scanAgain}>
            <FaceIcon />
          </IconButton>
        </Tooltip>
      </ScreenBar>
      <SantriProfileScreen profile={profile} />
      <footer>
        <Button fullWidth size="large" variant="contained" startIcon={<FaceIcon />} onClick={scanAgain}>
          Pindai Santri Lain
        </Button>
      </footer>
    </div>
  )
}
