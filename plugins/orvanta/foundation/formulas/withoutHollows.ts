const HOLLOW = /\\(?:over|under)line\{\s*\}|\\[dt]?frac\{\s*\}\{\s*\}|\\sqrt(?:\[\s*\])?\{\s*\}|[_^]\{\s*\}/g

/** A formula's LaTeX without the fractions, roots, powers and indices that hold nothing, and that nobody sees. */
export function withoutHollows(latex: string): string {
  const filled = latex.replace(HOLLOW, '')
  return filled === latex ? latex : withoutHollows(filled)
}
