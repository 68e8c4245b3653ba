import { type ReactNode, useState } from 'react'
import { usePhoto } from './use-photo'

interface CachedAvatarProps {
  /** A data URI, bare base64, an address or a path on the school's server. */
  source: string | null | undefined
  /** Shown while nothing is loaded, and in place of a photo that cannot be shown. */
  placeholder: ReactNode
  /** In points; the photo fills its box where none is given. */
  width?: number
  height?: number
  fit?: 'cover' | 'contain'
  /** For scan screens, on which the data saver can switch photos off. */
  obeysDataSaver?: boolean
}

/** A photo beside the name of the person whom it shows, so a screen reader passes over it. */
export function CachedAvatar(props: CachedAvatarProps) {
  const { source, placeholder, width, height, fit = 'cover', obeysDataSaver = false } = props
  const file = usePhoto(source, obeysDataSaver)
  const [broken, setBroken] = useState<string>()
  if (!file || file === broken) return placeholder
  return (
    <img
      src={file}
      alt=""
      draggable={false}
      decoding="async"
      style={{ display: 'block', width: width ?? '100%', height: height ?? '100%', objectFit: fit }}
      onError={() => setBroken(file)}
    />
  )
}
