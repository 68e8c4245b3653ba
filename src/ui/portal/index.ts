export { ChildSwitch } from './ChildSwitch'
export { PortalDrawer } from './PortalDrawer'
export { portalIcons } from './portal-icons'
