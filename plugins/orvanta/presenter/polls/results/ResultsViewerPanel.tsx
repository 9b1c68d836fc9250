/*
 * Shows results inside a presenter's panel and picks between two views once, when it is first
 * rendered. An assessment gets a header with a close button above its results, while polls go to a
 * module that also receives the closing and adding callbacks. As an observer, the panel renders
 * again when the session state it reads changes, so the running activity passed to the polls stays
 * current. A card picked from the poll results goes back out through the manager's onCardEvent,
 * and the outcome is told in a notice.
 */
import { observer } from 'mobx-react-lite'
import { Suspense, useState } from 'react'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { pollViews } from '../../pollViews.ts'
import type { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { toOwnCard } from '../card/model/bubbleCard.ts'
import { IconButton } from '../IconButton.tsx'
import { PollResultsModule } from './PollResultsModule.tsx'

export interface ResultsViewerPanelProps {
  /**
   * Also the stem of the inner class names: "x" gives "x-header" and "x-inner".
   */
  wrapperCls?: string
  presenterSessionManager: PresenterSessionManager
  /** An added card goes after the first. */
  activeCards?: Card[]
  onClose?: () => unknown
}

/** The results of what the session runs. It shows an assessment's if one is delivered when it opens, else the polls'. */
export const ResultsViewerPanel = observer(function ResultsViewerPanel(props: ResultsViewerPanelProps) {
  const { wrapperCls = 'results-viewer-ctr', presenterSessionManager: manager, activeCards = [], onClose } = props
  const { sessionActivity, assessmentToken, lessonId, sectionId } = manager.sessionState
  // The state keeps only its first value. An assessment that is delivered or ends later doesn't
  // swap the view while the panel stays mounted.
  const [hasAssessment] = useState(Boolean(sessionActivity?.assessmentToken || assessmentToken))
  const { AssessmentResults } = pollViews
  const { onCardEvent } = manager.params
  const [active] = activeCards

  const addCard = async (card: NewCard) => {
    // An active card with ordinal 3 gives index 4. Without an ordinal the index is 1.
    const place = { index: (active?.ordinal ?? 0) + 1, parentId: active?.segment?.id }
    try {
      await onCardEvent?.({
        type: CARD_EVENT.ADD,
        data: { cardType: CARD_TYPE.TEACHER, card: toOwnCard(card), ...place },
      })
      showNotice({ type: 'success', text: lang.presenter.pollresults.added })
    } catch (reason) {
      // A refused or failed adding ends here, so the caller's promise still resolves and no
      // success notice appears.
      showRefusal(reason)
    }
  }
  return (
    <div className={`ov-results-viewer ${wrapperCls}`}>
      {hasAssessment && (
        <div className={`${wrapperCls}-header`}>
          <IconButton
            look="button-secondary remove p-icon-times"
            label={lang.elementModal.closeLabel}
            onClick={() => onClose?.()}
          />
        </div>
      )}
      <div className={`${wrapperCls}-inner`}>
        {hasAssessment ? (
          <Suspense>
            <AssessmentResults presenterSessionManager={manager} />
          </Suspense>
        ) : (
          <PollResultsModule
            {...{ lessonId, sectionId }}
            activeItem={sessionActivity}
            historyExpanded={!sessionActivity}
            onAddCard={onCardEvent && active ? addCard : undefined}
            onHide={onClose}
          />
        )}
      </div>
    </div>
  )
})

export default ResultsViewerPanel
