export { MonitoringPelanggaranScreen, MonitoringPrestasiScreen } from './monitoring'
