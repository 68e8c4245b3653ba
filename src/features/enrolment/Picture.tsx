import { useEffect, useState } from 'react'

/** A photo that only lies in memory. It fills its box. */
export function Picture({ photo, label }: { photo: Blob; label: string }) {
  const [url, setUrl] = useState<string>()
  useEffect(() => {
    const made = URL.createObjectURL(photo)
    setUrl(made)
    return () => URL.revokeObjectURL(made)
  }, [photo])
  if (!url) return null
  return (
    <img
      src={url}
      alt={label}
      draggable={false}
      style={{ width: '100%', height: '100%', objectFit: 'cover' }}
    />
  )
}
