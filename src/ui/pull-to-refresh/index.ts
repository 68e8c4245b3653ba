export { PullToRefresh } from './PullToRefresh'
