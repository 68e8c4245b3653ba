import IdCardIcon from '@mui/icons-material/BadgeOutlined'
import HistoryIcon from '@mui/icons-material/History'
import NfcIcon from '@mui/icons-material/Nfc'
import { useState } from 'react'
import { useReaders } from '@/ui/card-readers'
import { ScreenBar } from '@/ui/screen'
import { useContainer, usePart } from '@/ui/state'
import { type TabPage, TabPages } from '@/ui/tab-pages'
import { CallTab } from './call/CallTab'
import type { DeskTab } from './desk-state'
import { WaliFamiliesTab } from './families/WaliFamiliesTab'
import { VisitHistoryTab } from './history/VisitHistoryTab'
import { KunjunganWaliNotifier } from './visit-desk'

export function KunjunganWaliScreen() {
  const container = useContainer()
  const [desk] = useState(() => new KunjunganWaliNotifier(container))
  const tab = usePart(desk.stateAtom, state => state.tab)
  const [wasRecording, setRecording] = useState(false)
  useReaders(desk.keys)
  useReaders(desk.nfc.readers)
  // All families of the school are fetched only for those who record cards.
  if (tab === 'rekam' && !wasRecording) setRecording(true)

  const pages: readonly TabPage<DeskTab>[] = [
    { tab: 'panggil', label: 'Panggil Santri', icon: <NfcIcon />, content: <CallTab desk={desk} /> },
    { tab: 'riwayat', label: 'Riwayat', icon: <HistoryIcon />, content: <VisitHistoryTab desk={desk} /> },
    {
      tab: 'rekam',
      label: 'Rekam RFID',
      icon: <IdCardIcon />,
      content: wasRecording && <WaliFamiliesTab desk={desk} />,
    },
  ]
  return (
    <>
      <ScreenBar title="Kunjungan Wali Santri" />
      <TabPages pages={pages} tab={tab} onTab={next => desk.selectTab(next)} />
    </>
  )
}
