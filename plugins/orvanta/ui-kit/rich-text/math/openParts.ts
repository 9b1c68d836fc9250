/** Stands for the place where the cursor has left a part of the formula, such as a power. */
export const LEFT = '\n'
/** Stands for a word that is written as one sign, and counts as a letter. */
export const WORD = 'α'
/** Stands for the name of a function, which goes on behind a blank. */
export const FUNCTION = 'ƒ'
/** Stand for parts that were left. A root counts as a letter by then. */
const LEFT_PARTS: Record<string, string> = { '^': '²', _: '²', '/': '½' }

/** What the next sign does to the parts that were opened before it. */
interface Step {
  /** How many of them it ends. */
  leaves: number
  /** The last sign stands behind them too: the plus of AB²+BC². */
  takesLast?: boolean
  /** It is the second stroke of a/b/c. */
  takesFraction?: boolean
}

/** What a part is made of, as far as it was typed. */
const HELD = [
  // A number, letters or a bracket.
  /^[_^/√][+-]?(?:\d[\d.,]*|\p{L}[\p{L}\d]*|[([{].?)$/u,
  // What is raised or lowered itself, in e^-x^2, a_n_1 and e^x_1.
  /^([_^]).+\1$|^\^\p{L}+_$/u,
  /^[_^/√]ƒ²?(?: |\d[\d.,]*)$/,
  // What is raised below a root or a stroke, where letters go on: 1/x^2y.
  /^[/√][+-]?(?:\d[\d.,]*|\p{L}[\p{L}\d²]*)[²!]*[_^]?$/u,
  // A bracket below a stroke, with what belongs to it: 1/sin(x), 1/(x+1)^2, n!/(n-k)!, 1/|x|.
  /^\/(?:\p{L}[\p{L}\d²]*)?(?:[([{].?|\|[^|]*\|?)[²!]*[_^]?$/u,
]

/** Reads from what was typed in a row whether the parts around the cursor go on with the next sign. */
export function stepBefore(sign: string, typed: string): Step {
  const parts = openParts(typed)
  const open = parts.length - 1
  const part = parts.at(-1)!
  // Only what follows tells a charge from a plus, and the comma of a number from that of a list.
  const takesLast = /^\^\d+[+-]$/.test(part) ? /[\p{L}\d([]/u.test(sign) : /[.,]$/.test(part) && !/\d/.test(sign)
  if (open > 0 && takesLast) return { leaves: open, takesLast }
  while (parts.length > 1 && !takes(parts, sign)) leave(parts)
  return { leaves: open - parts.length + 1, takesFraction: sign === '/' && parts[0]!.endsWith('½') }
}

function takes(parts: string[], sign: string): boolean {
  const [before, part] = parts.slice(-2) as [string, string]
  const isCharge = /(?:[A-Z][a-z]?²?|\])$/.test(before) && /^\^\d+[+-]$/.test(part + sign)
  return part.length === 1 || isCharge || HELD.some((held) => held.test(part + sign))
}

/** Since the bracket around the cursor, each with the sign that opened it; the line itself comes first. */
function openParts(typed: string): string[] {
  const brackets = [['']]
  for (const sign of typed.replaceAll(' ', '')) {
    const parts = brackets[0]!
    if (/[_^/√]/.test(sign)) parts.push(sign)
    else if (sign === LEFT) leave(parts)
    else if (/[([{]/.test(sign)) brackets.unshift([''])
    else if (/[)\]}]/.test(sign) && brackets.length > 1) {
      brackets.shift()
      brackets[0]!.push(`${brackets[0]!.pop()}(${sign}`)
    } else parts.push(parts.pop() + sign)
  }
  return brackets[0]!
}

function leave(parts: string[]): void {
  const mark = LEFT_PARTS[parts.pop()![0]!] ?? WORD
  parts.push(parts.pop() + mark)
}
