import KeyboardIcon from '@mui/icons-material/KeyboardOutlined'
import QrIcon from '@mui/icons-material/QrCode2'
import Button from '@mui/material/Button'
import { CameraGate, CodeCameraBar, QrCamera, ScanHint, ScanPage, ScanWindow } from '@/ui/camera'
import { useNotifier, useWatch } from '@/ui/state'
import { letterCheckProvider } from './letter-check'

/** Tells whoever holds a letter in the hand whether the school knows it. */
export function ValidasiSuratScreen() {
  const { stage } = useWatch(letterCheckProvider)
  const check = useNotifier(letterCheckProvider)
  return (
    <ScanPage
      picture={
        <CameraGate reason="Aplikasi memerlukan izin kamera untuk memindai QR code surat izin.">
          <QrCamera isReading={stage === 'scanning'} onCode={text => check.onLetterBarcode(text)} />
        </CameraGate>
      }
    >
      <CodeCameraBar title="Validasi Surat Izin" />
      <ScanWindow isScanning={stage === 'scanning'} />
      <ScanHint icon={<QrIcon />}>Arahkan kamera ke QR Code Surat</ScanHint>
      <Button
        fullWidth
        variant="contained"
        size="large"
        startIcon={<KeyboardIcon />}
        onClick={() => void check.openManualCodeEntry()}
      >
        Ketik Kode / Nomor Surat Manual
      </Button>
    </ScanPage>
  )
}
