import { isMarkTag } from '#foundation/richText/flattenMarks.ts'
import { FORMULA_CLASS } from '#foundation/richText/keptMarkup.ts'
import { LayoutWork, MOST_PIECES } from '#foundation/richText/LayoutWork.ts'
import { holdsRichText } from '#lesson/model/holdsRichText.ts'
import { BLANK, OTHERS } from './otherAttributes.ts'

/** Together they may ask for no more work than a single one. Sixteen long essays ask for less. */
export const MOST_ON_CARD = MOST_PIECES

/** Each text is a box of its own. */
const PIECES_OF_TEXT = 20
/** A note of some hundred letters asks for no more. */
const MOST_OF_NOTE = 60
/** Kept for such notes beside all other texts: one learner's long ones don't keep the notes of a class away. */
const ROOM_FOR_NOTES = 4000
/**
 * Letters that take a page as long as a piece, times the boxes of a line: however they are styled, each letter has a line of its
 * own at most, and in each line a browser draws all bold, coloured and other elements around it.
 */
const LETTERS_PER_PIECE = 12
/** The line itself and the size of its letters. */
const USUAL_BOXES = 2

const TAG = /<(\/?)([a-z][a-z0-9]*)([^<>]*)>/gi

interface Component {
  type?: string
  blob?: { content?: unknown } | undefined
}

/**
 * How much work the texts of a card are for a page, which lays all of them out at once. The letters of the longest don't count:
 * it may be a whole chapter, which a page lays out by its paragraphs. Nor do short notes, as long as they have room of their own.
 */
export function workOfTexts(components: readonly Component[] = []): number {
  const sizes = components.map(measure)
  const longest = Math.max(0, ...sizes.map(({ letters }) => letters))
  const works = sizes.map(({ pieces, letters }) => pieces + letters)
  const notes = sum(works.filter((work) => work <= MOST_OF_NOTE))
  return sum(works) - longest - Math.min(notes, ROOM_FOR_NOTES)
}

/** The same for one text, whatever else is on its card. */
export function workOfText(component: Component): number {
  const { pieces, letters } = measure(component)
  return pieces + letters
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, one) => total + one, 0)

/** The work for a text's elements, and that for its letters. */
function measure(component: Component): { pieces: number; letters: number } {
  const html = component.blob?.content
  // A box that is about to be written in always finds its place, so that its writer hears of what is too much, and keeps it.
  if (typeof html !== 'string' || html === '' || !holdsRichText(component)) return { pieces: 0, letters: 0 }
  const work = new LayoutWork()
  let [letters, end, depth, marks, formula] = [0, 0, 0, 0, 0]
  const addText = (text: string) => {
    letters += (text.length * Math.max(USUAL_BOXES, 1 + marks)) / LETTERS_PER_PIECE
    work.addText(text)
    if (formula > 0) work.addFormula(text)
  }
  for (const { index, 0: whole, 1: isEnd, 2: tag, 3: attributes } of html.matchAll(TAG)) {
    if (index > end) addText(html.slice(end, index))
    end = index + whole.length
    if (!isEnd) {
      work.open(tag!, (name) => new RegExp(`^${OTHERS}${BLANK}${name}="([^"]*)"`).exec(attributes!)?.[1])
      depth++
      if (isMarkTag(tag!)) marks++
      if (formula === 0 && attributes!.includes(FORMULA_CLASS)) formula = depth
    }
    if (!isEnd && !attributes!.endsWith('/')) continue
    if (formula === depth) formula = 0
    work.close(tag!)
    if (isMarkTag(tag!)) marks--
    depth--
  }
  addText(html.slice(end))
  return { pieces: PIECES_OF_TEXT + work.pieces, letters }
}
