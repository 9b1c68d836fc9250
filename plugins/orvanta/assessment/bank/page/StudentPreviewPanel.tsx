/*
 * Shows one entry of the bank in the learner's view, with input turned off, inside a panel that
 * can be closed. A question passes through getPendingChanges on its way to LearnerQuestionView; an
 * entry that is not a question gives the empty state instead.
 */
import { useMemo, useState } from 'react'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LearnerQuestionView } from '#question-types/registry/LearnerQuestionView.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { getPendingChanges } from '../detail/editedQuestion.ts'
import { type BankItem, isQuestion } from './ItemBankManager.ts'

export interface StudentPreviewPanelProps {
  entity: BankItem
  onExitPreview: () => unknown
}

/** The question on the stage as a student will see it. Nothing can be answered. */
export function StudentPreviewPanel({ entity, onExitPreview }: StudentPreviewPanelProps) {
  const { headerTxt, emptyTitle, emptyBodyMsg } = lang.assessment.studentPreviewPanel
  // Held by the panel and not by the keyed view below, so an open passage stays open when another
  // question is chosen.
  const [showPassage, setShowPassage] = useState(false)
  // Computed again only when entity is another object; a change made inside the same object would
  // not show.
  const question = useMemo(() => (isQuestion(entity) ? getPendingChanges(entity) : undefined), [entity])
  // The question's id serves as the key, so another question mounts a fresh view and takes over no
  // state from the one before.
  return (
    <aside className="panel-container builder-panel builder-preview-panel" aria-label={headerTxt}>
      <div className="panel-header">
        <h2 className="panel-header-title">{headerTxt}</h2>
        <Button buttonType={3} icon="p-icon-times" tooltip={lang.assessment.close} action={() => onExitPreview()} />
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and holds nothing that takes the focus */}
      <div className="panel-body" tabIndex={0}>
        <div className="panel-body-inner">
          {question ? (
            <LearnerQuestionView
              key={question.id}
              inputEnabled={false}
              mode={CONSTANTS.LEARNER.ASSESSMENT_MODE.PREVIEW}
              questionMode={CONSTANTS.QUESTION_SET_MODE.ASSESSMENT}
              questionData={question}
              showPassage={showPassage}
              onPassageDidClick={() => setShowPassage(!showPassage)}
            />
          ) : (
            <EmptyState wrapperCls="p-icon-preview" title={emptyTitle} description={emptyBodyMsg} />
          )}
        </div>
      </div>
    </aside>
  )
}
