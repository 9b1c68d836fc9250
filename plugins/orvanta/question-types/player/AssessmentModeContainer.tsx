/*
 * Connects the assessment player to the learner's class page. The props' callbacks are given to
 * the store, whose ending decides which of them the page hears. In return the page receives
 * functions for leaving and for going to a question. Pause and end arrive as props and are passed
 * on to the store by an effect, while the toolbar's actions call the store directly.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useEffectEvent } from 'react'
import type { LearnerAssessmentProps } from '#classes/learner/learnerViews.ts'
import { isSureToLeave } from '#classes/learner/page/isSureToLeave.ts'
import { LearnerQuestionToolbar, type QuestionAction } from '#classes/learner/parts/LearnerQuestionToolbar.tsx'
import { LearnerSessionManager } from '#classes/learner/session/LearnerSessionManager.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import type { AssessmentPlayerStore } from './AssessmentPlayerStore.ts'
import { PlayerView } from './PlayerView.tsx'
import { playerButtons } from './playerButtons.ts'
import { usePlayerStore } from './usePlayerStore.ts'

/** The player on the learner's class page, which covers it during a pause and holds its question list. */
const AssessmentModeContainer = observer(function AssessmentModeContainer(props: LearnerAssessmentProps) {
  const { paused, isOver, onNavigationDidClick } = props
  const store = usePlayerStore({
    ...props,
    onActivityAnswered: props.onScriboraqActivityAnswered,
    onActivitySkipped: props.onScriboraqActivitySkipped,
    onAssessmentDetailsLoaded: props.onDetailsDidLoad,
    // A stopped assessment reports true and any other early ending, such as 'TIME_IS_UP', false.
    // The notice is left out after a summary, which has already shown the student the end.
    onAssessmentFinish: (ending, hadSummary) => {
      if (ending !== 'COMPLETED') return props.onAssessmentEnd(ending === 'STOPPED')
      if (!hadSummary) showNotice({ type: 'success', text: lang.assignment.responder.submitSuccess })
      props.onAssessmentFinish()
    },
  })
  const exit = async () => {
    // What was begun is handed in, even if the player has gone.
    const isOpen = () => !store?.ending && !store?.timeIsUp
    if (!isOpen()) props.onAssessmentFinish()
    else if (await isSureToLeave('assessment', isOpen)) props.onExit()
  }
  // As an effect event it reads the latest props without making them dependencies, so the page is
  // introduced once per store and not at each render. The returned `onWillUnmount` becomes the
  // effect's cleanup.
  const introduce = useEffectEvent((shown: AssessmentPlayerStore) => {
    props.onDidMount({ exit, returnToQuestion: shown.gotoQuestionById })
    return props.onWillUnmount
  })
  useEffect(() => store && introduce(store), [store])
  // Nothing is asked during a pause. When it ends, the effect runs again and catches up, with
  // `timeOut` if the assessment ended meanwhile.
  useEffect(() => {
    if (!paused) void (isOver ? store?.timeOut() : store?.refresh())
  }, [store, paused, isOver])
  if (!store) return null

  const { showFinish, ...buttons } = playerButtons(store)
  const isBusy = store.loading
  const actions: Record<QuestionAction, () => unknown> = {
    SUBMIT: store.submitAnswer,
    SKIP: store.skipQuestion,
    NEXT: store.gotoNextQuestion,
    FLAG: store.flagQuestion,
    NAVIGATE: onNavigationDidClick,
    FINISH: store.finishAssessment,
    EXIT: store.finishAssessment,
  }
  // On a summary without a way back to the questions, Exit takes the place of Finish; both run
  // `finishAssessment`.
  const isExit = store.showSummary && !store.assessmentDetails.allowNavigateQuestionSet
  return (
    <PlayerView
      {...{ store, paused }}
      learnerName={LearnerSessionManager.userName}
      finishText={lang.assessmentlearner.buttons.finish}
      onExit={exit}
    >
      <LearnerQuestionToolbar
        {...buttons}
        {...{ disableNavigate: isBusy, disableFlag: isBusy, disableSkip: isBusy, disableNext: isBusy }}
        disableSubmit={!store.canSubmit}
        showFinish={showFinish && !isExit}
        showExit={isExit}
        questionFlagged={store.isFlagged}
        onActionDidClick={(action) => actions[action]()}
      />
    </PlayerView>
  )
})

export default AssessmentModeContainer
