import type { MathfieldElement } from 'mathlive'
import { DECIMAL_COMMA, templateOf } from './FORMULA_KEYS.ts'
import { FUNCTION, LEFT, stepBefore, WORD } from './openParts.ts'
import { TYPED_FUNCTIONS, TYPED_PAIRS, TYPED_WORDS } from './TYPED_SIGNS.ts'

/** Signs that do more than stand there, or that the library would take for more. */
const COMMANDS: Record<string, [string, ...string[]]> = {
  '/': ['insert', '\\frac{#@}{#?}'],
  '\\': ['switchMode', 'latex', '', '\\'],
  '√': ['insert', '\\sqrt{#?}'],
  '|': ['insert', '|'],
  '*': ['insert', '\\cdot'],
}

/** Stands for a key of several signs. */
const KEY = '·'

/** Writes signs into a formula field as they are typed. */
export class FormulaTypist {
  /** What was typed in a row, since the cursor was last moved otherwise. */
  private typed = ''
  /** Where a typed / begins what it puts above its stroke, if the operators don't say so: in 3 1/2 and |x/2|. */
  private partAt: number | undefined
  private strokeAt: number | undefined
  /** Where the last function begins. */
  private functionAt = 0
  /** The 2 of a typed power is selected. */
  private isOffered = false
  private readonly element: MathfieldElement

  constructor(element: MathfieldElement) {
    this.element = element
  }

  type(text: string): void {
    // Some keyboards have keys for ² and ³, and pasted texts have more of them.
    const onLine = text.replace(
      /([⁰¹²³⁴-⁹⁺⁻]+)|[₀-₉]+/gu,
      (small, raised) => (raised ? '^' : '_') + small.normalize('NFKC'),
    )
    for (const sign of onLine.replaceAll('−', '-')) this.typeSign(sign)
  }

  /** Writes a key of the keypad. */
  insert(key: string): void {
    const sign = key === DECIMAL_COMMA ? ',' : key
    const template = templateOf(key)
    // The keypad's / stands there as it is.
    this.makeWay(sign.length === 1 && sign !== '/' ? sign : KEY)
    if (/^[_^]/.test(template)) this.ensureBase()
    this.execute('insert', template, { format: 'latex', silenceNotifications: true })
    if (/^\^\{?2\}?$/.test(template)) this.offerExponent()
    else if (template !== key) this.forget()
    // The number of an index ends by itself, as if it were typed.
    if (/^[_^].*\?/.test(template)) this.typed = '_'
  }

  /** What stands before the cursor is raised, or else an x. */
  private ensureBase(): void {
    this.execute('insert', '#@')
    if (!this.element.selectionIsCollapsed) this.execute('insert', 'x')
  }

  /** A digit that comes next takes the place of the 2. */
  private offerExponent(): void {
    this.execute('moveToPreviousChar')
    this.select(this.element.position - 1)
    this.typed = `${this.typed.slice(0, -1)}^2`
    this.isOffered = true
  }

  /** The last sign is about to be taken back, within the part where it was typed. What opened one may move the cursor. */
  erase(): void {
    for (; /\s$/.test(this.typed); this.typed = this.typed.slice(0, -1))
      if (this.typed.endsWith(LEFT)) this.execute('moveToPreviousChar')
    if (/[\^_/√(]$/.test(this.typed)) this.forget()
    else this.typed = this.typed.slice(0, -1)
  }

  /** The cursor stands elsewhere. */
  forget(): void {
    this.typed = ''
    this.partAt = undefined
  }

  /** Writes the command that was typed out. What comes next goes into the place that it opens, such as that of a root. */
  endCommand(): void {
    this.execute('complete', 'accept-all')
    const hasPlace = !this.element.selectionIsCollapsed
    if (hasPlace) this.element.position = this.element.selection.ranges[0]![0]
    this.typed = this.typed.slice(0, -1) + (hasPlace ? '√' : WORD)
  }

  private typeSign(sign: string): void {
    if (this.element.mode !== 'math') {
      if (sign === ' ' && this.element.mode === 'latex') this.endCommand()
      else this.write(sign)
      return
    }
    const intervals = this.typed.split(/[[\]]/)
    if (sign === '[' && intervals.length % 2 === 0 && /.[;,]/.test(intervals.at(-1)!)) {
      this.endInterval()
      return
    }
    this.makeWay(sign)
    const { position } = this.element
    if (sign === '/' && this.partAt !== undefined) this.select(this.partAt)
    if (COMMANDS[sign]) this.execute(...COMMANDS[sign])
    else if (sign !== ' ') this.write(sign)
    this.findPart(sign, position)
    this.join()
  }

  /** Leaves the parts that the next sign doesn't belong to. */
  private makeWay(sign: string): void {
    if (this.isOffered && /\d/.test(sign)) this.typed = this.typed.slice(0, -1)
    else if (this.isOffered) this.select(this.element.position)
    this.isOffered = false
    const { leaves, takesLast, takesFraction } = stepBefore(sign, this.typed)
    if (takesLast) this.execute('deleteBackward')
    for (let left = 0; left < leaves; left++) this.execute('moveAfterParent')
    if (takesFraction) this.partAt = this.startOfPart(2)
    const last = takesLast ? this.typed.slice(-1) : ''
    this.typed = this.typed.slice(0, this.typed.length - last.length) + LEFT.repeat(leaves)
    if (last) this.typeSign(last)
    this.typed += sign
  }

  /** Where that begins which stands before the cursor: a bracket has one place to write in, and a fraction two. */
  private startOfPart(places: number): number {
    const { position } = this.element
    this.execute('moveToPreviousChar')
    for (let left = 0; left < places; left++) {
      this.execute('moveToGroupStart')
      this.execute('moveToPreviousChar')
    }
    const start = this.element.position
    this.element.position = position
    return start
  }

  /** The last bracket of ]0;1[ and [0;1[, for which the library begins a new pair. */
  private endInterval(): void {
    this.typeSign(']')
    const { position } = this.element
    const isPair = !this.element.getValue(position - 1, position)
    this.rewrite(this.startOfPart(isPair ? 1 : 0), /(?:\\rbrack|\])$/, '\\lbrack')
  }

  private rewrite(from: number, before: RegExp, after: string): void {
    const latex = this.element.getValue(from, this.element.position)
    this.select(from)
    this.execute('insert', latex.replace(before, after))
  }

  private findPart(sign: string, position: number): void {
    if (/\d\n* [\p{L}\d]$/u.test(this.typed)) this.partAt = position
    else if (sign === '|') {
      const isEnd = this.typed.split(/[()]/).at(-1)!.split('|').length % 2 === 1
      this.partAt = isEnd ? this.strokeAt : this.element.position
      this.strokeAt = position
    } else if (!/[\p{L}\d.,^_ ]/u.test(sign)) this.partAt = undefined
  }

  /** Puts one sign in the place of several that were typed for it. */
  private join(): void {
    const [word] = /[a-zA-Z]*$/.exec(this.typed)!
    // 5!=120 tells of a factorial.
    const pair = !/[\dn)]!=$/.test(this.typed) && TYPED_PAIRS.get(this.typed.slice(-2))
    if (TYPED_FUNCTIONS.has(word)) this.writeFunction(word)
    else if (TYPED_WORDS.has(word)) this.replace(word.length, word === 'sqrt' ? '√' : WORD, TYPED_WORDS.get(word)!)
    else if (pair) this.replace(2, pair, pair)
    // Within a word, as of an index, these are two letters.
    else if (/\p{L} in $/u.test(this.typed)) {
      this.typed = this.typed.slice(0, -1)
      this.replace(2, WORD, '\\in')
    }
  }

  private writeFunction(name: string): void {
    this.replace(name.length, FUNCTION, TYPED_WORDS.get(name)!)
    // Below the stroke of sin x/cos x it tells that all of the sine stands above.
    if (/ƒ(?:[_^][\p{L}\d]+\n)?[\p{L}\d., ]+\/ƒ$/u.test(this.typed)) {
      this.execute('moveAfterParent')
      this.rewrite(this.functionAt, /^(.+)\\frac\{/, '\\frac{$1 ')
      this.execute('moveToPreviousChar')
    } else this.functionAt = this.element.position - 1
  }

  private replace(length: number, sign: string, latex: string): void {
    this.select(this.element.position - length)
    this.execute('insert', latex)
    this.typed = this.typed.slice(0, -length) + sign
    this.join()
  }

  private select(from: number): void {
    this.element.selection = { ranges: [[from, this.element.position]] }
  }

  private write(sign: string): void {
    this.execute('typedText', sign, { focus: true, feedback: false, simulateKeystroke: true })
  }

  private execute(...command: unknown[]): void {
    this.element.executeCommand(command as Parameters<MathfieldElement['executeCommand']>[0])
  }
}
