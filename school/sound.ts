const RATE = 8000

/** Tones one after another, each as long as the next, as a WAV file. */
export function melody(frequencies: readonly number[], secondsEach = 0.3): Uint8Array<ArrayBuffer> {
  const each = Math.round(RATE * secondsEach)
  const samples = frequencies.flatMap(frequency =>
    Array.from({ length: each }, (_, index) => {
      // It fades in and out: a tone that breaks off clicks.
      const loudness = Math.sin((Math.PI * index) / each)
      return 128 + Math.round(100 * loudness * Math.sin((2 * Math.PI * frequency * index) / RATE))
    }),
  )
  const file = new Uint8Array(44 + samples.length)
  const view = new DataView(file.buffer)
  const word = (at: number, text: string) => file.set(new TextEncoder().encode(text), at)
  word(0, 'RIFF')
  view.setUint32(4, 36 + samples.length, true)
  word(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  // Plain samples, one channel, a byte for each.
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, RATE, true)
  view.setUint32(28, RATE, true)
  view.setUint16(32, 1, true)
  view.setUint16(34, 8, true)
  word(36, 'data')
  view.setUint32(40, samples.length, true)
  file.set(samples, 44)
  return file
}
