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

/** Who types (x+1)/(2x) sees by the stroke what belongs together. But f^(4) isn't f^4. */
function dropBrackets(latex: string): string {
  const open: number[] = []
  const spare = new Set<number>()
  for (const { 0: side, index } of latex.matchAll(/\\(?:left|right)(?![a-z])/g)) {
    if (side === '\\left') {
      open.push(index)
      continue
    }
    const start = open.pop() ?? 0
    const [place] = /(?:\\frac|\\sqrt|[\]}^_])\{$/.exec(latex.slice(0, start)) ?? []
    const isWhole = latex.startsWith('\\left(', start) && latex.startsWith('\\right)}', index)
    if (place && isWhole && (place !== '^{' || index - start > '\\left(n'.length)) spare.add(start).add(index)
  }
  return latex.replace(/\\left\(|\\right\)/g, (bracket, at) => (spare.has(at) ? '' : bracket))
}
