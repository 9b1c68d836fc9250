/** The key that went down while a word was being composed, until it is let go. */
let held: string | undefined

/**
 * Some write a word by choosing it from a list of the keyboard, as in Japanese. Enter, Escape and the arrows belong to that
 * list then, and the page hears of none of them, nor of the release of the one that has ended the word.
 */
export function composeWords(): void {
  addEventListener('keydown', handleKeyDown, true)
  addEventListener('keyup', handleKeyUp, true)
}

/** For whoever hears a key before the editor that it is pressed in. */
export function isForWord({ isComposing, keyCode }: KeyboardEvent): boolean {
  // Safari has ended the word when it tells of the key, and marks that by this number alone.
  return isComposing || keyCode === 229
}

function handleKeyDown(event: KeyboardEvent): void {
  held = isForWord(event) ? event.code : undefined
  if (isForWord(event)) keepInField(event)
}

function handleKeyUp(event: KeyboardEvent): void {
  if (event.code === held) keepInField(event)
  held = undefined
}

/** An editor of rich text composes the word itself, and has to hear of it. A formula is marked as one, but doesn't. */
const EDITOR = '[contenteditable="true"]:not(math-field)'

function keepInField(event: KeyboardEvent): void {
  const editor = event.target instanceof Element && event.target.closest(EDITOR)
  const stop = (heard: Event) => heard === event && event.stopPropagation()
  if (editor) editor.addEventListener(event.type, stop, { once: true })
  else event.stopPropagation()
}
