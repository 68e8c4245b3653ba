export { MonitoringHaidScreen, MonitoringSakitScreen, MonitoringTugasScreen } from './monitoring'
