import type { KeyboardEvent } from 'react'
import type { AnswerState } from '../parts.ts'

/**
 * For a student's field of one line. The browser neither suggests nor mends what is being tested, and Enter leads to the next
 * blank that is empty, or sends the answer.
 */
export function typingProps({ allowAnswer, onEnter }: AnswerState) {
  return {
    readOnly: !allowAnswer,
    autoComplete: 'off',
    autoCorrect: 'off',
    autoCapitalize: 'off',
    spellCheck: false,
    onKeyDown: ({ key, currentTarget }: KeyboardEvent) => {
      if (key !== 'Enter' || !allowAnswer) return
      const fields = [...(currentTarget.closest('fieldset')?.querySelectorAll('input') ?? [])]
      const next = fields.slice(fields.indexOf(currentTarget as HTMLInputElement) + 1).find(({ value }) => !value)
      if (next) next.focus()
      else onEnter?.()
    },
  }
}
