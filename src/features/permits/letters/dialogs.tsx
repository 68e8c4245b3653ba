import CancelIcon from '@mui/icons-material/CancelOutlined'
import CloudOffIcon from '@mui/icons-material/CloudOffOutlined'
import KeyboardIcon from '@mui/icons-material/KeyboardOutlined'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { useState } from 'react'
import { TextEntry } from '@/ui/entries'
import { IconTile } from '@/ui/pieces'
import styles from './letters.module.css'

export function CheckingDialog() {
  return (
    <div className={styles.checking} role="status">
      <CircularProgress aria-hidden />
      <strong>Memverifikasi Surat...</strong>
      <span>Menghubungi server keamanan pesantren</span>
    </div>
  )
}

interface RefusedLetterDialogProps {
  kind: 'invalid' | 'unchecked'
  message: string
  close: () => void
}

const refusals = {
  invalid: { icon: <CancelIcon />, colour: '#BA1A1A', title: 'Surat Tidak Sah / Palsu' },
  unchecked: { icon: <CloudOffIcon />, colour: '#765A1B', title: 'Surat Belum Dapat Diperiksa' },
}

export function RefusedLetterDialog({ kind, message, close }: RefusedLetterDialogProps) {
  const { icon, colour, title } = refusals[kind]
  return (
    <>
      <DialogTitle className={styles.dialogTitle} data-kind={kind}>
        <IconTile size={40} color={colour}>
          {icon}
        </IconTile>
        {title}
      </DialogTitle>
      <DialogContent className={styles.message}>{message}</DialogContent>
      <DialogActions>
        <Button variant="contained" onClick={() => close()}>
          Scan Kembali
        </Button>
      </DialogActions>
    </>
  )
}

export function CodeEntryDialog({ close }: { close: (code?: string) => void }) {
  const [code, setCode] = useState('')
  return (
    <form
      onSubmit={event => {
        event.preventDefault()
        if (code.trim()) close(code.trim())
      }}
    >
      <DialogTitle className={styles.dialogTitle}>
        <IconTile size={40}>
          <KeyboardIcon />
        </IconTile>
        Input Kode Surat
      </DialogTitle>
      <DialogContent>
        <TextEntry
          autoFocus
          autoCapitalize="characters"
          autoComplete="off"
          label="Ketik UUID atau nomor surat yang tertera pada lembar surat izin pulang:"
          placeholder="Contoh: KVRA-IZIN:uuid... atau nomor surat"
          value={code}
          onChange={setCode}
        />
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>Batal</Button>
        <Button type="submit" variant="contained">
          Periksa Keabsahan
        </Button>
      </DialogActions>
    </form>
  )
}
