/** The field's LaTeX as the typesetter reads it: places that were left open are empty, and brackets that only held them together go. */
export function readableLatex(latex: string): string {
  return dropBrackets(joinStrokes(latex))
    .replace(/([_^])\\placeholder\{\}/g, '$1{}')
    .replace(/(\\[a-z]+)\\placeholder\{\}(?=[a-z])/gi, '$1 ')
    .replaceAll('\\placeholder{}', '')
}

/** The field raises each stroke of f'' by itself. */
export function joinStrokes(latex: string): string {
  return latex.replace(/\\prime\}\^\{(?=\\prime)/g, '\\prime')
}

/** Who types (x+1)/(2x) or a_{n+1} sees by the stroke and the height what belongs together. */
function dropBrackets(latex: string): string {
  const open: number[] = []
  const spare = new Set<number>()
  for (const { 0: side, index } of latex.matchAll(/\\(?:left|right)(?![a-z])/g)) {
    if (side === '\\left') {
      open.push(index)
      continue
    }
    const start = open.pop() ?? 0
    if (holdsAll(latex.slice(0, start), latex.slice(start, index), latex.slice(index))) spare.add(start).add(index)
  }
  return latex.replace(/\\left(?:\(|\\lbrace ?)|\\right(?:\)|\\rbrace)/g, (side, at) => (spare.has(at) ? '' : side))
}

/** Whether a bracket is all that a part of the formula consists of. But f^(4) isn't f^4. */
function holdsAll(before: string, inside: string, after: string): boolean {
  if (!/(?:\\frac|\\sqrt|[\]}^_])\{$/.test(before)) return false
  if (inside.startsWith('\\left\\lbrace')) return after.startsWith('\\right\\rbrace}')
  const saysMore = before.endsWith('^{') && inside.length === '\\left(4'.length
  return inside.startsWith('\\left(') && after.startsWith('\\right)}') && !saysMore
}
