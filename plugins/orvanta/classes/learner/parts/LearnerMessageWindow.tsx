// Kept for its names: nothing in the product uses this file.

import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { ask, type OpenQuestion } from '#ui-kit/modals/ask.tsx'

interface MessageButton {
  label: string
  className?: string
  /** Enter presses it, if it does something. */
  default?: boolean
  click?: () => unknown
}

export interface LearnerMessage {
  /** May hold simple markup. */
  msg: string
  title?: string
  /** By id, in their order. */
  buttons?: Record<string, MessageButton>
}

/** The newest last. */
const open = new Set<OpenQuestion>()

AppRouter.bind('change', () => {
  for (const message of [...open].reverse()) message.close()
})

/** Tells a learner something in a window that doesn't outlast the page. */
export const LearnerMessageWindow = {
  show({ msg, title, buttons = {} }: LearnerMessage): void {
    const entries = Object.entries(buttons)
    const message = ask({
      title,
      body: <SanitizedHtml isBlock text={msg} />,
      answers: entries.map(([id, { label, className }]) => ({ id, text: label, wrapperCls: className })),
      defaultAnswer: entries.find(([, button]) => button.default && button.click)?.[0],
      // A phone has no Escape.
      closable: entries.length === 0,
      onAnswer: (id) => buttons[id]?.click?.(),
    })
    open.add(message)
    void message.answer.then(() => open.delete(message))
  },

  /** Closes the newest. */
  clear(): void {
    const newest = [...open].at(-1)
    if (newest && open.delete(newest)) newest.close()
  },
}
