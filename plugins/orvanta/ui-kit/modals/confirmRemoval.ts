import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ask } from './ask.tsx'

/** Asks before something is taken away for good. The focus begins on "Cancel". */
export async function confirmRemoval(
  title: string,
  body: ReactNode,
  act = lang.elementModal.deleteLabel,
): Promise<boolean> {
  const answers = [
    { id: 'no', text: lang.elementModal.cancelLabel },
    { id: 'yes', text: act, buttonType: 1 as const, wrapperCls: 'caution' },
  ]
  return (await ask({ title, body, answers, defaultAnswer: 'no' }).answer) === 'yes'
}
