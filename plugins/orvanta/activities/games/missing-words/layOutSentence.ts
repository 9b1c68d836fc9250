import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { lettersOf } from '../../document/letters.ts'
import type { MissingWord } from './gaps.ts'

/** A text, or the slot of a gap. */
type Part = { width: number } & ({ text: string } | { gap: MissingWord })

/** What stays together in one line: a word, or a slot with its punctuation. */
interface Unit {
  parts: Part[]
  width: number
  spaceAfter: number
  isRightToLeft?: boolean
}

export interface SentenceLayout {
  fontSize: number
  slot: Size
  /** In the sentence's order, by their centres, from the panel's centre. */
  parts: (Part & { x: number; y: number })[]
}

const MARGIN = 20
const WORD_SPACING = 10
const LINE_SPACING = 8
const FIRST_LINE = -20
const SMALLEST_FONT = 8
/** What a tile takes around its text. */
const TILE_RIM = 18

type Measure = (text: string, fontSize: number) => number

/** Lays a sentence out in lines, from the side on which its script begins, as large as it fits the panel. */
export function layOutSentence(words: string[], gaps: MissingWord[], panel: Size, largest: number, measure: Measure) {
  const lineWidth = panel.width - 2 * MARGIN
  const runsLeft = readsFromRight(words.join(' ')) ?? false
  for (let fontSize = largest; ; fontSize -= 2) {
    const widthOf = (text: string) => measure(text, fontSize)
    // All slots are alike, or their widths would tell their words.
    const widest = Math.max(3 * fontSize, ...gaps.map(({ text }) => widthOf(text))) + TILE_RIM
    const slot = { width: Math.min(widest, lineWidth * 0.8), height: Math.ceil(fontSize * 1.3) + TILE_RIM }
    const units = words.flatMap((word, position) => {
      const gap = gaps.find((one) => one.position === position)
      return gap ? [toGapUnit(word, gap, slot.width, widthOf)] : toWordUnits(word, lineWidth, widthOf)
    })
    const lines = breakIntoLines(units, lineWidth)
    const pitch = slot.height + LINE_SPACING
    const fits = lines.length * pitch <= panel.height - MARGIN && units.every(({ width }) => width <= lineWidth)
    if (!fits && fontSize > SMALLEST_FONT) continue
    const top = Math.min(FIRST_LINE, ((1 - lines.length) * pitch) / 2)
    const parts = lines.flatMap((line, index) => placeLine(line, lineWidth, runsLeft, top + index * pitch))
    return { fontSize, slot, parts } satisfies SentenceLayout
  }
}

function toUnit(parts: Part[], word: string, spaceAfter = WORD_SPACING): Unit {
  const width = parts.reduce((sum, part) => sum + part.width, 0)
  return { parts, width, spaceAfter, isRightToLeft: readsFromRight(word) }
}

function toGapUnit(word: string, gap: MissingWord, slotWidth: number, widthOf: (text: string) => number): Unit {
  const start = word.indexOf(gap.text)
  const marks = (text: string) => (text ? [{ text, width: widthOf(text) + 4 }] : [])
  const [before, after] = [word.slice(0, start), word.slice(start + gap.text.length)]
  return toUnit([...marks(before), { gap, width: slotWidth }, ...marks(after)], word)
}

/** Thai or Chinese may go on for a line without a blank: that is cut between its words, or failing that anywhere. */
function toWordUnits(word: string, lineWidth: number, widthOf: (text: string) => number): Unit[] {
  const fits = (text: string) => widthOf(text) <= lineWidth
  const pieces = fits(word)
    ? [word]
    : [...new Intl.Segmenter(undefined, { granularity: 'word' }).segment(word)].flatMap(({ segment }) =>
        fits(segment) ? segment : lettersOf(segment),
      )
  return pieces.map((text, index) =>
    toUnit([{ text, width: widthOf(text) }], text, index === pieces.length - 1 ? WORD_SPACING : 0),
  )
}

function breakIntoLines(units: Unit[], lineWidth: number): Unit[][] {
  const lines: Unit[][] = [[]]
  let taken = 0
  for (const unit of units) {
    if (taken > 0 && taken + unit.width + WORD_SPACING > lineWidth) {
      lines.push([])
      taken = 0
    }
    lines.at(-1)!.push(unit)
    taken += unit.width + unit.spaceAfter
  }
  return lines
}

/** Words of a script that runs the other way keep their own order among themselves. */
function placeLine(line: Unit[], lineWidth: number, runsLeft: boolean, y: number): SentenceLayout['parts'] {
  const isForeign = (unit?: Unit) => unit?.isRightToLeft === !runsLeft
  const shown: Unit[] = []
  let runStart = 0
  for (const unit of line) {
    shown.splice(isForeign(unit) ? runStart : shown.length, 0, unit)
    if (!isForeign(unit)) runStart = shown.length
  }
  const centres = new Map<Part, number>()
  let cursor = -lineWidth / 2
  for (const { parts, spaceAfter } of shown) {
    for (const part of parts) {
      centres.set(part, cursor + part.width / 2)
      cursor += part.width
    }
    cursor += spaceAfter
  }
  return line.flatMap(({ parts }) => parts.map((part) => ({ ...part, x: centres.get(part)! * (runsLeft ? -1 : 1), y })))
}
