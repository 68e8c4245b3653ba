import InfoIcon from '@mui/icons-material/InfoOutlined'
import Button from '@mui/material/Button'
import { useState } from 'react'
import type { SantriModel } from '@/core/database'
import type { Container } from '@/core/state'
import { CardList, ListCard, ListMessage, SyncedContent } from '@/ui/lists'
import { overlaysProvider, SheetTitle } from '@/ui/overlays'
import { ChoiceChip, ColorTag, Strip } from '@/ui/pieces'
import { useNotifier, useWatch } from '@/ui/state'
import styles from './detail.module.css'
import { statusColor } from './helpers'
import {
  absensiCard,
  beasiswaCard,
  type HistoryCard,
  izinCard,
  jabatanCard,
  pelanggaranCard,
  prestasiCard,
} from './history-cards'
import { StudentPhoto } from './StudentPhoto'
import { type StudentHistory, type StudentHistoryProvider, studentHistory } from './student-history'

interface HistoryTab {
  readonly label: string
  readonly emptyText: string
  /** Tells which records are missing here: the device keeps sent ones for two days. */
  readonly note?: string
  /** The modules that the synchronisation brings. Violations have none: they stay on the device that recorded them. */
  readonly modules: readonly string[]
  readonly cardsOf: (history: StudentHistory) => HistoryCard[]
}

const tabs: Readonly<Record<string, HistoryTab>> = {
  absensi: {
    label: 'Absensi',
    emptyText: 'Belum ada riwayat absensi',
    note: 'Hanya absensi 48 jam terakhir.',
    modules: ['absensiHistory'],
    cardsOf: ({ absensi }) => absensi.map(absensiCard),
  },
  izin: {
    label: 'Izin Keluar',
    emptyText: 'Belum ada riwayat izin keluar',
    note: 'Hanya izin yang masih berjalan atau selesai dalam 48 jam terakhir.',
    modules: ['exitPermits'],
    cardsOf: ({ izin }) => izin.map(izinCard),
  },
  pelanggaran: {
    label: 'Pelanggaran',
    emptyText: 'Belum ada riwayat pelanggaran',
    note: 'Hanya pelanggaran yang dicatat di perangkat ini.',
    modules: [],
    cardsOf: ({ pelanggaran }) => pelanggaran.map(pelanggaranCard),
  },
  prestasi: {
    label: 'Prestasi',
    emptyText: 'Belum ada riwayat prestasi',
    modules: ['prestasi'],
    cardsOf: ({ prestasi }) => prestasi.map(prestasiCard),
  },
  jabatan: {
    label: 'Jabatan',
    emptyText: 'Belum ada riwayat jabatan',
    modules: ['riwayatJabatan'],
    cardsOf: ({ riwayatJabatan }) => riwayatJabatan.map(jabatanCard),
  },
  beasiswa: {
    label: 'Beasiswa',
    emptyText: 'Belum ada riwayat beasiswa',
    modules: ['beasiswa'],
    cardsOf: ({ beasiswa }) => beasiswa.map(beasiswaCard),
  },
}

export function openStudentDetail(container: Container, student: SantriModel): void {
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <StudentDetailSheet student={student} close={close} />, { label: 'Detail Santri' })
}

function StudentDetailSheet({ student, close }: { student: SantriModel; close: () => void }) {
  const [history] = useState(() => studentHistory(student.serverId))
  const [tab, setTab] = useState('profil')
  // The history is read at once, so that it is there when a tab opens.
  useWatch(history)
  const shown = tabs[tab]
  return (
    <>
      <SheetTitle title="Detail Santri" onClose={() => close()} />
      <div className={styles.sheet}>
        <header className={styles.person}>
          <StudentPhoto student={student} size={112} />
          <h2>{student.nama}</h2>
          <p>NIS: {student.noInduk}</p>
          <ColorTag label={student.status.toUpperCase()} color={statusColor(student.status)} />
        </header>
        <Strip label="Bagian">
          {[['profil', 'Profil'], ...Object.entries(tabs).map(([key, { label }]) => [key, label])].map(
            ([key = '', label = '']) => (
              <ChoiceChip key={key} label={label} selected={key === tab} onClick={() => setTab(key)} />
            ),
          )}
        </Strip>
        {shown?.note && <p className={styles.note}>{shown.note}</p>}
        {shown ? <History of={history} tab={shown} /> : <Profile student={student} />}
        <Button variant="outlined" fullWidth onClick={() => close()}>
          Tutup Detail
        </Button>
      </div>
    </>
  )
}

function Profile({ student: { alamat, kamar, kelas, kelasMadin, namaOrangTua } }: { student: SantriModel }) {
  const facts = {
    'Alamat Rumah': alamat || 'Tidak ada data alamat',
    'Kamar / Asrama': kamar,
    'Kelas Akademik': kelas,
    'Kelas Madin': kelasMadin || '-',
    'Nama Orang Tua / Wali': namaOrangTua || '-',
  }
  return (
    <dl className={styles.profile}>
      {Object.entries(facts).map(([label, value]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

function History({ of, tab }: { of: StudentHistoryProvider; tab: HistoryTab }) {
  const { value, isLoading, failure } = useWatch(of)
  const history = useNotifier(of)
  const cards = value ? tab.cardsOf(value) : []
  return (
    <SyncedContent
      modules={tab.modules}
      count={cards.length}
      isLoading={isLoading}
      failure={failure && 'Riwayat di perangkat ini tidak dapat dibuka.'}
      onRetry={() => void history.reload()}
      empty={<ListMessage icon={<InfoIcon />} title={tab.emptyText} />}
    >
      <CardList label={tab.label}>
        {cards.map(({ title, subtitle, chip, lines, note }, index) => (
          <ListCard
            key={index}
            title={title}
            text={subtitle}
            trailing={<ColorTag label={chip.label} color={chip.color} />}
          >
            {(lines.length > 0 || note) && (
              <div className={styles.lines}>
                {lines.map(([start, end], line) => (
                  <p key={line}>
                    <span>{start}</span>
                    {end && <span>{end}</span>}
                  </p>
                ))}
                {note && <em>{note}</em>}
              </div>
            )}
          </ListCard>
        ))}
      </CardList>
    </SyncedContent>
  )
}
