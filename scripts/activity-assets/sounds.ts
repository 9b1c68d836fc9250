import type { SOUNDS } from '#activities/assets/SOUNDS.ts'

const RATE = 22_050

/** Overtones as multiples of the pitch, each with its loudness and how much faster than the note it dies away. */
type Voice = [multiple: number, gain: number, decay: number][]

const MARIMBA: Voice = [
  [1, 1, 1],
  [4, 0.28, 4],
  [9.2, 0.06, 9],
]
const CHIME: Voice = [
  [1, 1, 1],
  [2, 0.4, 1.5],
  [3, 0.16, 2.2],
  [4.2, 0.08, 3],
]
const SOFT: Voice = [
  [1, 1, 1],
  [2, 0.3, 1.6],
  [3, 0.1, 2],
]
const HORN: Voice = [
  [1, 1, 0.45],
  [2, 0.6, 0.5],
  [3, 0.4, 0.6],
  [4, 0.2, 0.8],
  [5, 0.1, 1],
]
const WOOD: Voice = [
  [1, 1, 1],
  [1.6, 0.6, 1.4],
  [2.7, 0.35, 2],
]

interface Note {
  /** In semitones, where 69 is 440 Hz. */
  pitch: number
  glideTo?: number
  /** In seconds. */
  at: number
  lasts: number
  voice: Voice
  gain?: number
}

const row = (pitches: number[], step: number, lasts: number, voice: Voice, start = 0): Note[] =>
  pitches.map((pitch, index) => ({ pitch, at: start + index * step, lasts, voice }))

/** Twelve bars of two seconds: the bass note, and eight quavers with 0 for a rest. */
const BARS: [bass: number, tune: number[]][] = [
  [48, [72, 0, 76, 79, 0, 76, 74, 72]],
  [45, [69, 0, 72, 76, 0, 0, 72, 0]],
  [41, [69, 72, 77, 0, 76, 74, 72, 0]],
  [43, [74, 0, 71, 67, 0, 0, 69, 71]],
  [48, [72, 0, 76, 79, 0, 81, 79, 76]],
  [45, [81, 0, 76, 72, 0, 0, 76, 0]],
  [50, [77, 76, 74, 0, 69, 0, 74, 0]],
  [43, [79, 0, 74, 71, 0, 0, 0, 0]],
  [41, [77, 0, 81, 77, 0, 72, 74, 0]],
  [40, [76, 0, 79, 76, 0, 71, 72, 0]],
  [50, [74, 0, 77, 74, 0, 69, 72, 0]],
  [43, [71, 0, 74, 0, 67, 0, 69, 71]],
]

const music = BARS.flatMap(([bass, tune], bar) => [
  ...row(tune, 0.25, 0.7, MARIMBA, bar * 2).filter(({ pitch }) => pitch > 0),
  ...row([bass, bass + 7], 1, 1.1, SOFT, bar * 2).map((note) => ({ ...note, gain: 0.9 })),
  ...row([bass + 19, bass + 12], 1, 0.4, MARIMBA, bar * 2 + 0.5).map((note) => ({ ...note, gain: 0.35 })),
])

export const SOUND_FILES: Record<keyof typeof SOUNDS.AUDIO, Buffer> = {
  MOUSE_CLICK: toWav(0.08, 0.5, row([81], 0, 0.07, WOOD)),
  CORRECT_ANSWER: toWav(0.8, 0.7, row([76, 79, 84], 0.09, 0.6, CHIME)),
  INCORRECT_ANSWER: toWav(0.6, 0.5, row([62, 58], 0.17, 0.4, SOFT)),
  PAUSE_GAME: toWav(0.35, 0.5, [{ pitch: 79, glideTo: 64, at: 0, lasts: 0.34, voice: HORN.slice(0, 2) }]),
  RESUME_GAME: toWav(0.35, 0.5, [{ pitch: 64, glideTo: 79, at: 0, lasts: 0.34, voice: HORN.slice(0, 2) }]),
  GAME_OVER: toWav(2, 0.75, [
    ...row([67, 72, 76], 0.13, 0.2, HORN),
    ...row([79], 0, 0.3, HORN, 0.39),
    ...row([76], 0, 0.16, HORN, 0.67),
    ...row([60, 72, 76, 79], 0, 1.17, HORN, 0.82),
    ...row([84, 88, 91, 96], 0.08, 0.8, CHIME, 0.82).map((note) => ({ ...note, gain: 0.4 })),
  ]),
  BACKGROUND_MUSIC: toWav(24, 0.7, music),
}

/** Mono, 16 bits. What rings on past the end is heard at the start, so a loop has no seam. */
function toWav(seconds: number, peak: number, notes: Note[]): Buffer {
  const samples = new Float64Array(Math.round(seconds * RATE))
  for (const note of notes) addNote(samples, note)
  const loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)
  const file = Buffer.alloc(44 + samples.length * 2)
  file.write('RIFF')
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  // The format's length; plain samples in one channel; samples and bytes a second; 2 bytes and 16 bits a sample.
  for (const [index, word] of [16, 0x1_0001, RATE, RATE * 2, 0x10_0002].entries())
    file.writeUInt32LE(word, 16 + index * 4)
  file.write('data', 36)
  file.writeUInt32LE(samples.length * 2, 40)
  for (const [index, sample] of samples.entries())
    file.writeInt16LE(Math.round((sample / loudest) * peak * 32767), 44 + index * 2)
  return file
}

function addNote(samples: Float64Array, { pitch, glideTo = pitch, at, lasts, voice, gain = 1 }: Note): void {
  const [start, length] = [Math.round(at * RATE), Math.round(lasts * RATE)]
  const attack = Math.min(0.012, lasts / 30) * RATE
  let phase = 0
  for (let index = 0; index < length; index++) {
    const part = index / length
    const frequency = 440 * 2 ** ((pitch + (glideTo - pitch) * part - 69) / 12)
    phase += (2 * Math.PI * frequency) / RATE
    const envelope = gain * Math.min(1, index / attack, (1 - part) * 5)
    for (const [multiple, loudness, decay] of voice) {
      // A higher one would come out as a false, lower tone.
      if (frequency * multiple >= RATE / 2) continue
      samples[(start + index) % samples.length]! +=
        envelope * loudness * Math.exp(-4 * part * decay) * Math.sin(phase * multiple)
    }
  }
}
