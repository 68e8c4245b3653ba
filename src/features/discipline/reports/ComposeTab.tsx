import CampaignIcon from '@mui/icons-material/CampaignOutlined'
import CloseIcon from '@mui/icons-material/Close'
import SendIcon from '@mui/icons-material/Send'
import Button from '@mui/material/Button'
import OutlinedInput from '@mui/material/OutlinedInput'
import { useId } from 'react'
import { ListContent } from '@/ui/lists'
import { ChoiceChip, InfoNote } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenContent } from '@/ui/screen'
import { useWatch } from '@/ui/state'
import { useSteadyRows } from '@/ui/steady-rows'
import { RecipientList } from './RecipientList'
import { isReadyToSend, type LaporPengurus } from './report'
import styles from './reports.module.css'

interface ComposeTabProps {
  report: LaporPengurus
  onSent: () => void
}

export function ComposeTab({ report, onSent }: ComposeTabProps) {
  const { value, isLoading, failure } = useWatch(report.recipients.stateAtom)
  const reload = () => report.recipients.reload()
  const compose = <Compose report={report} onSent={onSent} />
  return (
    <PullToRefresh onRefresh={reload}>
      <ScreenContent as="div">
        {isLoading && !value && <p className={styles.waiting}>Memuat daftar pengurus...</p>}
        <ListContent
          count={value?.length ?? 0}
          isLoading={isLoading}
          failure={failure}
          onRetry={() => void reload()}
          empty={compose}
        >
          {compose}
        </ListContent>
      </ScreenContent>
    </PullToRefresh>
  )
}

function Compose({ report, onSent }: ComposeTabProps) {
  const state = useWatch(report.stateAtom)
  const { canCreate, isRestrictedCategory, selectedIds, message, sending } = state
  const id = useId()
  const send = async () => {
    if (await report.sendReport()) onSent()
  }
  return (
    <>
      <InfoNote
        icon={<CampaignIcon />}
        title={
          isRestrictedCategory
            ? 'Lapor Khusus Pengurus Harian via WhatsApp'
            : 'Laporkan Kejadian via WhatsApp'
        }
      >
        Identitas Anda dan waktu kirim dicantumkan otomatis ke WA pengurus.
      </InfoNote>
      <Chosen report={report} />
      <div className={styles.entry}>
        <label htmlFor={id}>Isi Pesan / Laporan Kejadian</label>
        <OutlinedInput
          id={id}
          multiline
          minRows={4}
          maxRows={7}
          placeholder="Tuliskan kejadian atau keperluan mendesak di pesantren agar cepat ditindaklanjuti..."
          value={message}
          disabled={!canCreate || sending}
          inputProps={{ maxLength: 1500 }}
          onChange={event => report.edit(event.target.value)}
        />
      </div>
      {canCreate ? (
        <Button
          variant="contained"
          startIcon={<SendIcon />}
          loading={sending}
          loadingPosition="start"
          disabled={!isReadyToSend(state)}
          onClick={send}
        >
          {sending ? 'Mengirim WhatsApp...' : `Kirim WhatsApp (${selectedIds.length} Pengurus)`}
        </Button>
      ) : (
        <p className={styles.readOnly}>Akun Anda hanya memiliki akses baca tanpa izin mengirim pesan.</p>
      )}
      <RecipientList report={report} />
    </>
  )
}

function Chosen({ report }: { report: LaporPengurus }) {
  const { selectedIds, sending } = useWatch(report.stateAtom)
  const { value } = useWatch(report.recipients.stateAtom)
  const chosen = (value ?? []).filter(({ id }) => selectedIds.includes(id))
  const chips = useSteadyRows<HTMLDivElement>()
  return (
    <section className={styles.chosen}>
      <header>
        <h2>Penerima ({chosen.length})</h2>
        {selectedIds.length > 0 && (
          <Button size="small" disabled={sending} onClick={() => report.clearSelection()}>
            Reset
          </Button>
        )}
      </header>
      {chosen.length > 0 ? (
        <div ref={chips} className={styles.chips}>
          {chosen.map(recipient => (
            <ChoiceChip
              key={recipient.id}
              label={recipient.name}
              selected
              icon={!sending && <CloseIcon />}
              disabled={sending}
              onClick={() => report.toggleRecipient(recipient)}
            />
          ))}
        </div>
      ) : (
        <p>Belum ada pengurus dipilih. Pilih satu atau lebih di daftar bawah.</p>
      )}
    </section>
  )
}
