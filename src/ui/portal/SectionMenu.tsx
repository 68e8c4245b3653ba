import { BagianPortal, portalSectionRecords, portalSectionsOf, type SantriProfileBundle } from '@/core/portal'
import { openPage, useMayOpen } from '../open-page'
import { type PageLocation, pageStackProvider, readLocation } from '../pages'
import { PortalSectionTile } from '../pieces'
import { useContainer, useWatch } from '../state'
import styles from './portal.module.css'
import { portalIcons } from './portal-icons'

export function SectionMenu({ bundle, close }: { bundle: SantriProfileBundle; close: () => void }) {
  const container = useContainer()
  const page = useWatch(pageStackProvider).pages.at(-1)
  const mayOpen = useMayOpen()
  const sections = portalSectionsOf(bundle).filter(name => mayOpen(BagianPortal[name].location))

  const open = ({ title, location }: { title: string; location: string }) => {
    close()
    void openPage(container, location, title)
  }

  return (
    <nav className={styles.sections} aria-label="Bagian portal">
      {sections.map(name => {
        const section = BagianPortal[name]
        const count = portalSectionRecords(name, bundle.data)?.length ?? 0
        return (
          <PortalSectionTile
            key={name}
            section={{ label: section.title, icon: portalIcons[name] }}
            count={name === 'pribadi' ? undefined : count}
            selected={isShown(section.location, page)}
            onTap={() => open(section)}
          />
        )
      })}
    </nav>
  )
}

/** The portal page shows one section at a time; other pages belong to their section whatever their query. */
function isShown(location: string, page: PageLocation | undefined): boolean {
  const { path, query } = readLocation(location)
  const bagian = query.get('bagian')
  return page?.path === path && (bagian === null || page.query.get('bagian') === bagian)
}
