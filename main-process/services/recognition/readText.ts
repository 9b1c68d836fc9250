import type { Stroke } from '#common/shell/recognition/strokes.ts'
import type { LineReader, Reading } from './LineReader.ts'
import { splitIntoLines } from './layout.ts'

/** Hands write wider than print, and each by another measure. */
const SQUEEZES = [1, 0.8, 0.65]

/** The readings of one or several lines, best first. */
export async function readText(reader: LineReader, strokes: Stroke[], alphabet: RegExp): Promise<string[]> {
  const lines: string[][] = []
  for (const line of splitIntoLines(strokes)) {
    const readings: Reading[] = []
    for (const squeeze of SQUEEZES) readings.push(await reader.read(line, alphabet, squeeze))
    const support = ({ text }: Reading) =>
      readings.reduce((sum, other) => sum + (other.text === text ? other.confidence : 0), 0)
    lines.push(readings.toSorted((a, b) => support(b) - support(a)).map(({ text }) => inReadingOrder(text)))
  }
  const candidates = SQUEEZES.map((_, rank) => lines.flatMap((line) => line[rank] || []).join(' '))
  return [...new Set(candidates)].filter(Boolean)
}

/** The model goes from left to right, also through Arabic. Numbers and Latin words run that way there too. */
function inReadingOrder(text: string): string {
  return /\p{Script=Arabic}/u.test(text) ? (text.match(/[\p{N}a-z]+|./giu) ?? []).reverse().join('') : text
}
