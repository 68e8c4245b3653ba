export { PortalDrawer } from './PortalDrawer'
export { portalIcons } from './portal-icons'
