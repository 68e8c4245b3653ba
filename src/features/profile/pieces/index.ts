export { PageBar } from './PageBar'
export { ActionRow, SwitchRow } from './rows'
