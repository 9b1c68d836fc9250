import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { ConfirmWindow } from '#ui-kit/legacy/windows/ConfirmWindow.tsx'
import { findRevealer, type ToolboxRegistration } from './toolboxEntries.ts'

/** Goes on with a choice from the toolbox, unless it would replace the card's cover and the teacher says no. */
export function askBeforeReplacing(tool: ToolboxRegistration, card: Card | undefined, goOn: () => unknown): void {
  const cover = tool.id.includes(COMPONENT_TYPE.REVEALER) ? findRevealer(card) : undefined
  if (!cover || cover.blob.mode === tool.mode) return void goOn()
  const { title, message } = lang.tools.confirmations[cover.blob.mode === 'spotlight' ? 'revealer' : 'spotlight']
  ConfirmWindow.show({ title, msg: message, defaultAction: 'no', yes: goOn })
}
