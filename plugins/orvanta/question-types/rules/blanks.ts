import type { Question } from '#assessment/model/Question.ts'
import { PROMPT_CLASS } from '#foundation/richText/keptMarkup.ts'
import { onOneLine } from './formulas/onOneLine.ts'
import { optionsOf } from './options.ts'
import { hasContent, TAG, textContent, tidy, toHtml } from './plainText.ts'
import { rowsOf } from './rows.ts'
import { generateNewActivity, withSlots } from './slots.ts'

/** A blank as it stands in a text: a span that names its slot's place, or an input that names its `clozeId`. */
export interface Blank {
  text: string
  index?: number
  clozeId?: string
}

/** The text with each blank, of either form, replaced. */
export function replaceBlanks(html: string, replace: (blank: Blank) => string): string {
  let result = ''
  let copied = 0
  let open: { attributes: string; from: number; depth: number } | undefined
  const close = (attributes: string, content: string, end: number) => {
    result += replace(readBlank(attributes, content))
    copied = end
    open = undefined
  }
  for (const { 0: tag, 1: slash, 2: name = '', 3: attributes = '', index } of html.matchAll(TAG)) {
    const end = index + tag.length
    const isSpan = name.toLowerCase() === 'span'
    if (open) {
      if (isSpan) open.depth += slash ? -1 : 1
      if (open.depth === 0) close(open.attributes, html.slice(open.from, index), end)
    } else if (!slash && attributeOf(attributes, 'class')?.split(/\s+/).includes(PROMPT_CLASS)) {
      result += html.slice(copied, index)
      if (isSpan) open = { attributes, from: end, depth: 1 }
      else close(attributes, '', end)
    }
  }
  if (open) close(open.attributes, html.slice(open.from), html.length)
  return result + html.slice(copied)
}

export function readBlanks(html = ''): Blank[] {
  const blanks: Blank[] = []
  replaceBlanks(html, (blank) => {
    blanks.push(blank)
    return ''
  })
  return blanks
}

export function writeBlank(text: string, index: number): string {
  const html = toHtml(text)
  return `<span contenteditable="false" class="${PROMPT_CLASS}" data-selected-text="${html}" data-index="${index}" >${html}</span>`
}

/** The words that a blank stands for. */
export function blankText(slot?: Question): string {
  return onOneLine(optionsOf(slot)[0]?.optionText)
}

/**
 * The question with all its text in `instructions` and every blank a span that shows its slot's first option. In the
 * older form the text with the blanks is `clozeText`, below the instructions.
 */
export function withBlankSpans(question: Question): Question {
  const { instructions = '', metadata } = question
  const slots = rowsOf(question)
  const older = readBlanks(instructions).length === 0 ? metadata?.clozeText : ''
  const text = older && !hasContent(instructions) ? older : instructions + (older ?? '')
  const html = replaceBlanks(text, ({ index = -1, clozeId }) => {
    const place = clozeId ? slots.findIndex((slot) => slot.metadata?.clozeId === clozeId) : index
    return slots[place] ? writeBlank(blankText(slots[place]), place) : ''
  })
  return { ...question, instructions: html, metadata: { ...metadata, clozeText: '' } }
}

/**
 * Takes over an edited text: each of its blanks gets one slot, in the order in which they are read. A blank that comes back,
 * by undoing or pasting, finds its slot among the `spare` ones.
 */
export function withBlanksOf(question: Question, html: string, spare: readonly Question[] = []): Question {
  const before = rowsOf(question)
  const free = new Map([...spare, ...before].reverse().map((slot) => [slot.id, slot]))
  const take = (slot: Question | undefined, text: string) =>
    slot && tidy(blankText(slot)) === tidy(text) && free.delete(slot.id) ? slot : undefined
  const blanks = readBlanks(html)
  const inPlace = blanks.map(({ text, index = -1 }) => take(before[index], text))
  const found = blanks.map(
    ({ text }, at) =>
      inPlace[at] ??
      [...free.values()].find((slot) => take(slot, text)) ??
      generateNewActivity(question.answerOptionCode?.id, toHtml(text), before),
  )
  let next = 0
  const instructions = replaceBlanks(html, ({ text }) => writeBlank(text, next++))
  return withSlots({ ...question, instructions, metadata: { ...question.metadata, clozeText: '' } }, found)
}

function readBlank(attributes: string, content: string): Blank {
  const index = Number.parseInt(attributeOf(attributes, 'data-index') ?? '', 10)
  const text = textContent(content || attributeOf(attributes, 'data-selected-text'))
  return { text, index: Number.isNaN(index) ? undefined : index, clozeId: attributeOf(attributes, 'data-cloze') }
}

function attributeOf(attributes: string, name: string): string | undefined {
  const found = new RegExp(`\\s${name}=(?:"([^"]*)"|'([^']*)'|([^\\s"']+))`, 'i').exec(attributes)
  return found?.[1] ?? found?.[2] ?? found?.[3]
}
