import { Button } from '#ui-kit/elements/buttons/Button.tsx'

export interface SectionFooterProps {
  disableImport?: boolean
  onAddQuestionDidClick: () => unknown
  onImportQuestionsDidClick: () => unknown
}

export function SectionFooter({ disableImport, onAddQuestionDidClick, onImportQuestionsDidClick }: SectionFooterProps) {
  return (
    <>
      <div className="section-footer">
        <Button text="Question" icon="p-icon-plus" action={onAddQuestionDidClick} />
        <Button
          text="Import"
          icon="p-icon-arrow-circle-o-down"
          disabled={disableImport}
          action={onImportQuestionsDidClick}
        />
      </div>
      <div className="section-gap" />
    </>
  )
}
