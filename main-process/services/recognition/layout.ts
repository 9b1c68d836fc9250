import { type Bounds, boundsOf, type Stroke } from '#common/shell/recognition/strokes.ts'

/** Strokes that belong together: a character, or a line. */
export interface Cluster extends Bounds {
  strokes: Stroke[]
}

export const clusterOf = (strokes: Stroke[]): Cluster => ({ ...boundsOf(strokes), strokes })

/** Top line first. Tall strokes found the lines; dots, accents and bars join the nearest. */
export function splitIntoLines(strokes: Stroke[]): Stroke[][] {
  const lines: Cluster[] = []
  for (const one of strokes.map((stroke) => clusterOf([stroke])).sort((a, b) => b.height - a.height)) {
    const [nearest] = lines.toSorted((a, b) => Math.abs(a.y - one.y) - Math.abs(b.y - one.y))
    const reach = nearest && nearest.height * (one.height < nearest.height / 4 ? 1.1 : 0.65)
    if (nearest && Math.abs(nearest.y - one.y) <= reach!)
      lines[lines.indexOf(nearest)] = clusterOf([...nearest.strokes, ...one.strokes])
    else lines.push(one)
  }
  return lines.sort((a, b) => a.y - b.y).map((line) => line.strokes)
}

/** From left to right. Strokes that stand mostly above each other, or that touch at a stem, make one character. */
export function splitIntoGlyphs(strokes: Stroke[]): Cluster[] {
  const margin = 0.05 * boundsOf(strokes).height
  const glyphs: Cluster[] = []
  for (const one of strokes.map((stroke) => clusterOf([stroke])).sort((a, b) => a.left - b.left)) {
    const last = glyphs.at(-1)
    const shared = last && Math.min(last.right, one.right) - one.left + 2 * margin
    if (last && shared! >= (Math.min(last.width, one.width) + 2 * margin) / 2)
      glyphs[glyphs.length - 1] = clusterOf([...last.strokes, ...one.strokes])
    else glyphs.push(one)
  }
  return glyphs
}
