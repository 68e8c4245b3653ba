import { useEffect, useMemo, useState } from 'react'
import { dataSaverProvider } from '@/core/data-saver'
import { avatarCacheProvider, readPhotoText, resolveMediaUrl } from '@/core/media'
import { useNotifier, usePart, useWatch } from '../state'

/** An address for an image element; null while there is nothing to show, or when the data saver forbids it. */
export function usePhoto(source: string | null | undefined, obeysDataSaver: boolean): string | null {
  const saver = useNotifier(dataSaverProvider)
  const cache = useWatch(avatarCacheProvider)
  const isAllowed = usePart(dataSaverProvider, settings => settings.loadAvatarsOnScan) || !obeysDataSaver
  const photo = useMemo(() => readPhotoText(source), [source])
  const url = photo && photo.kind !== 'picture' && isAllowed ? resolveMediaUrl(photo.text) : null
  const known = url && cache.memoryFiles.get(url)
  const [loaded, setLoaded] = useState<{ url: string; file: string | null }>()

  useEffect(() => (url ? cache.hold(url) : undefined), [url, cache])
  useEffect(() => {
    if (!url || known) return
    let isWanted = true
    const load = async () => {
      // The first render may come before the stored settings have been read.
      await saver.loaded
      if (!isWanted || (obeysDataSaver && !saver.state.loadAvatarsOnScan)) return
      const file = (await cache.getAvatarFile(url)) ?? (await loadFromOtherHost(url))
      if (isWanted) setLoaded({ url, file })
    }
    load()
    return () => {
      isWanted = false
    }
  }, [url, known, obeysDataSaver, saver, cache])

  if (!isAllowed) return null
  if (photo?.kind === 'picture') return photo.dataUri
  return known || (loaded && loaded.url === url ? loaded.file : null)
}

/** Another host may let its photos be shown, but not be read and kept. */
async function loadFromOtherHost(url: string): Promise<string | null> {
  if (new URL(url).origin === location.origin) return null
  const image = new Image()
  image.src = url
  return image.decode().then(
    () => url,
    () => null,
  )
}
