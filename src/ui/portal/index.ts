export { PortalDrawer } from './PortalDrawer'
export { portalIcons } from './portal-icons'
export { MissingChildHeader, StudentHeader } from './StudentHeader'
export { StudentScreen } from './StudentScreen'
