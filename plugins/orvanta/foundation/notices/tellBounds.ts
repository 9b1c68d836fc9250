import { lang } from '../locale/lang.ts'
import { stringFormat } from '../locale/StringFormatter.ts'
import { showNotice } from './showNotice.ts'

type TextControl = HTMLInputElement | HTMLTextAreaElement

/**
 * Browsers leave out what a field with a `maxLength` has no room for, such as the end of a pasted text, and say nothing.
 * This says it, for all fields of the page.
 */
export function tellBounds(): void {
  addEventListener('beforeinput', handleInput, true)
  addEventListener('compositionend', handleWord, true)
}

const isBounded = (target: EventTarget | null): target is TextControl =>
  (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) && target.maxLength >= 0

function handleInput({ target, data, inputType, isComposing }: InputEvent): void {
  if (isComposing || !isBounded(target)) return
  // In a field of one line, Enter sends the form.
  const addsLine = inputType === 'insertLineBreak' && target instanceof HTMLTextAreaElement
  const added = addsLine ? 1 : (data?.length ?? 0)
  // Fields for addresses don't tell what is selected: it may be all.
  const { selectionStart: start, selectionEnd: end, value } = target
  const replaced = start === null || end === null ? value.length : end - start
  if (added > 0) judge(target, value.length - replaced + added)
}

/** A word that is being composed may be too long until it is done. By then most browsers have cut it already. */
function handleWord({ target, data }: CompositionEvent): void {
  if (!isBounded(target)) return
  const { value, selectionEnd, maxLength } = target
  const isCut = value.length >= maxLength && !value.slice(0, selectionEnd ?? undefined).endsWith(data)
  judge(target, isCut ? maxLength + 1 : value.length)
}

function judge({ maxLength }: TextControl, length: number): void {
  if (length <= maxLength) return
  showNotice({ type: 'warning', text: stringFormat(lang.bank.tooLong, maxLength), timeout: 8000 })
}
