import type { KeyboardEvent } from 'react'
import { flushSync } from 'react-dom'
import { isForWord } from '#foundation/events/composeWords.ts'

const TEXT = ':is(.option-content, .text-box-container) :is(input, [contenteditable="true"])'

/**
 * For the list around options: Enter leads from the text of one to that of the next, and behind the last one it adds
 * another. Where none can be added it makes a line, as it does everywhere with Shift.
 */
export function goToNextOption(event: KeyboardEvent<HTMLElement>, add?: () => void): void {
  if (event.key !== 'Enter' || event.shiftKey || isForWord(event.nativeEvent)) return
  const options = event.currentTarget.children
  const textOf = (index: number) => options[index]?.querySelector<HTMLElement>(TEXT)
  const index = [...options].findIndex((_, at) => textOf(at) === event.target)
  const isLast = index === options.length - 1
  if (index < 0 || (isLast && !add)) return
  event.preventDefault()
  if (isLast && (event.repeat || isEmpty(options[index]!))) return
  if (isLast) flushSync(add!)
  textOf(index + 1)?.focus()
}

function isEmpty(option: Element): boolean {
  const text = option.querySelector<HTMLElement>(TEXT)!
  const words = text instanceof HTMLInputElement ? text.value : text.textContent
  return !words?.trim() && !option.querySelector('img')
}
