import CheckedIcon from '@mui/icons-material/CheckBox'
import UncheckedIcon from '@mui/icons-material/CheckBoxOutlineBlank'
import NoPhoneIcon from '@mui/icons-material/PhoneDisabledOutlined'
import Button from '@mui/material/Button'
import { useState } from 'react'
import { CardList, ListCard } from '@/ui/lists'
import { ChoiceChip, Strip } from '@/ui/pieces'
import { SearchField } from '@/ui/search-field'
import { useWatch } from '@/ui/state'
import {
  ALL_CATEGORIES,
  categoriesOf,
  initialsOf,
  type PengurusRecipient,
  visibleRecipients,
} from './recipients'
import type { LaporPengurus } from './report'
import styles from './reports.module.css'

export function RecipientList({ report }: { report: LaporPengurus }) {
  const { canCreate, isRestrictedCategory, targetCategory, selectedIds } = useWatch(report.stateAtom)
  const recipients = useWatch(report.recipients.stateAtom).value ?? []
  const [search, setSearch] = useState('')
  const [selectedCategory, setCategory] = useState(ALL_CATEGORIES)
  const category = isRestrictedCategory ? ALL_CATEGORIES : selectedCategory
  const visible = visibleRecipients(recipients, { search, category })
  return (
    <section className={styles.recipients}>
      <header>
        <h2>Pilih Pengurus Tujuan</h2>
        {canCreate && (
          <Button size="small" onClick={() => report.selectAvailable(visible)}>
            Pilih Tersedia
          </Button>
        )}
      </header>
      <SearchField label="Cari nama atau jabatan pengurus..." text={search} onText={setSearch} />
      {isRestrictedCategory ? (
        <p>Penerima Khusus: {targetCategory ?? 'Pengurus Harian'} Pesantren</p>
      ) : (
        <Strip label="Kategori">
          {categoriesOf(recipients).map(each => (
            <ChoiceChip
              key={each}
              label={each}
              selected={each === category}
              onClick={() => setCategory(each)}
            />
          ))}
        </Strip>
      )}
      {visible.length === 0 && <p>Tidak ada pengurus sesuai filter.</p>}
      <CardList label="Pengurus">
        {visible.map(recipient => (
          <RecipientRow
            key={recipient.id}
            recipient={recipient}
            isSelected={selectedIds.includes(recipient.id)}
            canChoose={canCreate && recipient.hasPhone}
            onToggle={() => report.toggleRecipient(recipient)}
          />
        ))}
      </CardList>
    </section>
  )
}

interface RecipientRowProps {
  recipient: PengurusRecipient
  isSelected: boolean
  canChoose: boolean
  onToggle: () => void
}

function RecipientRow({ recipient, isSelected, canChoose, onToggle }: RecipientRowProps) {
  const { name, jabatan, kategori, hasPhone } = recipient
  return (
    <ListCard
      lead={
        <span className={styles.initials} data-chosen={isSelected} aria-hidden>
          {initialsOf(name)}
        </span>
      }
      title={name}
      text={
        <>
          {`${jabatan} • ${kategori}`}
          {!hasPhone && <em>Nomor WA belum terdaftar di database user</em>}
        </>
      }
      trailing={
        !hasPhone ? <NoPhoneIcon /> : isSelected ? <CheckedIcon color="primary" /> : <UncheckedIcon />
      }
      isPressed={isSelected}
      disabled={!canChoose}
      onOpen={onToggle}
    />
  )
}
