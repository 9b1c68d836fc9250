import { XMLParser } from 'fast-xml-parser'
import { round } from '#foundation/utils/numbers.ts'
import { plainText, toHtml } from '#question-types/rules/plainText.ts'
import { type Draft, isChoiceOfFittingSize } from './Draft.ts'

interface Element {
  name: string
  attributes: Record<string, string | undefined>
  children: (Element | string)[]
}

export interface QtiItem {
  title?: string
  /** In its texts the n-th of the `pictures` has the address "picture:n". */
  draft: Draft | 'unsupported' | 'unreadable' | 'no.correct' | 'options'
  /** As the item names them. */
  pictures: string[]
}

/** Not for the student's eyes, or not before the answer. */
const HIDDEN = /^(feedbackInline|feedbackBlock|rubricBlock)$/
/** Without these a question would say something else than it does. */
const UNSUPPORTED = /^(math|audio|video|printedVariable|templateBlock|templateInline|include)$/

const TYPES: Record<string, Draft['type'] | undefined> = {
  choiceInteraction: 'MULTIPLE_CHOICE',
  textEntryInteraction: 'SHORT_TEXT',
  extendedTextInteraction: 'LONG_TEXT',
}

const parser = new XMLParser({
  preserveOrder: true,
  ignoreAttributes: false,
  attributeNamePrefix: '',
  removeNSPrefix: true,
  trimValues: false,
  parseTagValue: false,
  htmlEntities: true,
})

/** The files that a manifest lists as tests or as items, or that a test names, in their order. For a worker thread. */
export function listQtiFiles(xml: string): { tests: string[]; items: string[] } {
  const all = descendantsOf(readXml(xml))
  const ofType = (type: string) =>
    all.filter(({ name, attributes }) => name === 'resource' && attributes.type?.startsWith(type))
  const addresses = (list: Element[]) => list.flatMap(({ attributes }) => attributes.href ?? [])
  const named = all.filter(({ name }) => name === 'assessmentItemRef')
  return { tests: addresses(ofType('imsqti_test_xmlv2')), items: addresses([...named, ...ofType('imsqti_item_xmlv2')]) }
}

/** The question of an item with one choice, text entry or extended text. For a worker thread. */
export function readQtiItem(xml: string): QtiItem {
  const item = find(readXml(xml), 'assessmentItem')
  const body = item && find(item, 'itemBody')
  const pictures: string[] = []
  if (!item || !body) return { draft: 'unreadable', pictures }
  return { title: item.attributes.title, draft: readDraft(item, body, pictures), pictures }
}

function readDraft(item: Element, body: Element, pictures: string[]): QtiItem['draft'] {
  const inside = descendantsOf(body)
  const [interaction, ...more] = inside.filter(({ name }) => name.endsWith('Interaction'))
  const type = interaction && TYPES[interaction.name]
  const isForeign = (one: Element) => UNSUPPORTED.test(one.name) || (one.name === 'object' && !pictureOf(one))
  if (!type || more.length > 0 || inside.some(isForeign)) return 'unsupported'
  const text = toMarkup(body, pictures)
  if (type === 'LONG_TEXT') return { type, text, options: [] }

  const { responseIdentifier } = interaction.attributes
  const declared = findAll(item, 'responseDeclaration').find(
    ({ attributes }) => attributes.identifier === responseIdentifier,
  )
  const right = declared ? rightValuesOf(declared, type) : new Map<string, number>()
  if (type === 'SHORT_TEXT') {
    const isNumber = /^(integer|float)$/.test(declared?.attributes.baseType ?? '')
    const options = [...right].map(([value, points]) => ({
      ...{ text: toHtml(value), correct: true, points },
      ...(isNumber && { tolerance: toleranceFor(value, item, responseIdentifier) }),
    }))
    return options.length > 0 ? { type: isNumber ? 'NUMBER' : type, text, options } : 'no.correct'
  }
  const options = findAll(interaction, 'simpleChoice').map((choice) => ({
    text: toMarkup(choice, pictures),
    correct: right.has(choice.attributes.identifier ?? ''),
  }))
  if (!isChoiceOfFittingSize(options)) return 'options'
  return options.some(({ correct }) => correct) ? { type, text, options } : 'no.correct'
}

/**
 * The right answers, each with its share of the points. Typed answers are right wherever they earn any; a choice goes by the
 * points only when it names no right answer.
 */
function rightValuesOf(declared: Element, type: Draft['type']): Map<string, number> {
  const named = findAll(declared, 'correctResponse')
    .flatMap((response) => findAll(response, 'value'))
    .map((value) => plainText(toMarkup(value, [])))
  const mapped = findAll(declared, 'mapEntry')
    .map(({ attributes }): [string, number] => [attributes.mapKey ?? '', Number(attributes.mappedValue)])
    .filter(([, points]) => points > 0)
  const most = Math.max(...mapped.map(([, points]) => points))
  const earning = type === 'MULTIPLE_CHOICE' && named.length > 0 ? [] : mapped
  const all = [
    ...named.map((value): [string, number] => [value, 1]),
    ...earning.map(([value, points]): [string, number] => [value, round(points / most, -2)]),
  ]
  return new Map(all.filter(([value]) => value))
}

/** How far an answer may lie from a right number, by the rule with which the item compares them. */
function toleranceFor(value: string, item: Element, response = ''): number | undefined {
  const rule = findAll(item, 'equal').find((one) =>
    findAll(one, 'variable').some(({ attributes }) => attributes.identifier === response),
  )
  const { toleranceMode, tolerance = '' } = rule?.attributes ?? {}
  // One number for both ways, or one for each.
  const size = Math.max(0, ...tolerance.split(/\s+/).map(Number).filter(Number.isFinite))
  if (toleranceMode === 'relative') return Number(((Math.abs(Number(value)) * size) / 100).toPrecision(6))
  return toleranceMode === 'absolute' ? size : undefined
}

/** What is inside an element, as HTML. Its pictures are added to the list. */
function toMarkup({ children }: Element, pictures: string[]): string {
  const write = (child: Element | string): string => {
    if (typeof child === 'string') return toHtml(child.replace(/\s+/g, ' '))
    const { name, attributes } = child
    const picture = pictureOf(child)
    if (picture) return `<img src="picture:${pictures.push(picture) - 1}" alt="${toHtml(attributes.alt ?? '')}">`
    if (HIDDEN.test(name) || name === 'simpleChoice') return ''
    if (name === 'textEntryInteraction') return '______'
    if (name === 'br') return '<br>'
    const inner = child.children.map(write).join('')
    if (name.endsWith('Interaction')) return inner
    const tag = name === 'prompt' ? 'p' : name.replace(/\W/g, '')
    return `<${tag}>${inner}</${tag}>`
  }
  return children.map(write).join('').trim()
}

function pictureOf({ name, attributes }: Element): string | undefined {
  if (name === 'img') return attributes.src
  return name === 'object' && attributes.type?.startsWith('image/') ? attributes.data : undefined
}

/** What isn't well-formed has no children. */
function readXml(xml: string): Element {
  const toNode = ({ ':@': attributes = {}, ...content }: Record<string, unknown>): Element | string => {
    const [name = '', inner] = Object.entries(content)[0] ?? []
    return Array.isArray(inner)
      ? { name, attributes: attributes as Element['attributes'], children: inner.map(toNode) }
      : String(inner)
  }
  try {
    return { name: '', attributes: {}, children: parser.parse(xml, true).map(toNode) }
  } catch {
    return { name: '', attributes: {}, children: [] }
  }
}

function descendantsOf({ children }: Element): Element[] {
  return children.flatMap((child) =>
    typeof child === 'string' || HIDDEN.test(child.name) ? [] : [child, ...descendantsOf(child)],
  )
}

const findAll = (element: Element, name: string) => descendantsOf(element).filter((one) => one.name === name)
const find = (element: Element, name: string): Element | undefined => findAll(element, name)[0]
