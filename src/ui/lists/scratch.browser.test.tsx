/*
 * Draws the list states next to several pieces of the portal and the settings, and saves one
 * picture of them in light and one in dark. It compares nothing itself. A small helper builds
 * `ListContent` with defaults, and each cell of the grid overrides what it needs for its state.
 */
import InboxIcon from '@mui/icons-material/AlarmOnOutlined'
import BadgeIcon from '@mui/icons-material/BadgeOutlined'
import { test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '../testing'
import { ColorTag, InfoChip, NfcReaderPulse, PortalMessage, PortalSectionTile, SettingsSectionCard, UsbReaderPulse } from '../pieces'
import { CenteredContent, ListContent, LoadingHistoryDots, MonitoringEmptyState, PagingFooter } from '.'
const no = () => {}
const empty = <MonitoringEmptyState icon={<InboxIcon />} title="Tidak Ada Data Izin Keluar" message="Belum ada izin keluar pada periode ini." onRetry={no} accentColor="#BA1A1A" />
/**
 * The given props are spread after the defaults, so they win. `{}` leaves count 0 without a
 * failure and shows `empty`, while `{ count: 3, failure: true }` shows the records with the
 * refresh notice above them.
 */
const list = (p: object) => <ListContent count={0} isLoading={false} failure={null} onRetry={no} empty={empty} {...p}><div style={{ padding: 12 }}>Data</div></ListContent>
test('shots', async () => {
  const dir = '/work/main/node_modules/.shots'
  // `as const` keeps the two values as literals instead of plain strings.
  for (const brightness of ['light', 'dark'] as const) {
    // Set before rendering, so that the two-column grid is laid out at this size from the start.
    await page.viewport(820, 1100)
    const { show } = await renderInApp(
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 12, height: '100%', overflow: 'auto', alignContent: 'start' }}>
        <div>{list({})}</div><div>{list({ failure: true })}</div>
        <div>{list({ isLoading: true })}</div><div>{list({ count: 3, failure: true })}
          <PagingFooter shownCount={15} totalCount={40} hasMore isLoadingMore={false} onLoadMore={no} />
          <PagingFooter shownCount={15} totalCount={40} hasMore isLoadingMore onLoadMore={no} />
          <PagingFooter shownCount={15} totalCount={0} hasMore={false} isLoadingMore={false} onLoadMore={no} />
          <LoadingHistoryDots />
        </div>
        <div style={{ display: 'flex', gap: 12, padding: 12 }}><NfcReaderPulse active processing={false} /><UsbReaderPulse active processing /><NfcReaderPulse active={false} processing={false} />
        <ColorTag label="Setiap Hari" color="#0D47A1" /></div>
        <div style={{ background: '#105647', padding: 12 }}>
          <PortalSectionTile section={{ label: 'Data Pribadi', icon: <BadgeIcon /> }} selected onTap={no} />
          <PortalSectionTile section={{ label: 'Absensi', icon: <BadgeIcon /> }} count={0} selected={false} onTap={no} />
          <PortalMessage message="Data santri belum terhubung." onRetry={no} />
        </div>
        <CenteredContent padding={12}><SettingsSectionCard title="Foto, Audit & Sinkronisasi"><InfoChip icon={<BadgeIcon />} label="240001" color="var(--brand)" /></SettingsSectionCard></CenteredContent>
      </div>, { brightness })
    // The brightness is part of the name, so that the second picture does not replace the first.
    await page.screenshot({ path: `${dir}/lists-${brightness}.png` })
    // Takes the grid off the page before the next round renders its own.
    await show(null)
  }
})
