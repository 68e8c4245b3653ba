export { ReaderModes } from './ReaderModes'
export { ReaderPulse } from './ReaderPulse'
export { useReaders } from './use-readers'
