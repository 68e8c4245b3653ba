export * from './items'
export * from './readers'
