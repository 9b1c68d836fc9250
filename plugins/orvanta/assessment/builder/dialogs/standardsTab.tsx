import { lang } from '#foundation/locale/lang.ts'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import type { Catalogued } from '../../model/Question.ts'
import type { DialogTab } from './PropertiesDialog.tsx'

export function standardsTab(
  { learningStandardItems = [] }: Catalogued,
  onChange: (fields: Catalogued) => void,
): DialogTab {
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
