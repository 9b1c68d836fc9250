import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { MenuAction } from '#ui-kit/elements/buttons/ActionMenu.tsx'
import type { BuilderPage } from '../page/BuilderPage.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'

/**
 * What can be done with a question, or with those that are `ticked`. Properties are copied from the first of them and
 * pasted onto all; what can be done only with one isn't offered for several.
 */
export function questionMenu(
  page: BuilderPage,
  current: QuestionListEntry,
  ticked: QuestionListEntry[] = [],
): MenuAction[] {
  const { store } = page
  const texts = lang.assessmentBuilder.menuItems
  const [entry = current, ...others] = ticked
  const all = [entry, ...others]
  const isOne = all.length === 1
  const properties: MenuAction[] = [
    {
      text: texts.copyProperties,
      disabled: entry.isUntouched,
      run: () => store.copyQuestionProperties(entry),
    },
    {
      text: texts.pasteProperties,
      disabled: !store.clipboard || all.every(({ record }) => record.isProtected),
      run: () => store.pasteQuestionProperties(all),
    },
    {
      text: texts.editProperties,
      disabled: !isOne || entry.record.isProtected,
      run: () => page.show({ kind: 'questionProperties', entry }),
    },
  ]
  return [
    { text: texts.duplicate, disabled: !isOne || entry.isUntouched, run: () => store.duplicateNode(entry) },
    ...(DesktopBridge.isDesktopApp() ? [] : properties),
    { text: texts.moveUp, disabled: !isOne || !store.canMove(entry, -1), run: () => store.moveNode(entry, -1) },
    { text: texts.moveDown, disabled: !isOne || !store.canMove(entry, 1), run: () => store.moveNode(entry, 1) },
    {
      text: texts.delete,
      disabled: isOne && !store.isLBA && entry.section.questions.length < 2,
      run: () => page.show({ kind: 'delete', nodes: all }),
    },
  ]
}
