import { COMPONENT_ACTION_TYPES as ACTION } from '../../commands/COMPONENT_ACTION_TYPES.ts'

export const CAPTURE_ID = 'capture-element'
export const UNDO = 'undo'
export const REDO = 'redo'

/** For key events that name no key, and for keyboards without Latin letters. */
const KEY_CODES: Record<number, string> = {
  8: 'backspace',
  16: 'shift',
  27: 'escape',
  37: 'left',
  38: 'up',
  39: 'right',
  40: 'down',
  46: 'delete',
  67: 'c',
  68: 'd',
  71: 'g',
  83: 's',
  85: 'u',
  86: 'v',
  88: 'x',
  89: 'y',
  90: 'z',
  91: 'cmd',
  224: 'cmd',
}

/** By one pixel, and with Shift by twenty. */
const MOVES: Record<string, [string, string] | undefined> = {
  left: [ACTION.BUMP_LEFT, ACTION.SHIFT_LEFT],
  right: [ACTION.BUMP_RIGHT, ACTION.SHIFT_RIGHT],
  up: [ACTION.BUMP_UP, ACTION.SHIFT_UP],
  down: [ACTION.BUMP_DOWN, ACTION.SHIFT_DOWN],
}

export const isApple = () => /^(iP|Mac)/.test(navigator.platform)

/** How a menu writes a letter's shortcut. */
export function shortcutText(letter: string, withShift = false): string {
  return isApple() ? `${withShift ? '⇧' : ''}⌘${letter}` : `Ctrl+${withShift ? 'Shift+' : ''}${letter}`
}

type Keys = Pick<KeyboardEvent, 'key' | 'keyCode' | 'shiftKey' | 'ctrlKey' | 'metaKey'>

export function keyOf({ key, keyCode }: Keys): string {
  const isNamed = key && (key.length > 1 || key <= '~')
  return (isNamed ? key.toLowerCase() : KEY_CODES[keyCode]) ?? ''
}

/** What a key press asks of the stage: a component action, `UNDO` or `REDO`. It goes by this press alone. */
export function getKeyCapture(event: Keys): string | undefined {
  const key = keyOf(event)
  const move = MOVES[key.replace(/^arrow/, '')]
  if (move) return move[event.shiftKey ? 1 : 0]
  if (key === 'delete' || key === 'backspace') return ACTION.REMOVE
  if (!(isApple() ? event.metaKey : event.ctrlKey)) return undefined
  if (key === 'g') return event.shiftKey ? ACTION.UNGROUP : ACTION.GROUP
  return event.shiftKey ? undefined : { z: UNDO, y: REDO, d: ACTION.DUPLICATE }[key]
}

/** A letter, or one that is taken away. */
export function isWriting({ key, ctrlKey, metaKey }: Keys): boolean {
  return !ctrlKey && !metaKey && (key.length === 1 || key === 'Backspace' || key === 'Delete')
}

const OWN_KEYS = [
  'input, textarea, select, math-field, [contenteditable=""], [contenteditable="true"], dialog',
  // It has the focus itself once a folder has been opened by keyboard.
  '.ov-resource-list__rows',
  ...['dialog', 'alertdialog', 'menu', 'listbox', 'slider', 'combobox'].map((role) => `[role="${role}"]`),
].join()
const BUTTONS = 'button, a[href], summary, [role="button"], [role="tab"], [role="option"], [role="treeitem"]'
/**
 * Shift may begin a Tab backwards, Alt moves a card in the strip, and Control turns to another page: these keys come
 * before the one they belong to.
 */
const LEFT_ALONE = ['tab', 'shift', 'alt', 'control']
/** While one of these is open the card is out of reach, wherever the focus is. */
const OPEN_ABOVE = 'dialog[open], .ov-base-modal, .ov-popover-menu'

/** Whether a key belongs to something other than the stage: a field, a dialog, a menu, or the way from button to button. */
export function belongsElsewhere(event: KeyboardEvent): boolean {
  const key = keyOf(event)
  if (event.defaultPrevented || LEFT_ALONE.includes(key) || document.querySelector(OPEN_ABOVE)) return true
  const { target } = event
  if (!(target instanceof Element) || target.id === CAPTURE_ID) return false
  return Boolean(target.closest(key === 'enter' || key === ' ' ? `${OWN_KEYS},${BUTTONS}` : OWN_KEYS))
}
