export { PortalDrawer } from './PortalDrawer'
export { portalIcons } from './portal-icons'
export { StudentHeader } from './StudentHeader'
export { StudentScreen } from './StudentScreen'
