import ListIcon from '@mui/icons-material/PeopleAltOutlined'
import AddIcon from '@mui/icons-material/PersonAddAltOutlined'
import { useState } from 'react'
import { RecordCount } from '@/ui/monitoring'
import { ScreenBar } from '@/ui/screen'
import { useWatch } from '@/ui/state'
import { TabPages } from '@/ui/tab-pages'
import { GuestForm } from './GuestForm'
import { GuestList } from './GuestList'
import { guestBookProvider } from './guest-book'

/** Who comes to the school, what for, and whether they are still here. */
export function BukuTamuScreen() {
  const [tab, setTab] = useState<'list' | 'new'>('list')
  const { value } = useWatch(guestBookProvider)
  return (
    <>
      <ScreenBar title="Buku Tamu">
        <RecordCount count={value?.inside.length} unit="Aktif" />
      </ScreenBar>
      <TabPages
        pages={[
          { tab: 'list', label: 'Daftar Tamu', icon: <ListIcon />, content: <GuestList /> },
          {
            tab: 'new',
            label: 'Catat Tamu',
            icon: <AddIcon />,
            content: <GuestForm onSaved={() => setTab('list')} />,
          },
        ]}
        tab={tab}
        onTab={setTab}
      />
    </>
  )
}
