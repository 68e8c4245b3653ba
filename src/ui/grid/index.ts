export { ResponsiveCardGrid } from './ResponsiveCardGrid'
