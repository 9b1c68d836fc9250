import { boundsOf, lengthOf, type Stroke } from '#common/shell/recognition/strokes.ts'
import type { LineReader } from './LineReader.ts'
import { type Cluster, clusterOf, splitIntoGlyphs } from './layout.ts'

/** Without the letters that only look like 0 and 1. */
const ALPHABET = /[0-9a-kmnp-zA-HJ-NP-Z+()<>.,/%×÷]/
const SQUEEZE = 0.8
const LATEX: Record<string, string> = { '×': '\\times ', '÷': '\\div ', '%': '\\%' }
/** Only their size tells these from small letters, and a formula rarely means the large one. */
const SAME_AS_SMALL = /[CKPSUVWXYZ]/g

/** A character, or a whole fraction. What geometry has read has its `latex`; the rest is the model's. */
interface Term extends Cluster {
  latex?: string
}

/** The LaTeX of a formula in one line, with its fractions and powers. */
export async function readFormula(reader: LineReader, strokes: Stroke[]): Promise<string> {
  const terms = await findTerms(reader, strokes)
  let latex = ''
  let run: Term[] = []
  const endRun = async () => {
    if (run.length > 0) latex += await readRun(reader, run)
    run = []
  }
  for (let place = 0; place < terms.length; place++) {
    const term = terms[place]!
    if (term.latex) {
      await endRun()
      latex += term.latex
      continue
    }
    run.push(term)
    const following = terms.slice(place + 1)
    const lowered = following.findIndex((other) => !isRaised(other, term))
    const power = lowered < 0 ? following : following.slice(0, lowered)
    if (power.length === 0) continue
    await endRun()
    latex += `^{${await readFormula(reader, strokesOf(power))}}`
    place += power.length
  }
  await endRun()
  return latex.trim()
}

async function findTerms(reader: LineReader, strokes: Stroke[]): Promise<Term[]> {
  const fractions: Term[] = []
  let rest = strokes
  // The widest bar first, so that a fraction takes those inside it along.
  for (const bar of strokes.filter(isBar).sort((a, b) => boundsOf([b]).width - boundsOf([a]).width)) {
    const parts = rest.includes(bar) && findParts(bar, rest)
    if (!parts) continue
    const whole = clusterOf([bar, ...parts.flat()])
    const isSign = parts.every((part) => isDot(clusterOf(part), boundsOf([bar]).width))
    const [above, below] = isSign ? [] : [await readFormula(reader, parts[0]), await readFormula(reader, parts[1])]
    fractions.push({ ...whole, latex: isSign ? LATEX['÷'] : `\\frac{${above}}{${below}}` })
    rest = rest.filter((stroke) => !whole.strokes.includes(stroke))
  }
  const { height } = boundsOf(strokes)
  const glyphs = splitIntoGlyphs(rest).map((glyph): Term => ({ ...glyph, latex: readSign(glyph, height) }))
  return [...fractions, ...glyphs].sort((a, b) => a.x - b.x)
}

/** What stands above and below a bar, if both are more than further bars, as those of an "E" are. */
function findParts(bar: Stroke, strokes: Stroke[]): [above: Stroke[], below: Stroke[]] | undefined {
  const { left, right, y, width } = boundsOf([bar])
  const column = strokes
    .filter((stroke) => stroke !== bar)
    .map((stroke) => clusterOf([stroke]))
    .filter(({ x }) => x > left - width / 20 && x < right + width / 20)
  const above = strokesOf(column.filter(({ bottom, height }) => bottom - height / 4 < y))
  const below = strokesOf(column.filter(({ top, height }) => top + height / 4 > y))
  return above.every(isBar) || below.every(isBar) ? undefined : [above, below]
}

function readSign(glyph: Cluster, lineHeight: number): string | undefined {
  const dots = glyph.strokes.filter((stroke) => isDot(clusterOf([stroke]), lineHeight / 2)).length
  if (dots === 2 && glyph.strokes.length === 2 && glyph.height > 2 * glyph.width) return ':'
  if (isDot(glyph, lineHeight / 2)) return '.'
  return glyph.strokes.every(isBar) ? ['-', '='][glyph.strokes.length - 1] : undefined
}

async function readRun(reader: LineReader, run: Term[]): Promise<string> {
  const { text } = await reader.read(strokesOf(run), ALPHABET, SQUEEZE)
  return text.replace(SAME_AS_SMALL, (letter) => letter.toLowerCase()).replace(/[×÷%]/g, (sign) => LATEX[sign]!)
}

function isBar(stroke: Stroke): boolean {
  const { width, height } = boundsOf([stroke])
  return height < 0.3 * width && lengthOf(stroke) < 1.4 * width
}

const isDot = ({ width, height }: Cluster, measure: number) => Math.max(width, height) < measure / 4

/** A bar beside a small letter stands high too, but never above the letter's top. */
const isRaised = (term: Cluster, base: Cluster) => term.top < base.top && term.bottom < base.top + base.height / 2

const strokesOf = (clusters: Cluster[]): Stroke[] => clusters.flatMap(({ strokes }) => strokes)
