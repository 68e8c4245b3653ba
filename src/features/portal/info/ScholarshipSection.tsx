import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import { type JsonMap, mapsIn, textOr } from '@/core/json'
import { CardList, ListCard } from '@/ui/lists'
import { ColorTag, IconTile } from '@/ui/pieces'
import styles from './info.module.css'
import { discountText, periodText } from './scholarship'

const GREY = '#616161'

export function ScholarshipSection({ scholarships }: { scholarships: unknown }) {
  const entries = mapsIn(scholarships)
  if (entries.length === 0) {
    return (
      <CardList>
        <ListCard
          lead={
            <IconTile>
              <SchoolIcon />
            </IconTile>
          }
          title="Status Pembiayaan Santri"
          text="Skema Reguler (Tanpa Beasiswa)"
        />
      </CardList>
    )
  }
  return (
    <section className={styles.scholarships}>
      <header>
        <h2>Program Beasiswa Santri</h2>
        <span className={styles.badge}>{entries.length} Program</span>
      </header>
      <CardList label="Program Beasiswa Santri">
        {entries.map((entry, index) => (
          <ScholarshipCard key={index} entry={entry} />
        ))}
      </CardList>
    </section>
  )
}

function ScholarshipCard({ entry }: { entry: JsonMap }) {
  const status = textOr(entry.status, 'AKTIF').toUpperCase()
  const isActive = status === 'AKTIF'
  const note = textOr(entry.keterangan, '')
  return (
    <ListCard
      lead={
        <IconTile>
          <SchoolIcon />
        </IconTile>
      }
      title={textOr(entry.nama_beasiswa)}
      text={`Penyelenggara: ${textOr(entry.penyelenggara, 'YAYASAN')}`}
      trailing={<ColorTag label={status} color={isActive ? 'var(--brand)' : GREY} />}
      accentColor={isActive ? undefined : GREY}
      isOutlined={isActive}
    >
      <p className={styles.discount}>
        Keringanan Biaya: <b>{discountText(entry)}</b>
      </p>
      <p className={styles.line}>{periodText(entry)}</p>
      {note && (
        <p className={styles.line}>
          <i>Catatan: {note}</i>
        </p>
      )}
    </ListCard>
  )
}
