import type { KeyboardEvent } from 'react'
import { isForWord } from '#foundation/events/composeWords.ts'

const TEXT = ':is(.option-content, .text-box-container) :is(input, [contenteditable="true"])'

/** For the list around options: Enter leads from the text of one to that of the next. With Shift it makes a line. */
export function goToNextOption(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter' || event.shiftKey || isForWord(event.nativeEvent)) return
  const texts = [...event.currentTarget.children].map((option) => option.querySelector<HTMLElement>(TEXT))
  const index = texts.indexOf(event.target as HTMLElement)
  if (index < 0) return
  event.preventDefault()
  texts[index + 1]?.focus()
}
