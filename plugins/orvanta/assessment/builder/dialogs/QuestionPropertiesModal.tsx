/*
 * Edits one question's general fields and its standards in a dialog. Both tabs feed one set of
 * pending changes, which goes to the store together with the entry only when the dialog saves.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { Question } from '../../model/Question.ts'
import { filledSlots } from '../../questions/taxonomySlots.ts'
import { type QuestionFormData, QuestionPropertiesForm } from '../../views/QuestionPropertiesForm.tsx'
import type { AssessmentBuilderStore } from '../store/AssessmentBuilderStore.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'
import { PropertiesDialog, useChanges } from './PropertiesDialog.tsx'
import { standardsTab } from './standardsTab.tsx'

interface QuestionPropertiesModalProps {
  store: AssessmentBuilderStore
  entry: QuestionListEntry
  onModalExit: () => unknown
}

export function QuestionPropertiesModal({ store, entry, onModalExit }: QuestionPropertiesModalProps) {
  const { questionPropertiesModal, propertiesPanel } = lang.assessmentBuilder
  const [changes, change, hasChanges] = useChanges<Question>()
  // The form's names differ from the record's: its education levels are also set as gradeLevels,
  // and its taxonomy slots pass through filledSlots first.
  const handleDataChange = (data: QuestionFormData) =>
    change({ ...data, gradeLevels: data.educationLevels, taxonomyCategories: filledSlots(data.taxonomyCategories) })
  // The form starts from the record alone, while the standards tab is given the record with the
  // pending changes laid over it.
  const form = <QuestionPropertiesForm questionData={entry.record} onDataChange={handleDataChange} />
  return (
    <PropertiesDialog
      title={questionPropertiesModal.title}
      tabs={[
        { id: 'general', title: propertiesPanel.tabs.general, content: form },
        standardsTab({ ...entry.record, ...changes }, change),
      ]}
      hasChanges={hasChanges}
      onSave={() => store.changeQuestion(entry, changes)}
      onModalExit={onModalExit}
    />
  )
}
