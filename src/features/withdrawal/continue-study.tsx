import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import type { Container } from '@/core/state'
import { overlaysProvider } from '@/ui/overlays'

/** "No" is an answer too, and not the same as leaving the question. */
export const askContinueStudy = (container: Container, lembaga: readonly string[]) =>
  container.get(overlaysProvider.notifier).dialog<boolean>(close => (
    <>
      <DialogTitle>Masih lanjut sekolah/kuliah di pondok?</DialogTitle>
      <DialogContent>Masih terdaftar di: {lembaga.join(', ')}</DialogContent>
      <DialogActions>
        <Button onClick={() => close(false)}>Tidak</Button>
        <Button variant="contained" onClick={() => close(true)}>
          Ya
        </Button>
      </DialogActions>
    </>
  ))
