export { PortalDrawer } from './PortalDrawer'
export { portalIcons } from './portal-icons'
export { MissingChildHeader, RefreshProgress, StudentHeader } from './StudentHeader'
export { StudentScreen } from './StudentScreen'
