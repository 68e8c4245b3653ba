import { atom } from 'jotai/vanilla'
import { platformProvider } from '@/core/device'
import { avatarCacheProvider } from '@/core/media'
import { provider } from '@/core/state'
import type { DatabaseStage } from './connection'
import { LocalDataService } from './local-data-service'
import { createLocalDatabase } from './local-database'

const stageAtom = atom<DatabaseStage>('closed')

/** Tells the person when another tab is in the way, or this page has become too old to store anything. */
export const databaseStageProvider = provider(watch => watch(stageAtom))

export const localDatabaseProvider = provider((_watch, container) => {
  const database = createLocalDatabase(
    undefined,
    stage => container.set(stageAtom, stage),
    () => container.get(avatarCacheProvider).makeRoom(),
  )
  container.disposed.addEventListener('abort', () => database.close())
  return database
})

export const localDataServiceProvider = provider(
  watch => new LocalDataService(watch(localDatabaseProvider), watch(platformProvider).preferences),
)
