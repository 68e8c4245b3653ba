export { byAnyRole } from './audience'
export { ChildPickerCard } from './ChildPickerCard'
export { fromBundle, type MonitoringKind } from './kind'
export { MonitoringScreen } from './MonitoringScreen'
export {
  factsLine,
  labelValueRow,
  noteLine,
  RecordCount,
  RecordSheet,
  type RecordStatus,
  StatusTag,
  studentRows,
  subjectLine,
  toneColours,
} from './pieces'
export { anyHolds, type MonitoringAnswer } from './source'
