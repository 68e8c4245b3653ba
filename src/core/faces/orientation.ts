const ORIENTATION = 0x0112

/** Whether a JPEG has to be turned to stand upright, as its camera has noted in the first directory of its Exif. */
export function isTurned(photo: ArrayBuffer): boolean {
  const view = new DataView(photo)
  try {
    if (view.getUint16(0) !== 0xffd8) return false
    let at = 2
    // Segments: a mark, then the length of the rest. Exif is the first of the kind 0xE1.
    while (view.getUint16(at) !== 0xffe1) {
      if (view.getUint8(at) !== 0xff) return false
      at += 2 + view.getUint16(at + 2)
    }
    const tiff = at + 10
    const little = view.getUint16(tiff) === 0x4949
    const directory = tiff + view.getUint32(tiff + 4, little)
    const entries = view.getUint16(directory, little)
    for (let entry = directory + 2; entry < directory + 2 + 12 * entries; entry += 12) {
      if (view.getUint16(entry, little) === ORIENTATION) return view.getUint16(entry + 8, little) !== 1
    }
  } catch {
    // The photo ends before its notes do.
  }
  return false
}
