export interface PhotoPicker {
  /** None when the person picked nothing. */
  pick(source: 'camera' | 'gallery'): Promise<Blob | null>
}

export function browserPhotos(): PhotoPicker {
  return {
    pick: source =>
      new Promise(resolve => {
        const input = document.createElement('input')
        input.type = 'file'
        input.accept = 'image/*'
        if (source === 'camera') input.capture = 'environment'
        input.addEventListener('change', () => resolve(input.files?.[0] ?? null))
        input.addEventListener('cancel', () => resolve(null))
        input.click()
      }),
  }
}

/** Every pick gives `photo`; `asked` holds the sources. */
export function scriptedPhotos(photo: Blob | null = null) {
  const picker = {
    photo,
    asked: [] as ('camera' | 'gallery')[],
    async pick(source: 'camera' | 'gallery') {
      picker.asked.push(source)
      return picker.photo
    },
  }
  return picker
}
