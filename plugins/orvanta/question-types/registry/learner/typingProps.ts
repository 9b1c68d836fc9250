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
      const at = fields.indexOf(currentTarget as HTMLInputElement)
      const next = [...fields.slice(at + 1), ...fields.slice(0, at + 1)].find(({ value }) => !value.trim())
      if (next) next.focus()
      else onEnter?.()
    },
  }
}
