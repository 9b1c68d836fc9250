import { sizeWithin } from './boundSizes.ts'
import { FORMULA_CLASS, keptOfLetters } from './keptMarkup.ts'

/**
 * Elements of a line that lie within each other. Few words have more, though our editors write up to ten. A browser draws each
 * anew in every line.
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
  sub: 'vertical-align: sub; font-size: 0.75em',
  sup: 'vertical-align: super; font-size: 0.75em',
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
  const css = `${LOOKS[element.localName]}; ${keptOfLetters(element.getAttribute('style') ?? '')}`
  for (const declaration of css.split(';')) {
    const [name = '', value = ''] = declaration.split(':').map((part) => part.trim())
    if (!value || value.length > LONGEST_VALUE) continue
    if (name === 'font-size') look.set(name, sizeWithin(value, look.get(name)))
    else if (name === 'text-decoration') look.set(name, joinLines(look.get(name), value))
    else look.set(name, value)
  }
  const address = element.getAttribute('href')
  if (address && address.length <= LONGEST_ADDRESS) look.set('href', address)
  return look
}

/** The lines under and through words, as inner ones take none away. */
const joinLines = (...decorations: (string | undefined)[]) =>
  [...new Set(decorations.join(' ').match(/underline|overline|line-through/g))].join(' ') || 'none'

function dress(node: Node, look: Look): HTMLElement {
  const address = look.get('href')
  const dressed = node.ownerDocument!.createElement(address ? 'a' : 'span')
  if (address) dressed.setAttribute('href', address)
  const css = Array.from(look).flatMap(([name, value]) => (name === 'href' ? [] : `${name}: ${value}`))
  dressed.setAttribute('style', css.join('; '))
  dressed.append(node)
  return dressed
}
