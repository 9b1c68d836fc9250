import 'katex/dist/katex.min.css'
import katex from 'katex'
import { LONGEST_FORMULA } from '#foundation/richText/keptMarkup.ts'

/** Sizes in a formula are capped, in em: a text can't cover the page around it. */
const MAX_SIZE = 20

/**
 * Commands that define others: with them a few characters stand for a text without end. So do some of the typesetter's own,
 * such as the one that holds a formula's tag, and all of these have an @ in their name.
 */
const DEFINES = /\\(?:(?:[egx]?def|(?:future)?let|(?:new|renew|provide)command)(?![a-zA-Z@])|[a-zA-Z]+@)/

/** What the formula field writes for typed signs, such as those of 5 € and f'', and the typesetter doesn't know or misreads. */
const MACROS = {
  '\\euro': '€',
  '\\doubleprime': '{\\prime\\prime}',
  '\\Colon': '::',
  '\\questeq': '\\stackrel{?}{=}',
  '\\differencedelta': '\\Delta',
  '\\nsubset': '\\not\\subset',
  '\\parallelogram': '▱',
  '\\~': '\\TextOrMath{\\textasciitilde}{\\sim}',
}

/** What web pages set on lines of its own, and the typesetter nowhere else. */
const OWN_LINES = /\\(?:tag|begin\{(?:align|alignat|gather|equation)\*?\})/

/** Of the formulas that this page has drawn last, by their source. A text is often drawn again as it was. */
const drawn = new Map<string, string | undefined>()
const MOST_KEPT = 500

/**
 * The markup of a formula; nothing if the LaTeX can't be read, is longer than people write, or defines commands. Those
 * that link, load or style are not obeyed.
 */
export function typeset(latex: string, isBlock = false): string | undefined {
  if (latex.length > LONGEST_FORMULA || DEFINES.test(latex)) return undefined
  const key = `${isBlock} ${latex}`
  if (!drawn.has(key)) {
    if (drawn.size >= MOST_KEPT) drawn.clear()
    drawn.set(key, draw(latex, isBlock))
  }
  return drawn.get(key)
}

function draw(latex: string, isBlock: boolean): string | undefined {
  try {
    const displayMode = isBlock || OWN_LINES.test(latex)
    const options = { displayMode, trust: false, strict: false, maxSize: MAX_SIZE, macros: { ...MACROS } }
    return katex.renderToString(respell(latex), options)
  } catch {
    return undefined
  }
}

/** Formulas that were stored by an older field: it raised each stroke of f'' by itself, and put the line within {x|x>2} into braces. */
function respell(latex: string): string {
  return latex.replace(/\\prime\}\^\{(?=\\prime)/g, '\\prime').replace(/\\middle\{(\\[a-z]+)\}/gi, '\\middle$1 ')
}
