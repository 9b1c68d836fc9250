/*
 * Adds two sample files to a teacher's folder: a PDF worksheet laid out from lines of text and a
 * sound computed sample by sample. Each is stored in the file store first and then entered in the
 * folder.
 */
import { plainPdf } from '../conversions/plainPdf.ts'
import { savePages } from '../conversions/records.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import type { Actor } from '../drive/core/Entry.ts'
import type { FileStore } from '../files/FileStore.ts'

const PAGE = { width: 595, height: 842 }
const DIARY = [
  [
    'My weather diary',
    'Look out of the window each morning.',
    'Note the clouds, the wind and the rain.',
    'Name: ______________________',
  ],
  [
    'This week',
    ...['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday'].map((day) => `${day}: ______________________`),
  ],
  [
    'What I found out',
    '1. Which day was the warmest?',
    '2. Which clouds brought rain?',
    '3. Where did the puddles go?',
  ],
]

/** A worksheet and a sound. */
export function addDemoFiles(teacher: Actor, files: FileStore, folderId: string): void {
  const diary = files.add(plainPdf(DIARY, PAGE), { type: 'application/pdf', name: 'Weather diary.pdf' })
  // Records the page count and size known from the source, so DIARY and PAGE must be the same
  // values that made the PDF.
  savePages(teacher.db, diary, 'pdf', { count: DIARY.length, ...PAGE })
  addFileEntry(teacher, diary, { name: 'Weather diary', folderId })
  addFileEntry(teacher, files.add(chime(), { type: 'audio/wav', name: 'chime.wav' }), { name: 'Time is up', folderId })
}

/** Three rising notes, as a WAV file. */
export function chime(): Buffer {
  // At 8000 samples a second, 3200 samples make a note of 0.4 seconds. Three notes give 9600
  // samples, or 19,200 bytes at 2 bytes each.
  const [rate, notes, noteLength] = [8000, [523, 659, 784], 3200]
  const samples = Buffer.alloc(notes.length * noteLength * 2)
  for (let at = 0; at < samples.length / 2; at++) {
    // Starts again at 0 with each note, so each begins at full strength and has faded to about 2
    // percent by its end.
    const time = (at % noteLength) / rate
    const wave = Math.sin(2 * Math.PI * notes[Math.floor(at / noteLength)]! * time)
    samples.writeInt16LE(Math.round(12_000 * wave * Math.exp(-10 * time)), at * 2)
  }
  const head = Buffer.from('RIFF....WAVEfmt ....................data....')
  // Lengths, then: uncompressed in one channel, samples and bytes a second, 2 bytes and 16 bits a sample.
  const fields = {
    4: 36 + samples.length,
    16: 16,
    40: samples.length,
    20: 0x1_0001,
    24: rate,
    28: rate * 2,
    32: 0x10_0002,
  }
  // Keys are byte offsets in the 44-byte head. Some values fill two 16-bit fields at once:
  // 0x10_0002, low bytes first, writes 2 and then 16.
  for (const [place, value] of Object.entries(fields)) head.writeUInt32LE(value, Number(place))
  return Buffer.concat([head, samples])
}
