const withRoles = (...roles: string[]) => roles.map((role) => `[role="${role}"]`).join()

const FIELDS = [
  'textarea, select, [contenteditable="true"]',
  'input:not([type="button"], [type="submit"], [type="reset"], [type="checkbox"], [type="radio"], [type="file"])',
  withRoles('slider', 'spinbutton', 'textbox'),
].join()

/** What is pressed for itself. What lies over the page says so by `data-layer`. */
const PLACES = [
  FIELDS,
  'button, a[href], summary, label, input, [data-layer]',
  withRoles('button', 'link', 'tab', 'switch', 'checkbox', 'radio', 'option', 'row', 'treeitem'),
  withRoles('menuitem', 'menuitemcheckbox', 'menuitemradio'),
].join()

const REPEATING = `${FIELDS}, [data-layer], [data-repeats], [data-repeats] *`

/** Closes what it lies behind. The layers of a lesson's card have names. */
const COVER = '[data-layer=""], [data-layer="true"]'

/** How soon a tap is the second of two, and a press was still meant for what stood there before. */
const SECOND_TAP = 300
const SECOND_TRY = 1000
/** How far from each other two presses are at the same place. */
const NEAR = 24

/** Where the first press of a double click fell, and where a key went down that is still held. */
let clicked: Element | null = null
let keyed: Element | null = null
let lastClick: MouseEvent | undefined
let isSecondTap = false
let isSecondTry = false
let isSecond = false

/**
 * Decides for the whole page what a second press means. The second press of a double click, and what a held key repeats,
 * count only on the control that got the first, and there only if it says by `data-repeats` that it repeats, as for the
 * next page, undo and plus, or on another one of the same such group. A double click that has a meaning of its own is heard
 * by `dblclick`.
 */
export function countPresses(): void {
  addEventListener('pointerdown', judgePress, true)
  addEventListener('mousedown', notePress, true)
  addEventListener('click', judgeClick, true)
  addEventListener('dblclick', judgeDoubleClick, true)
  addEventListener('keydown', judgeKey, true)
  // Whoever watches all presses of the page hears of these, too; only what is pressed doesn't.
  for (const type of ['click', 'dblclick', 'keydown']) document.body.addEventListener(type, dropSecond, true)
}

/** Whether the press that is being told counts nowhere. */
export const isSecondPress = (): boolean => isSecond

const placeOf = ({ target }: Event) => (target instanceof Element ? target.closest(PLACES) : null)

/**
 * Phones count no taps: to them, each click is a first one. And who presses once more because nothing has come yet may hit
 * what lies around it when it comes, and would close it.
 */
function judgePress({ pointerType, timeStamp, clientX, clientY }: PointerEvent): void {
  const isNear = (last: MouseEvent) => Math.hypot(clientX - last.clientX, clientY - last.clientY) < NEAR
  const since = lastClick && isNear(lastClick) ? timeStamp - lastClick.timeStamp : Infinity
  isSecond = false
  isSecondTap = pointerType === 'touch' && since < SECOND_TAP
  isSecondTry = since < SECOND_TRY
}

/** A click by a key or by code has no number. */
const isRepeated = ({ detail }: MouseEvent) => detail > 1 || (detail === 1 && isSecondTap)

function notePress(event: MouseEvent): void {
  if (!isRepeated(event)) clicked = placeOf(event)
}

function judgeClick(event: MouseEvent): void {
  const place = placeOf(event)
  const isTooLate = isSecondTry && place?.matches(COVER) && lastClick && placeOf(lastClick) !== place
  isSecond = Boolean(isTooLate) || (isRepeated(event) && !countsAgain(place, clicked))
  if (event.detail > 0) lastClick = event
}

function judgeDoubleClick(event: MouseEvent): void {
  // The first click on a surface may bring up something that takes the double click, such as a frame with handles.
  isSecond = clicked !== null && placeOf(event) !== clicked
}

function judgeKey(event: KeyboardEvent): void {
  isSecond = false
  if (event.key !== 'Enter' && event.key !== ' ') return
  if (event.repeat) isSecond = !countsAgain(placeOf(event), keyed)
  else keyed = placeOf(event)
}

function countsAgain(place: Element | null, first: Element | null): boolean {
  if (place === first) return !place || place.matches(REPEATING)
  // The keys of a keypad are small on a phone, and typed quickly.
  const group = place?.closest('[data-repeats]')
  return Boolean(group?.contains(first))
}

function dropSecond(event: Event): void {
  if (!isSecond) return
  event.preventDefault()
  event.stopPropagation()
}
