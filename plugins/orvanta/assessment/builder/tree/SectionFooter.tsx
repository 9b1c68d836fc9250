/*
 * Draws the two buttons that end a section, with a gap below them. It knows nothing of the section
 * itself: what is added or imported, and where, is up to the callbacks.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

export interface SectionFooterProps {
  /**
   * Affects the import button alone; when left out, that button is enabled.
   */
  disableImport?: boolean
  onAddQuestionDidClick: () => unknown
  onImportQuestionsDidClick: () => unknown
}

export function SectionFooter({ disableImport, onAddQuestionDidClick, onImportQuestionsDidClick }: SectionFooterProps) {
  const { addQuestion, importQuestions } = lang.assessmentBuilder.builderSummary
  return (
    <>
      <div className="section-footer">
        <Button text={addQuestion} icon="p-icon-plus" action={onAddQuestionDidClick} />
        <Button
          text={importQuestions}
          icon="p-icon-arrow-circle-o-down"
          disabled={disableImport}
          action={onImportQuestionsDidClick}
        />
      </div>
      <div className="section-gap" />
    </>
  )
}
