import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ask } from '#ui-kit/modals/ask.tsx'

/** At a shared tablet the next child may have the same name, and would go on with the other one's drawing. */
export async function askWho(name: string): Promise<'same' | 'new' | undefined> {
  const { backTitle, backNote, isBack, isNew } = lang.learner.join
  const answers = [
    { id: 'new', text: isNew },
    { id: 'same', text: isBack, buttonType: 1 as const },
  ]
  const { answer } = ask({ title: stringFormat(backTitle, name), body: stringFormat(backNote, name), answers })
  return ((await answer) ?? undefined) as 'same' | 'new' | undefined
}
