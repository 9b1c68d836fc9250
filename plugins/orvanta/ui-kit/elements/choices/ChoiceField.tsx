import type { ReactNode } from 'react'
import { Button, Group } from 'react-aria-components'
import type { ChoiceProps } from './Choice.ts'

interface ChoiceFieldProps extends Pick<ChoiceProps, 'busy' | 'messages'> {
  children: ReactNode
}

/** The field of a choice that can be typed in, with the button that opens the list. */
export function ChoiceField({ busy, messages, children }: ChoiceFieldProps) {
  return (
    <Group role="presentation" className="form-control ov-choice__field">
      {children}
      <Button
        className={`ov-choice__toggle ${busy ? 'p-icon-spinner' : 'p-icon-caret-down'}`}
        aria-label={messages?.open}
      />
    </Group>
  )
}
