/** Stands for the place where the cursor has left a part of the formula, such as a power. */
export const LEFT = '\n'

/** What the next sign does to the parts that were opened before it. */
interface Step {
  /** How many of them it ends. */
  leaves: number
  /** The last sign stands behind them too: the plus of AB²+BC². */
  takesLast?: boolean
}

/** All that a power or an index holds by itself, a number or letters, and what any part holds in a bracket. */
const WHOLE = /[_^][+-]?(?:\d[\d.,]*|\p{L}[\p{L}\d]*)$|[_^/√]\([^()]*\)$/u
/** The power of a power or of a bracket below a stroke, an index, and the charge of an ion. */
const GOES_ON = /\^[\p{L}\d]+\^$|\/\([^()]*\)[\^²³]$|\^\p{L}+_$|(?:[A-Z][a-z]?(?:_\d+\n)?|\])\^\d+[+-]$/u

/**
 * Reads from what was typed in a row whether a power, an index, a root or the lower half of a fraction goes on. A blank, a
 * relation, and what closes or parts a list, end all that was opened.
 */
export function stepBefore(sign: string, typed: string): Step {
  const open = countOpen(typed)
  const part = typed.split(/[_^/√]/).at(-1)!
  if (open === 0 || part === '') return { leaves: 0 }
  const isOperand = /^[\p{L}\d([]/u.test(sign)
  // Only what follows tells a charge from a plus, and the comma of a number from that of a list.
  if (/\^\d+[+-]$/.test(typed) && isOperand) return { leaves: 1, takesLast: true }
  if (/[.,]$/.test(part) && !/\d/.test(sign)) return { leaves: open, takesLast: true }
  const closesStrokes = sign === '|' && part.split('|').length % 2 === 1
  if (closesStrokes || /^[\s=<>≤≥≠→;)\]}]$/.test(sign)) return { leaves: open }
  if (/\^\d*[+-]$/.test(typed)) return { leaves: isOperand ? 0 : 1 }
  const goesOn = WHOLE.test(typed + sign) || GOES_ON.test(typed + sign)
  return { leaves: WHOLE.test(typed) && !goesOn ? 1 : 0 }
}

/** Since the bracket around the cursor. */
function countOpen(typed: string): number {
  const open = [0]
  for (const sign of typed) {
    if (/[_^/√]/.test(sign)) open[0]!++
    else if (sign === LEFT) open[0]!--
    else if (/[([{]/.test(sign)) open.unshift(0)
    else if (/[)\]}]/.test(sign) && open.length > 1) open.shift()
  }
  return open[0]!
}
