export { FilterTiles } from './FilterTiles'
export { FoundRecords } from './FoundRecords'
export { useFoundRows } from './found-rows'
export { PeriodChips } from './PeriodChips'
