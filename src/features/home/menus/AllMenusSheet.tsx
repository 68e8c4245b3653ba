import { SheetTitle } from '@/ui/overlays'
import { MenuTile } from './MenuTile'
import styles from './menus.module.css'
import { type Menu, menuTileTitle } from './rules'

interface AllMenusSheetProps {
  menus: readonly Menu[]
  isStudent: boolean
  close: () => void
  onOpen: (key: string, title: string) => void
}

export function AllMenusSheet({ menus, isStudent, close, onOpen }: AllMenusSheetProps) {
  return (
    <>
      <SheetTitle title="Semua Menu" onClose={close} />
      <div className={styles.allTiles}>
        {menus.map(menu => {
          const key = menu.menuKey ?? ''
          const title = menuTileTitle(menu, isStudent)
          const open = () => {
            close()
            onOpen(key, title)
          }
          return <MenuTile key={key} menuKey={key} title={title} onOpen={open} />
        })}
      </div>
    </>
  )
}
