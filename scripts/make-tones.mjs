// Writes the tones of the scan desks to public/sounds. Run it after a change here; the files are committed.
//
// The operator looks at the queue, not at the screen, so the ear must tell the outcomes apart: success rises
// and is bright, "already scanned" falls or repeats and is soft, an error is low or harsh. The low ones are
// rich in overtones, because a phone's speaker swallows their fundamentals.
import { mkdir, writeFile } from 'node:fs/promises'

const RATE = 22050

/** `partials` maps multiples of the pitch to strengths; in `ring` seconds a note fades to a third. */
const voices = {
  celesta: { partials: { 1: 1, 2: 0.15, 4: 0.3 }, attack: 0.002, ring: 0.16 },
  bell: { partials: { 1: 1, 2.01: 0.4, 2.76: 0.3, 5.4: 0.12 }, attack: 0.001, ring: 0.24 },
  chime: { partials: { 1: 1, 2: 0.3, 3: 0.08 }, attack: 0.008, ring: 0.14 },
  marimba: { partials: { 1: 1, 3.93: 0.35, 9.2: 0.08 }, attack: 0.001, ring: 0.06 },
  scanner: { partials: overtones(5, 2), attack: 0.002 },
  polite: { partials: { 1: 1, 2: 0.12 }, attack: 0.012 },
  buzz: { partials: { ...overtones(16), ...overtones(16, 1, 1.03) }, attack: 0.004 },
  horn: { partials: overtones(9), attack: 0.02 },
}

/** Notes are [start in seconds, pitch in hertz, length in seconds]; a pitch of two numbers glides. */
const tones = {
  chime_celesta: ['celesta', [0, 1047, 0.3], [0.07, 1319, 0.3], [0.14, 1568, 0.3], [0.21, 2093, 0.45]],
  soft_chime: ['chime', [0, 784, 0.3], [0.15, 1047, 0.4]],
  notification: ['chime', [0, 880, 0.3], [0.13, 659, 0.3], [0.26, 523, 0.42]],
  success: ['chime', [0, 523, 0.2], [0, 659, 0.2], [0.12, 784, 0.4], [0.12, 1047, 0.4]],
  bell_ding: ['bell', [0, 2349, 0.65]],
  beep_double: ['scanner', [0, 1760, 0.06], [0.1, 1760, 0.06]],
  marimba: ['marimba', [0, 523, 0.2], [0.08, 659, 0.2], [0.16, 784, 0.2], [0.24, 1047, 0.25]],
  error: ['buzz', [0, 131, 0.38]],
  warning_buzz: ['buzz', [0, 110, 0.14], [0.22, 110, 0.2]],
  low_horn: ['horn', [0, [392, 147], 0.5]],
  alert_beep: ['scanner', [0, 2794, 0.07], [0, 2960, 0.07], [0.1, 1976, 0.11], [0.1, 2093, 0.11]],
  ding_dong: ['bell', [0, 659, 0.4], [0.28, 523, 0.55]],
  double_warning: ['polite', [0, 698, 0.11], [0.2, 698, 0.13]],
}

const folder = new URL('../public/sounds/', import.meta.url)
await mkdir(folder, { recursive: true })
for (const [id, [voice, ...notes]] of Object.entries(tones)) {
  await writeFile(new URL(`${id}.wav`, folder), wav(equallyLoud(render(voices[voice], notes))))
}

function overtones(count, step = 1, detune = 1) {
  const multiples = Array.from({ length: count }, (_, i) => 1 + i * step)
  return Object.fromEntries(multiples.map(each => [each * detune, 1 / each]))
}

function render(voice, notes) {
  const end = Math.max(...notes.map(([start, , length]) => start + length))
  const samples = new Float64Array(Math.ceil(end * RATE))
  const partials = Object.entries(voice.partials).map(([multiple, strength]) => [Number(multiple), strength])
  for (const [start, pitch, length] of notes) {
    const [from, to] = [pitch].flat()
    const first = Math.round(start * RATE)
    let turns = 0
    for (let i = 0; i < length * RATE && first + i < samples.length; i++) {
      const time = i / RATE
      const hertz = to ? from * (to / from) ** (time / length) : from
      turns += hertz / RATE
      samples[first + i] += envelope(voice, time, length) * timbre(partials, turns, hertz)
    }
  }
  return samples
}

function timbre(partials, turns, hertz) {
  let sum = 0
  for (const [multiple, strength] of partials) {
    if (multiple * hertz < RATE / 2) sum += strength * Math.sin(2 * Math.PI * multiple * turns)
  }
  return sum
}

/** Every note begins and ends at silence, or the speaker clicks. */
function envelope({ attack, ring }, time, length) {
  const fade = ring ? Math.exp(-time / ring) : 1
  return fade * Math.min(1, time / attack, (length - time) / 0.015)
}

/** Sets the loudest 50 ms of every tone to one level, as far as its peaks allow. */
function equallyLoud(samples) {
  const span = RATE / 20
  let loudest = 0
  for (let start = 0; start < samples.length; start += span) {
    const part = samples.subarray(start, start + span)
    loudest = Math.max(loudest, Math.sqrt(part.reduce((sum, each) => sum + each * each, 0) / span))
  }
  const peak = samples.reduce((max, each) => Math.max(max, Math.abs(each)), 0)
  const gain = Math.min(0.3 / loudest, 0.95 / peak)
  return samples.map(each => each * gain)
}

function wav(samples) {
  const file = Buffer.alloc(44 + samples.length * 2)
  file.write('RIFF', 0)
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20) // PCM
  file.writeUInt16LE(1, 22) // mono
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples.length * 2, 40)
  for (const [i, each] of samples.entries()) file.writeInt16LE(Math.round(each * 32767), 44 + i * 2)
  return file
}
