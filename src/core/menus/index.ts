export { defaultMobileMenus, type MobileMenu } from './default-menus'
export { isAcceptedServerMenu, relabelServerMenu } from './server-menus'
