import BackIcon from '@mui/icons-material/ArrowBack'
import SwitchIcon from '@mui/icons-material/CameraswitchOutlined'
import FlashOffIcon from '@mui/icons-material/FlashOff'
import FlashOnIcon from '@mui/icons-material/FlashOn'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import type { CSSProperties, ReactNode } from 'react'
import { codeCameraProvider } from '@/core/camera'
import { pageStackProvider } from '../pages'
import { useNotifier, useWatch } from '../state'
import styles from './scan-page.module.css'

/** A dark page that the camera's picture fills; its bar, the window and what stands below lie over it. */
export function ScanPage({ picture, children }: { picture: ReactNode; children: ReactNode }) {
  return (
    <main className={styles.page}>
      {picture}
      <div className={styles.layer}>{children}</div>
    </main>
  )
}

interface GlassButtonProps {
  label: string
  icon: ReactNode
  isOn?: boolean
  onClick: () => void
}

/** A round button over a picture. */
export function GlassButton({ label, icon, isOn, onClick }: GlassButtonProps) {
  return (
    <Tooltip title={label}>
      <IconButton className={styles.glass} aria-label={label} aria-pressed={isOn} onClick={onClick}>
        {icon}
      </IconButton>
    </Tooltip>
  )
}

interface CodeCameraBarProps {
  title: string
  onBack?: () => void
  /** Further buttons at its end. */
  children?: ReactNode
}

/** The bar of a page that reads codes. */
export function CodeCameraBar({ title, onBack, children }: CodeCameraBarProps) {
  const { isTorchOn, canSwitch } = useWatch(codeCameraProvider)
  const camera = useNotifier(codeCameraProvider)
  const pages = useNotifier(pageStackProvider)
  return (
    <header className={styles.bar}>
      <GlassButton label="Kembali" icon={<BackIcon />} onClick={onBack ?? (() => pages.back())} />
      <h1>{title}</h1>
      <GlassButton
        label="Senter"
        icon={isTorchOn ? <FlashOnIcon /> : <FlashOffIcon />}
        isOn={isTorchOn}
        onClick={() => void camera.toggleTorch()}
      />
      {canSwitch && (
        <GlassButton label="Ganti Kamera" icon={<SwitchIcon />} onClick={() => void camera.switchCamera()} />
      )}
      {children}
    </header>
  )
}

interface ScanWindowProps {
  /** Its line moves while codes are read. */
  isScanning: boolean
  /** The window's width and height, as a CSS length. */
  side?: string
  children?: ReactNode
}

/** Everything around the window is dimmed, so that the code is held into it. */
export function ScanWindow({ isScanning, side = 'min(72vw, 46dvh)', children }: ScanWindowProps) {
  return (
    <div className={styles.window} style={{ '--side': side } as CSSProperties}>
      {isScanning && <i aria-hidden />}
      {children}
    </div>
  )
}

export function ScanHint({ icon, children }: { icon?: ReactNode; children: ReactNode }) {
  return (
    <p className={styles.hint}>
      {icon}
      {children}
    </p>
  )
}
