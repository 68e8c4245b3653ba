import { localDataServiceProvider, type SantriModel, WatchedRecords, withoutFace } from '@/core/database'
import { notifierProvider } from '@/core/state'

type Place = Pick<SantriModel, 'kamar' | 'kelas'>

export const kamarOfSantri = ({ kamar }: Place): string => kamar.trim()
export const kelasOfSantri = ({ kelas }: Place): string => kelas.trim()

/** The rooms and classes of the students whom this device knows. */
export const filterChoicesOf = (students: readonly Place[]) => ({
  kamarOptions: distinct(students.map(kamarOfSantri)),
  kelasOptions: distinct(students.map(kelasOfSantri)),
})

const distinct = (texts: string[]) => [...new Set(texts)].filter(text => text !== '' && text !== '-').sort()

export const filterChoicesProvider = notifierProvider((watch, container) => {
  const data = watch(localDataServiceProvider)
  return new WatchedRecords(container, async () => filterChoicesOf(await data.getAllSantri(withoutFace)))
})
