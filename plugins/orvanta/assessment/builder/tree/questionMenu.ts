import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { MenuAction } from '#ui-kit/elements/buttons/ActionMenu.tsx'
import type { BuilderPage } from '../page/BuilderPage.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'

/** What can be done with a question. Properties are copied from the first of the `ticked` ones, and pasted onto all. */
export function questionMenu(
  page: BuilderPage,
  entry: QuestionListEntry,
  ticked: QuestionListEntry[] = [],
): MenuAction[] {
  const { store } = page
  const texts = lang.assessmentBuilder.menuItems
  const [first = entry, ...others] = ticked
  const properties: MenuAction[] = [
    { text: texts.copyProperties, run: () => store.copyQuestionProperties(first) },
    {
      text: texts.pasteProperties,
      disabled: !store.clipboard || [first, ...others].every(({ record }) => record.isProtected),
      run: () => store.pasteQuestionProperties([first, ...others]),
    },
    {
      text: texts.editProperties,
      disabled: entry.record.isProtected,
      run: () => page.show({ kind: 'questionProperties', entry }),
    },
  ]
  return [
    { text: texts.duplicate, run: () => store.duplicateNode(entry) },
    ...(DesktopBridge.isDesktopApp() ? [] : properties),
    { text: texts.moveUp, disabled: !store.canMove(entry, -1), run: () => store.moveNode(entry, -1) },
    { text: texts.moveDown, disabled: !store.canMove(entry, 1), run: () => store.moveNode(entry, 1) },
    {
      text: texts.delete,
      disabled: !store.isLBA && entry.section.questions.length < 2,
      run: () => page.show({ kind: 'delete', node: entry }),
    },
  ]
}
