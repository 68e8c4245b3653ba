export { lazyScreen } from './lazy-screen'
export { locationOf, type PageLocation, readLocation } from './location'
export { PageStackView, useBackHandler, useIsOnTop } from './PageStackView'
export { PageStack, pageStackProvider, type RouteTable, routeTableProvider } from './page-stack'
