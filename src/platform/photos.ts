/** "frontCamera" is the one that faces the person. */
export type PhotoSource = 'camera' | 'frontCamera' | 'gallery'

export interface PhotoPicker {
  /** None when the person picked nothing. */
  pick(source: PhotoSource): Promise<Blob | null>
}

export function browserPhotos(): PhotoPicker {
  return {
    pick: source =>
      new Promise(resolve => {
        const input = document.createElement('input')
        input.type = 'file'
        input.accept = 'image/*'
        if (source !== 'gallery') input.capture = source === 'camera' ? 'environment' : 'user'
        const end = (photo: Blob | null) => {
          input.remove()
          resolve(photo)
        }
        input.addEventListener('change', () => end(input.files?.[0] ?? null))
        input.addEventListener('cancel', () => end(null))
        // Chromium forgets an input outside the page while the camera is open, and its photo never arrives.
        input.hidden = true
        document.body.append(input)
        input.click()
      }),
  }
}

/** Every pick gives `photo`; `asked` holds the sources. */
export function scriptedPhotos(photo: Blob | null = null) {
  const picker = {
    photo,
    asked: [] as PhotoSource[],
    async pick(source: PhotoSource) {
      picker.asked.push(source)
      return picker.photo
    },
  }
  return picker
}
