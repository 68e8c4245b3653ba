import IdCardIcon from '@mui/icons-material/BadgeOutlined'
import NfcIcon from '@mui/icons-material/Nfc'
import StopIcon from '@mui/icons-material/StopCircleOutlined'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { useState } from 'react'
import { apiClientProvider } from '@/core/api/client'
import { problemAfter } from '@/core/api/contract'
import { loadFailureText } from '@/core/api/school-records'
import { normalizeCardUid } from '@/core/cards'
import { scanFeedbackServiceProvider } from '@/core/sounds'
import type { Container } from '@/core/state'
import { type Close, overlaysProvider, SheetTitle, useIsOpen } from '@/ui/overlays'
import { tintOf } from '@/ui/pieces'
import { useContainer, useWatch } from '@/ui/state'
import { CardField } from '../CardField'
import type { IdCardNfc } from '../id-card-nfc'
import { parentColours } from '../KtpTag'
import { showVisitDeskSnackBar } from '../messages'
import type { WaliRfidModel } from '../records'
import type { KunjunganWaliNotifier } from '../visit-desk'
import { saveWaliRfid } from '../visits'
import { shownAddress } from './families'
import styles from './families.module.css'
import { Address, LinkedChildren } from './WaliFamilyCard'

export async function openWaliRfidForm(
  container: Container,
  desk: KunjunganWaliNotifier,
  family: WaliRfidModel,
): Promise<void> {
  // Both cards are saved together, and another desk may have recorded one since the list was loaded.
  const refreshed = desk.families.reload()
  const form = { desk, family, refreshed }
  const saved = await container
    .get(overlaysProvider.notifier)
    .sheet<string>(close => <WaliRfidFormSheet {...form} close={close} />, { label: 'Rekam RFID KTP Wali' })
  if (desk.nfc.state.nfcTarget !== 'visit') desk.nfc.stopWaliNfcScan()
  if (saved) showVisitDeskSnackBar(container, saved, true)
}

interface WaliRfidFormSheetProps {
  desk: KunjunganWaliNotifier
  family: WaliRfidModel
  /** Ends when the list is as the school knows it now. */
  refreshed: Promise<void>
  /** Gets what the school says about the new numbers. */
  close: Close<string>
}

function WaliRfidFormSheet({ desk, family, refreshed, close }: WaliRfidFormSheetProps) {
  const container = useContainer()
  const { nfcTarget } = useWatch(desk.nfc.stateAtom)
  useWatch(desk.families.stateAtom)
  const [changed, setChanged] = useState<{ ayah?: string; ibu?: string }>({})
  const [isSaving, setSaving] = useState(false)
  const isOpen = useIsOpen()
  const address = shownAddress(family)
  const named = (name: string | null) => (name ? ` · ${name}` : '')

  const findFamily = () => desk.families.state.value?.find(({ id }) => id === family.id)
  const cardsNow = () => {
    const { rfidAyah, rfidIbu } = findFamily() ?? family
    return { ayah: rfidAyah ?? '', ibu: rfidIbu ?? '', ...changed }
  }
  const cards = cardsNow()

  const isSaved = async ({ ayah, ibu }: typeof cards) => {
    await desk.families.reload()
    const current = desk.families.state.failure ? null : findFamily()
    if (!current) throw new Error(`The cards of family ${family.id} are unknown`)
    const isSame = (card: string | null, sent: string) =>
      normalizeCardUid(card ?? '') === normalizeCardUid(sent)
    return isSame(current.rfidAyah, ayah) && isSame(current.rfidIbu, ibu)
  }

  const saveWaliRfidForm = async () => {
    desk.nfc.stopWaliNfcScan()
    setSaving(true)
    await refreshed
    const sent = cardsNow()
    let message = 'RFID berhasil disimpan'
    try {
      message = await saveWaliRfid(container.get(apiClientProvider), family.id, sent.ayah, sent.ibu)
      await desk.families.reload()
    } catch (error) {
      const refused = loadFailureText(error) || 'Gagal menyimpan RFID'
      const problem = await problemAfter(error, () => isSaved(sent), { refused })
      if (problem !== null) {
        if (!isOpen.current) return
        setSaving(false)
        showVisitDeskSnackBar(container, problem)
        return
      }
    }
    close(message)
  }
  return (
    <>
      <SheetTitle title="Rekam RFID KTP Wali" onClose={() => close()} />
      <div className={styles.form}>
        <p className={styles.family}>{family.nama}</p>
        {(family.anak.length > 0 || address) && (
          <section className={styles.linked}>
            {family.anak.length > 0 && <h3>SANTRI TERTAUT ({family.anak.length})</h3>}
            <LinkedChildren anak={family.anak} />
            {address && <Address text={address} />}
          </section>
        )}
        <ParentCard
          title={`RFID KTP AYAH${named(family.namaAyah)}`}
          nik={family.nikAyah || family.nik}
          color={parentColours.ayah}
          hint="UID KTP Ayah..."
          text={cards.ayah}
          onText={ayah => setChanged(before => ({ ...before, ayah }))}
          nfc={desk.nfc}
          target="record_ayah"
        />
        <ParentCard
          title={`RFID KTP IBU${named(family.namaIbu)}`}
          nik={family.nikIbu}
          color={parentColours.ibu}
          hint="UID KTP Ibu..."
          text={cards.ibu}
          onText={ibu => setChanged(before => ({ ...before, ibu }))}
          nfc={desk.nfc}
          target="record_ibu"
        />
        {(nfcTarget === 'record_ayah' || nfcTarget === 'record_ibu') && (
          <p className={styles.reading} role="status">
            Tempelkan KTP {nfcTarget === 'record_ayah' ? 'Ayah' : 'Ibu'} di belakang ponsel sekarang...
          </p>
        )}
        <Button variant="contained" size="large" disabled={isSaving} onClick={() => void saveWaliRfidForm()}>
          {isSaving ? <CircularProgress size={24} aria-label="Menyimpan" /> : 'SIMPAN RFID KTP'}
        </Button>
      </div>
    </>
  )
}

interface ParentCardProps {
  title: string
  nik: string | null
  color: string
  hint: string
  text: string
  onText: (text: string) => void
  nfc: IdCardNfc
  target: 'record_ayah' | 'record_ibu'
}

function ParentCard({ title, nik, color, hint, text, onText, nfc, target }: ParentCardProps) {
  const container = useContainer()
  const { nfcAvailable, nfcTarget } = useWatch(nfc.stateAtom)
  const isReading = nfcTarget === target
  const read = () =>
    nfc.startWaliNfcScan(target, uid => {
      container.get(scanFeedbackServiceProvider).playSuccessFeedback()
      onText(uid)
    })
  return (
    <section className={styles.parent} style={tintOf(color)}>
      <h3>
        <IdCardIcon />
        <span className={styles.owner}>{title}</span>
      </h3>
      {nik && <p className={styles.numbers}>NIK: {nik}</p>}
      <div className={styles.entry}>
        <CardField text={text} onText={onText} hint={hint} />
        {nfcAvailable && (
          <Button
            variant="contained"
            className={styles.scan}
            data-reading={isReading}
            startIcon={isReading ? <StopIcon /> : <NfcIcon />}
            onClick={() => (isReading ? nfc.stopWaliNfcScan() : read())}
          >
            {isReading ? 'Stop' : 'Scan'}
          </Button>
        )}
      </div>
    </section>
  )
}
