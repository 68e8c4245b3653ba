export { DataSaverNotifier, dataSaverProvider, dataSaverServiceProvider } from './notifier'
export { DataSaverService } from './service'
export { type DataSaverSettings, defaultDataSaverSettings, syncIntervalOf } from './settings'
