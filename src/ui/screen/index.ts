export { ScreenBar } from './ScreenBar'
export { ScreenContent } from './ScreenContent'
