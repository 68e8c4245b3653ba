import MoreVertIcon from '@mui/icons-material/MoreVert'
import IconButton from '@mui/material/IconButton'
import ListItemIcon from '@mui/material/ListItemIcon'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import Tooltip from '@mui/material/Tooltip'
import { type ReactNode, useState } from 'react'
import { useMayOpen } from '@/ui/open-page'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier } from '@/ui/state'

interface OptionsMenuProps {
  options: readonly { label: string; icon: ReactNode; location: string }[]
}

export function OptionsMenu({ options }: OptionsMenuProps) {
  const stack = useNotifier(pageStackProvider)
  const mayOpen = useMayOpen()
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const open = (location: string) => {
    setAnchor(null)
    void stack.push(location)
  }
  const allowed = options.filter(({ location }) => mayOpen(location))
  return (
    <>
      <Tooltip title="Opsi Tambahan">
        <IconButton aria-haspopup="menu" onClick={event => setAnchor(event.currentTarget)}>
          <MoreVertIcon />
        </IconButton>
      </Tooltip>
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        {allowed.map(({ label, icon, location }) => (
          <MenuItem key={location} onClick={() => open(location)}>
            <ListItemIcon>{icon}</ListItemIcon>
            {label}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
