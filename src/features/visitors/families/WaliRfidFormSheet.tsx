import IdCardIcon from '@mui/icons-material/BadgeOutlined'
import NfcIcon from '@mui/icons-material/Nfc'
import StopIcon from '@mui/icons-material/StopCircleOutlined'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { useState } from 'react'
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
import { shownAddress } from './families'
import styles from './families.module.css'
import { cardsOf, saveCards } from './save-cards'
import { Address, LinkedChildren } from './WaliFamilyCard'

export async function openWaliRfidForm(
  container: Container,
  desk: KunjunganWaliNotifier,
  family: WaliRfidModel,
): Promise<void> {
  const saved = await container
    .get(overlaysProvider.notifier)
    .sheet<string>(close => <WaliRfidFormSheet desk={desk} family={family} close={close} />, {
      label: 'Rekam RFID KTP Wali',
    })
  if (desk.nfc.state.nfcTarget !== 'visit') desk.nfc.stopWaliNfcScan()
  if (saved) showVisitDeskSnackBar(container, saved, true, family.id)
}

interface WaliRfidFormSheetProps {
  desk: KunjunganWaliNotifier
  family: WaliRfidModel
  /** Gets what the school says about the new numbers. */
  close: Close<string>
}

function WaliRfidFormSheet({ desk, family, close }: WaliRfidFormSheetProps) {
  const container = useContainer()
  const { nfcTarget } = useWatch(desk.nfc.stateAtom)
  const [cards, setCards] = useState(() => cardsOf(family))
  const [isSaving, setSaving] = useState(false)
  const isOpen = useIsOpen()
  const address = shownAddress(family)
  const named = (name: string | null) => (name ? ` · ${name}` : '')

  const saveWaliRfidForm = async () => {
    desk.nfc.stopWaliNfcScan()
    setSaving(true)
    const { isSaved, text } = await saveCards(container, family, cards)
    if (isSaved) {
      await desk.families.reload()
      close(text)
    } else if (isOpen.current) {
      setSaving(false)
      showVisitDeskSnackBar(container, text, false, family.id)
    }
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
          onText={ayah => setCards(before => ({ ...before, ayah }))}
          nfc={desk.nfc}
          target="record_ayah"
        />
        <ParentCard
          title={`RFID KTP IBU${named(family.namaIbu)}`}
          nik={family.nikIbu}
          color={parentColours.ibu}
          hint="UID KTP Ibu..."
          text={cards.ibu}
          onText={ibu => setCards(before => ({ ...before, ibu }))}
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
