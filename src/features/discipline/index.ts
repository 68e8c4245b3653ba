export { MonitoringPelanggaranScreen, MonitoringPrestasiScreen } from './monitoring'
export { PelanggaranScreen } from './recording'
export { LaporPengurusScreen } from './reports'
