import { IconTile, tintOf } from '@/ui/pieces'
import styles from './menus.module.css'
import { menuTileStyle } from './tile-styles'

interface MenuTileProps {
  menuKey: string
  title: string
  onOpen: () => void
}

export function MenuTile({ menuKey, title, onOpen }: MenuTileProps) {
  const { Icon, color, subtitle } = menuTileStyle(menuKey)
  return (
    <button type="button" className={styles.tile} style={tintOf(color)} title={subtitle} onClick={onOpen}>
      <IconTile size={46}>
        <Icon />
      </IconTile>
      <span className={styles.title}>{title}</span>
    </button>
  )
}
