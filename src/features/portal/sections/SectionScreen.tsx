import ImageIcon from '@mui/icons-material/ImageOutlined'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import { asJsonMap, textOr } from '@/core/json'
import { BagianPortal, nameIn, type SantriProfileBundle } from '@/core/portal'
import { buildDetailRow } from '@/ui/details'
import { CardList, keysOf, ListCard, ListMessage } from '@/ui/lists'
import { EvidenceButton } from '@/ui/photos'
import { portalIcons, StudentScreen } from '@/ui/portal'
import { buildPortalSectionContent, type ListedSection } from './content'
import { showPortalEvidence } from './evidence'
import type { PortalEntry, PortalRow } from './rows'
import styles from './sections.module.css'

export const SectionScreen = ({ section }: { section: ListedSection }) => (
  <StudentScreen title={BagianPortal[section].title}>
    {bundle => <SectionContent section={section} bundle={bundle} />}
  </StudentScreen>
)

function SectionContent({
  section,
  bundle: { data },
}: {
  section: ListedSection
  bundle: SantriProfileBundle
}) {
  const { summary, entries, note } = buildPortalSectionContent(section, data)
  const { title, emptyText } = BagianPortal[section]
  const keys = keysOf(entries)
  const name = textOr(nameIn(asJsonMap(data.profil)), '')
  return (
    <>
      {name && <h2 className={styles.name}>{name}</h2>}
      {note && (
        <p className={styles.note}>
          <InfoIcon />
          {note}
        </p>
      )}
      {summary && (
        <section className={styles.summary} aria-label="Ringkasan">
          {summary.map(rowLine)}
        </section>
      )}
      {entries.length === 0 ? (
        <ListMessage icon={portalIcons[section]} title={emptyText} />
      ) : (
        <CardList label={title}>
          {entries.map((entry, index) => (
            <EntryCard key={keys[index]} entry={entry} />
          ))}
        </CardList>
      )}
    </>
  )
}

function EntryCard({ entry: { title, status, rows, evidence } }: { entry: PortalEntry }) {
  return (
    <ListCard title={title} text={status && <b className={styles.status}>{status}</b>}>
      {rows.length > 0 && <div className={styles.rows}>{rows.map(rowLine)}</div>}
      {evidence && (
        <EvidenceButton
          icon={<ImageIcon />}
          label="Lihat Foto Lampiran"
          show={container => showPortalEvidence(container, evidence, title)}
        />
      )}
    </ListCard>
  )
}

const rowLine = ({ label, value }: PortalRow) => <div key={label}>{buildDetailRow(label, value)}</div>
