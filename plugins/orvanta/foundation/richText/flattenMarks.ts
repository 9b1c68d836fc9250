import { FORMULA_CLASS, keptInLine } from './keptMarkup.ts'

/**
 * Elements of a line that lie within each other. Our editors write eight at most; mails and web pages have a few more. A
 * browser draws each anew in every line.
 */
const MOST_WITHIN = 8
/** No colour or font is longer. */
const LONGEST_VALUE = 200
const LONGEST_ADDRESS = 2000

/** What each element of a line looks like. */
const LOOKS: Record<string, string> = {
  span: '',
  a: '',
  b: 'font-weight: bold',
  strong: 'font-weight: bold',
  i: 'font-style: italic',
  em: 'font-style: italic',
  u: 'text-decoration: underline',
  ins: 'text-decoration: underline',
  s: 'text-decoration: line-through',
  strike: 'text-decoration: line-through',
  del: 'text-decoration: line-through',
  sub: 'vertical-align: sub',
  sup: 'vertical-align: super',
  small: 'font-size: smaller',
  mark: 'color: black; background-color: yellow',
  code: 'font-family: monospace',
}

type Look = Map<string, string>

/** Gives words that lie within very many bold, coloured and other elements a single one, which looks alike. */
export function flattenMarks(text: Element): void {
  for (const formula of text.querySelectorAll(`.${FORMULA_CLASS}`)) {
    if (formula.firstElementChild) formula.replaceChildren(formula.textContent)
  }
  for (const element of text.querySelectorAll(Object.keys(LOOKS).join())) {
    if (!isMark(element) || isMark(element.parentElement) || countWithin(element) <= MOST_WITHIN) continue
    element.replaceWith(...flatten(element, new Map()))
  }
}

export const isMarkTag = (tag: string): boolean => Object.hasOwn(LOOKS, tag)

const isMark = (node: Node | null): node is HTMLElement => node instanceof HTMLElement && isMarkTag(node.localName)

const countWithin = (element: Element): number =>
  1 +
  Array.from(element.children)
    .filter(isMark)
    .reduce((most, child) => Math.max(most, countWithin(child)), 0)

function flatten(element: HTMLElement, around: Look): HTMLElement[] {
  const look = lookOf(element, around)
  const pieces: HTMLElement[] = []
  let isGoingOn = false
  for (const child of [...element.childNodes]) {
    // A formula and a blank are one thing with what they hold.
    const isInner = isMark(child) && !child.className
    if (isInner) pieces.push(...flatten(child, look))
    else if (isGoingOn) pieces.at(-1)!.append(child)
    else pieces.push(dress(child, look))
    isGoingOn = !isInner
  }
  return pieces
}

function lookOf(element: HTMLElement, around: Look): Look {
  const look = new Map(around)
  const css = `${LOOKS[element.localName]}; ${keptInLine(element.getAttribute('style') ?? '')}`
  for (const declaration of css.split(';')) {
    const [name = '', value = ''] = declaration.split(':').map((part) => part.trim())
    if (!value || value.length > LONGEST_VALUE) continue
    const lines = name === 'text-decoration' ? look.get(name) : undefined
    look.set(name, lines && !lines.includes(value) ? `${lines} ${value}` : value)
  }
  const address = element.getAttribute('href')
  if (address && address.length <= LONGEST_ADDRESS) look.set('href', address)
  return look
}

function dress(node: Node, look: Look): HTMLElement {
  const address = look.get('href')
  const dressed = node.ownerDocument!.createElement(address ? 'a' : 'span')
  if (address) dressed.setAttribute('href', address)
  const css = Array.from(look).flatMap(([name, value]) => (name === 'href' ? [] : `${name}: ${value}`))
  dressed.setAttribute('style', css.join('; '))
  dressed.append(node)
  return dressed
}
