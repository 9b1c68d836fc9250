import { lang } from '#foundation/locale/lang.ts'
import { ask } from '#ui-kit/modals/ask.tsx'

/** Whether the teacher means it. The focus begins on Cancel. */
export async function confirmDeleting({ title, body }: { title: string; body: string }): Promise<boolean> {
  const answers = [
    { id: 'keep', text: lang.elementModal.cancelLabel },
    { id: 'delete', text: lang.bank.actions.delete, buttonType: 1 as const, wrapperCls: 'caution' },
  ]
  return (await ask({ title, body, answers, defaultAnswer: 'keep' }).answer) === 'delete'
}
