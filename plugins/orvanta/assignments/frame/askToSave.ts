/*
 * Asks whether unsaved changes are to be saved or discarded before they are left, and resolves to
 * the answer.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ask } from '#ui-kit/modals/ask.tsx'

/** The question before unsaved changes are left. */
export async function askToSave(): Promise<'save' | 'discard' | 'cancel'> {
  const { header, body, buttons } = lang.elementBuilderHeader.builderExitModal
  const answer = await ask({
    title: header,
    body,
    defaultAnswer: 'cancel',
    answers: [
      { id: 'cancel', text: buttons.cancel },
      { id: 'discard', text: buttons.dontSave, wrapperCls: 'caution' },
      { id: 'save', text: buttons.save, buttonType: 1 },
    ],
  }).answer
  // Whatever isn't clearly 'save' or 'discard' counts as 'cancel', so changes are dropped only by
  // choice.
  return answer === 'save' || answer === 'discard' ? answer : 'cancel'
}
