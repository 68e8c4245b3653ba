export { MainNavigationShell } from './MainNavigationShell'
