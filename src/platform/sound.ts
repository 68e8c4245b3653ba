import { ownFile } from './own-files'

export interface SoundOptions {
  /** From 0 to 1. */
  volume?: number
  /** A sound cuts off the one before it with the same voice, and no other. */
  voice?: string
  /** Told when the sound has ended or could not be played; not when it was cut off. */
  ended?: (failure: Error | null) => void
}

export interface Sound {
  /** Begins to play and returns at once: a speaker that never answers must not hold up a desk. */
  play(source: string | Blob, options?: SoundOptions): void
  stop(voice?: string): void
  /** Fetches and decodes ahead, so that the first tone is as quick as the hundredth. */
  prepare(...sources: string[]): void
}

/** A tone that comes later than this belongs to a card that is long gone. */
const patience = 1000

export function browserSound(): Sound {
  const playing = new Map<string, AbortController>()
  const decoded = new Map<string, Promise<AudioBuffer>>()
  let speaker: AudioContext | undefined
  const openSpeaker = () => {
    speaker ??= new AudioContext()
    return speaker
  }

  const load = (source: string) => {
    const known = decoded.get(source)
    if (known) return known
    const loading = fetch(ownFile(source)).then(async answer => {
      if (!answer.ok) throw new Error(`The server answered ${answer.status}.`)
      return decode(await answer.arrayBuffer())
    })
    decoded.set(source, loading)
    loading.catch(() => decoded.delete(source))
    return loading
  }

  const begin = async (source: string | Blob, volume: number, cut: AbortSignal, ended: () => void) => {
    const buffer = await (typeof source === 'string' ? load(source) : source.arrayBuffer().then(decode))
    const output = openSpeaker()
    await awake(output)
    if (cut.aborted) return
    const loudness = new GainNode(output, { gain: Math.min(1, Math.max(0, volume)) })
    const tone = new AudioBufferSourceNode(output, { buffer })
    tone.connect(loudness).connect(output.destination)
    tone.addEventListener('ended', ended)
    cut.addEventListener('abort', () => tone.stop())
    tone.start()
  }

  const stop = (voice = '') => {
    playing.get(voice)?.abort()
    playing.delete(voice)
  }

  return {
    play(source, { volume = 1, voice = '', ended } = {}) {
      if (!globalThis.AudioContext) return
      stop(voice)
      const turn = new AbortController()
      playing.set(voice, turn)
      const end = (failure: Error | null) => {
        if (!turn.signal.aborted) ended?.(failure)
      }
      begin(source, volume, turn.signal, () => end(null)).catch(end)
    },
    stop,
    prepare(...sources) {
      if (!globalThis.AudioContext) return
      for (const source of sources) load(source).catch(() => {})
      // Some speakers take a second to open, and none opens before the first tap.
      if (navigator.userActivation.hasBeenActive) openSpeaker()
    },
  }
}

/** Decodes without the speaker, which a page may not open before its first tap. */
const decode = (bytes: ArrayBuffer) => new OfflineAudioContext(1, 1, 48_000).decodeAudioData(bytes)

async function awake(speaker: AudioContext): Promise<void> {
  const isAwake = () => speaker.state === 'running'
  // Before the first tap `resume` waits for it, maybe for ever.
  if (!isAwake())
    await Promise.race([speaker.resume(), new Promise(resolve => setTimeout(resolve, patience))])
  if (!isAwake())
    throw new DOMException('The browser plays no sound before the first tap.', 'NotAllowedError')
}

export interface PlayedSound extends SoundOptions {
  source: string | Blob
}

/** `played` holds every sound; `finish` ends the one that plays, well or with a failure. */
export function scriptedSound() {
  const playing = new Map<string, PlayedSound>()
  return {
    played: [] as PlayedSound[],
    prepared: [] as string[],
    playing,
    finish(failure: Error | null = null, voice = '') {
      const sound = playing.get(voice)
      playing.delete(voice)
      sound?.ended?.(failure)
    },
    play(source: string | Blob, options: SoundOptions = {}) {
      const sound = { source, ...options }
      this.played.push(sound)
      playing.set(options.voice ?? '', sound)
    },
    stop: (voice = '') => void playing.delete(voice),
    prepare(...sources: string[]) {
      this.prepared.push(...sources)
    },
  }
}
