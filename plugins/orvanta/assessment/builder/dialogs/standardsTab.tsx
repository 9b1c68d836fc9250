/*
 * Builds the tab in which a record's learning standards are picked, for dialogs to put among their
 * own. Missing standards show as an empty list, and each choice reports the whole new list through
 * onChange.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { TabbedPanel } from '#ui-kit/elements/tabs/TabbedPanels.tsx'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import type { Catalogued } from '../../model/Question.ts'

export function standardsTab(
  { learningStandardItems = [] }: Catalogued,
  onChange: (fields: Catalogued) => void,
): TabbedPanel {
  const title = lang.assessmentBuilder.propertiesPanel.tabs.standards
  return {
    id: 'standards',
    title,
    content: (
      <StandardsPicker
        aria-label={title}
        value={learningStandardItems}
        onChange={(chosen) => onChange({ learningStandardItems: chosen })}
      />
    ),
  }
}
