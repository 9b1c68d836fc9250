/*
 * Shows one assessment run as a full page: the player view with the footer inside it, and the
 * question list in a dialog beside it. The store holds the run, and its state decides which
 * buttons appear and which are disabled, while the buttons call straight back into its methods.
 * Only whether the dialog is open is kept here.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'
import type { PlayerSetting } from './AssessmentPlayerStore.ts'
import { LearnerAssessmentFooter } from './LearnerAssessmentFooter.tsx'
import { LearnerQuestionNavigation } from './LearnerQuestionNavigation.tsx'
import { PlayerView } from './PlayerView.tsx'
import { playerButtons } from './playerButtons.ts'
import { usePlayerStore } from './usePlayerStore.ts'

interface LearnerAssessmentProps extends PlayerSetting {
  /** The student leaves, and the assessment stays open. */
  onExit: () => unknown
}

/** The player as a page of its own, with its footer and its question list in a dialog. */
export const LearnerAssessment = observer(function LearnerAssessment({ onExit, ...setting }: LearnerAssessmentProps) {
  // `onExit` is split off above, so the store gets the settings alone and leaving is left to the
  // view.
  const store = usePlayerStore(setting)
  // Running out of time hides the dialog without resetting this, so it shows again if the school
  // takes the time-out back.
  const [isNavigating, setNavigating] = useState(false)
  if (!store) return null
  const { assessmentDetails, studentAssessmentToken, work } = store
  // Also runs after a jump to a question. The store reports a refusal itself and its promise still
  // resolves, so the dialog closes then too.
  const close = () => setNavigating(false)
  return (
    <main className="ov-player-page">
      <PlayerView store={store} finishText={lang.learnerSummary.navigationMessagePart3} onExit={onExit}>
        <LearnerAssessmentFooter
          {...playerButtons(store)}
          isFlagged={store.isFlagged}
          disableSubmit={!store.canSubmit}
          disableAll={store.loading}
          isSending={work === 'SUBMIT'}
          isSkipping={work === 'SKIP'}
          onNavigate={() => setNavigating(true)}
          onFlag={store.flagQuestion}
          onSkip={store.skipQuestion}
          onSubmit={store.submitAnswer}
          onNext={store.gotoNextQuestion}
          onFinish={store.finishAssessment}
        />
      </PlayerView>
      <OVAriaModal
        active={isNavigating && !store.timeIsUp}
        titleText={lang.learnerNavigation.title}
        wrapperCls="ov-player-navigation"
        onExit={close}
      >
        <LearnerQuestionNavigation
          {...assessmentDetails}
          studentAssessmentToken={studentAssessmentToken}
          onCloseDidClick={close}
          onReturnToQuestionDidClick={(id) => store.gotoQuestionById(id).then(close)}
        />
      </OVAriaModal>
    </main>
  )
})
