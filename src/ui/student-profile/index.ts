export { SantriProfileScreen } from './SantriProfileScreen'
