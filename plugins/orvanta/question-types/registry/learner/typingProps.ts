import type { KeyboardEvent } from 'react'
import type { AnswerState } from '../parts.ts'

/** For a student's field of one line. The browser neither suggests nor mends what is being tested. */
export function typingProps({ allowAnswer, onEnter }: AnswerState) {
  return {
    readOnly: !allowAnswer,
    autoComplete: 'off',
    autoCorrect: 'off',
    autoCapitalize: 'off',
    spellCheck: false,
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key === 'Enter' && allowAnswer) onEnter?.()
    },
  }
}
