import type { MathfieldElement } from 'mathlive'
import { FUNCTION } from '#foundation/formulas/signs.ts'
import { withoutHollows } from '#foundation/formulas/withoutHollows.ts'
import { plainLetters } from '#foundation/locale/latinSigns.ts'
import { templateOf } from './FORMULA_KEYS.ts'
import { canBeRaised, PLACE, readTypedLine } from './readTypedLine.ts'

/** A part of the formula, by how much stands before it and behind it: what is written within it changes neither. */
interface Span {
  before: number
  behind: number
}

/** What was typed without a break. A key of the keypad and a command are one sign each. */
interface Row extends Span {
  signs: readonly string[]
  /** Its last sign is the 2 of a power's key, whose place a digit takes. */
  isOffered?: boolean
}

/** Writes into a formula field what is typed in a row. With each sign, the whole row is read and written anew. */
export class FormulaTypist {
  /** By what the field showed: a row goes on where the cursor stands as it was left, also after an undo. */
  private readonly rows = new Map<string, Row>()
  private row: Row | undefined
  private command: Span = { before: 0, behind: 0 }
  private isComposing = false
  private readonly element: MathfieldElement

  constructor(element: MathfieldElement) {
    this.element = element
  }

  type(text: string): void {
    this.findRow()
    for (const sign of plainLetters(text).replaceAll('−', '-').replace(/\s/g, ' ')) {
      if (this.element.mode === 'latex') this.typeCommand(sign)
      else if (this.row && isCommand(this.row.signs.slice(-2).join('') + sign)) this.beginCommand(this.row, sign)
      else if (!this.pairBracket(sign)) this.add(sign)
    }
    if (this.element.mode === 'math') this.write()
  }

  /** A word begins to be composed, as in Vietnam. In an open place the library would take the whole fraction away for it. */
  compose(): void {
    this.findRow()
    this.isComposing = true
    const [from, to] = this.element.selection.ranges[0]!
    if (this.element.getValue(from, to) === PLACE) this.element.position = to
  }

  /** Writes a key of the keypad. */
  insert(key: string): void {
    const template = templateOf(key)
    if (this.element.mode === 'latex') this.endCommand()
    this.findRow()
    if (/^[_^]/.test(template)) this.addPower(template)
    // By its blank, a sign of the keypad differs from that of a keyboard, which may belong to the next.
    else if (template === key) this.add(/^\w$/.test(key) ? key : `${key} `)
    else {
      this.execute('insert', template, { format: 'latex' })
      this.startAnew()
    }
    this.write()
  }

  /** Takes back what was typed last. */
  erase(): void {
    this.findRow()
    if (this.element.mode === 'latex') this.execute('deleteBackward')
    else if (this.row) this.eraseTyped(this.row)
    else this.eraseStored()
  }

  /** Of a power's key only the 2, whose place is then open for whatever comes next. */
  private eraseTyped({ signs, isOffered: _, ...span }: Row): void {
    const last = signs.findLastIndex((sign) => sign !== ' ')
    this.row = { ...span, signs: signs.slice(0, last) }
    this.write()
  }

  /** From behind a power or a fraction, the library would only step into it at first. */
  private eraseStored(): void {
    this.selectHollow()
    const { selectionIsCollapsed } = this.element
    const read = () => [this.element.getValue(), this.element.getValue(0, this.element.position)]
    const [all, before] = read()
    this.execute('deleteBackward')
    const [left, ahead] = read()
    if (selectionIsCollapsed && left === all && ahead !== before) this.execute('deleteBackward')
  }

  /** Once nothing stands in the places that a key has opened, all goes that it wrote. */
  private selectHollow(): void {
    const [from, to] = this.element.selection.ranges[0]!
    if (from !== to && this.element.getValue(from, to) !== PLACE) return
    const steps = Array.from({ length: MOST_STEPS }, (_, step) => step)
    const around = steps.flatMap((left) => steps.map((right) => [from - left - 1, to + right] as const))
    const [start, end] = around.find(([start, end]) => start >= 0 && isHollow(this.element.getValue(start, end))) ?? []
    if (start === undefined) return
    const hasFunction = IS_FUNCTION.test(this.element.getValue(start - 1, start))
    this.element.selection = { ranges: [[hasFunction ? start - 1 : start, end!]] }
  }

  /** Writes the command that was typed out. What comes next goes into the place that it opens, such as that of a root. */
  endCommand(): void {
    this.execute('complete', 'accept-all')
    this.takeCommand()
  }

  private typeCommand(sign: string): void {
    if (sign === ' ') this.endCommand()
    else this.execute('typedText', sign)
    // The library ends some by itself, with their last brace.
    if (sign === '}' && this.element.mode === 'math') this.takeCommand()
  }

  private takeCommand(): void {
    const { before, behind } = this.command
    const end = this.element.lastOffset - behind
    const hasPlaces = !this.element.selectionIsCollapsed
    if (hasPlaces && end - before > 2) {
      // Those of a fraction are filled one after the other.
      this.element.position = this.element.selection.ranges[0]![0]
      this.startAnew()
    } else this.add(this.element.getValue(before, end).replace(/\{\}$/, '') + (hasPlaces ? PLACE : ' '))
    this.write()
  }

  /** Where it is typed, an open place stands until then. */
  private beginCommand({ signs, ...span }: Row, letter: string): void {
    const row = { ...span, signs: signs.slice(0, -1) }
    this.row = row
    this.add(PLACE)
    this.write()
    this.row = row
    this.command = this.selected()
    this.execute('switchMode', 'latex', '', '\\')
    this.element.position = this.element.selection.ranges[0]![1]
    this.typeCommand(letter)
  }

  /** Brackets can be put around what stands there already, and that of a key is left by its end. The library pairs them. */
  private pairBracket(sign: string): boolean {
    const count = (pattern: RegExp) => this.row?.signs.filter((typed) => pattern.test(typed)).length ?? 0
    if (!/[()\]}]/.test(sign) || (sign !== '(' && count(/^[([{]$/) > count(/^[)\]}]$/))) return false
    this.write()
    if (this.row && sign !== '(') this.element.position = this.element.lastOffset - this.row.behind
    const { position, lastOffset } = this.element
    const isBefore = this.element.getValue(position, position + 1) !== ''
    // That of a bracket which was put before all is there already.
    if (position === lastOffset && sign === ')' && this.element.getValue().endsWith('\\right)')) return true
    if (position === lastOffset || (sign !== ')' && isBefore !== (sign === '('))) return false
    this.execute('typedText', sign, { simulateKeystroke: true })
    this.row = undefined
    return true
  }

  private findRow(): void {
    if (this.element.mode === 'math' && !this.isComposing) this.row = this.rows.get(this.shown())
    this.isComposing = false
  }

  /** What is written into the places of a key or a command stays there. */
  private startAnew(): void {
    this.rows.clear()
    this.row = undefined
  }

  private add(sign: string): void {
    const { signs, isOffered, ...span } = this.row ?? this.beginRow(sign)
    this.row = { ...span, signs: [...(isOffered && /\d/.test(sign) ? signs.slice(0, -1) : signs), sign] }
  }

  /** What is raised, lowered or divided may stand before the cursor. */
  private beginRow(sign: string): Row {
    const hasBase = /^[\^_/²³]/.test(sign)
    const isChosen = !this.element.selectionIsCollapsed
    if (hasBase) this.execute('insert', '#@', { format: 'latex', selectionMode: 'item' })
    const span = this.selected()
    const base = hasBase ? this.element.getValue(span.before, this.element.lastOffset - span.behind) : ''
    if (!base || base === PLACE) return { ...span, signs: [] }
    // What was chosen is raised as a whole.
    const needsBracket = isChosen && /^[\^²³]/.test(sign) && !IS_ONE.test(base)
    return { ...span, signs: needsBracket ? ['(', base, ')'] : [base] }
  }

  /** Where nothing stands that can be raised or lowered, it is an x. */
  private addPower(template: string): void {
    const [place = '', ...signs] = template.replace(/#\?|[{}]/g, '')
    this.row ??= this.beginRow(template)
    if (!canBeRaised(this.row.signs.at(-1))) this.add('x')
    for (const sign of [place, ...signs]) this.add(sign)
    this.row = { ...this.row, isOffered: signs.join('') === '2' }
  }

  private write(): void {
    if (!this.row) return
    const { latex, depth } = readTypedLine(this.row.signs)
    this.select(this.row)
    this.execute('insert', latex, { format: 'latex' })
    if (!latex.includes(PLACE)) {
      this.element.position = this.element.lastOffset - this.row.behind
      for (let left = 0; left < depth; left++) this.execute('moveToPreviousChar')
    }
    const { position, lastOffset } = this.element
    if (this.row.isOffered) this.select({ before: position - 1, behind: lastOffset - position })
    // Who begins with the stroke writes above it first.
    if (latex && !latex.includes(`\\frac{${PLACE}}`)) this.rows.set(this.shown(), this.row)
  }

  private shown(): string {
    return JSON.stringify([this.element.getValue(), this.element.selection.ranges])
  }

  /** With an open place beside the cursor, which is filled. */
  private selected(): Span {
    const [from, to] = this.element.selection.ranges[0]!
    const isPlace = (at: number) => at >= 0 && this.element.getValue(at, at + 1) === PLACE
    const [before, end] = isPlace(to) ? [from, to + 1] : [isPlace(from - 1) ? from - 1 : from, to]
    return { before, behind: this.element.lastOffset - end }
  }

  private select({ before, behind }: Span): void {
    this.element.selection = { ranges: [[before, this.element.lastOffset - behind]] }
  }

  private execute(...command: unknown[]): void {
    this.element.executeCommand(command as Parameters<MathfieldElement['executeCommand']>[0])
  }
}

/** From the first place of a fraction to its end. */
const MOST_STEPS = 5
const BRACKETS = /\\left(?:\\?\W|\\lbrac[ek])\\right(?:\\?\W|\\rbrac[ek])/
const HOLLOW = new RegExp(`^(?:\\\\(?:int|sum|prod)|${BRACKETS.source})?$`)

function isHollow(written: string): boolean {
  const latex = written.replaceAll(PLACE, '')
  return latex !== '' && HOLLOW.test(withoutHollows(latex))
}

const IS_FUNCTION = new RegExp(`^\\\\(?:${FUNCTION}|sec)$`)

/** A number, a sign or a bracket, which is raised as it stands. */
const IS_ONE = /^(?:[\d.,{}]+|.|\\[a-z]+|\\left(?!.*\\left).*\\right.)$/i

/** But A\B are two sets. */
const isCommand = (typed: string) => /\\[a-z]$/i.test(typed) && !/[A-Z)]\\[A-Z]$/.test(typed)
