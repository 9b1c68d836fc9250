/*
 * Chooses what fills a learner's page from the state in `stay.screen`. The primary display is a
 * card, a poll, an assessment or the waiting view, and the side panel holds the notes or the
 * question navigation. Both are observers, so a change of the screen redraws them, and what
 * happens in the assessment view goes back through the screen's methods. They share
 * `assessmentView`: the running view is put there on mounting, and the navigation uses it to go
 * back to a question.
 */
import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect } from 'react'
import { fetchAhead } from '#foundation/routing/Bundle.tsx'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { type AssessmentViewHandle, fetchPollView, learnerViews } from '../learnerViews.ts'
import { LearnerNotesPanel } from '../parts/LearnerNotesPanel.tsx'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'
import { Waiting } from './idleViews.tsx'
import type { LearnerClass } from './LearnerClass.ts'

/**
 * One function serves both the lazy component and the fetching ahead. A module is loaded only
 * once, so a card that comes later finds its code already there.
 */
const loadCardView = () => import('#lesson/stage/card/LearnerCardView.tsx')
const LearnerCardView = lazyPart(loadCardView)

interface DisplayProps {
  stay: LearnerClass
  assessmentView: RefObject<AssessmentViewHandle | undefined>
}

export const PrimaryDisplay = observer(function PrimaryDisplay({
  stay,
  assessmentView,
  onAssessmentFinish,
  onExit,
}: DisplayProps & { onAssessmentFinish(): void; onExit(): void }) {
  const { screen, place, communicator } = stay
  const { display } = screen
  const { PollView, AssessmentView } = learnerViews
  const { userId = '', userName, userToken } = LearnerSessionManager
  // On a weak network, what may come later would hold up what runs already.
  useEffect(() => {
    // Nothing is fetched ahead while the screen is loading. The effect runs again when that
    // changes, so the first display doesn't share the network with these two.
    if (screen.loading) return
    fetchAhead(loadCardView)
    fetchAhead(fetchPollView)
  }, [screen.loading])
  if (display.kind === 'CARD') {
    // The stamp serves as the question's id, so a card that is sent again arrives under a new one.
    // The learner's work is looked up and kept by the card itself.
    const { stamp, card } = display
    return (
      <LearnerCardView
        isShared
        wrapperCls="ov-learner__card"
        questionData={{ id: stamp, card }}
        work={stay.work.find(card)}
        onResponseDidChange={(worked) => stay.work.keep(card, worked)}
      />
    )
  }
  // A poll without a place falls through to the waiting view. The key gives another poll a fresh
  // view, so that nothing typed for the last one is carried over.
  if (display.kind === 'POLL' && place)
    return <PollView key={display.poll.id} {...{ place, userName }} poll={display.poll} />
  if (display.kind === 'ASSESSMENT') {
    // Another assessment token mounts a new view. Loaded details or a marked activity replace the
    // display object but keep the token, and so the view with its state.
    return (
      <AssessmentView
        key={display.assessment.assessmentToken}
        {...display.assessment}
        communicator={communicator}
        studentId={userId}
        studentName={userName}
        userToken={userToken}
        paused={screen.paused}
        onScriboraqActivitySkipped={(number) => screen.markScriboraqActivity(number, 'SKIPPED')}
        onScriboraqActivityAnswered={(number) => screen.markScriboraqActivity(number, 'ANSWERED')}
        onAssessmentFinish={onAssessmentFinish}
        onExit={onExit}
        onAssessmentEnd={stay.endAssessment}
        onDetailsDidLoad={(assessmentDetails) => screen.changeAssessment({ assessmentDetails })}
        onNavigationDidClick={() => screen.toggleCollapsible('NAVIGATION')}
        onDidMount={(view) => {
          assessmentView.current = view
        }}
        onWillUnmount={() => {
          // A handle left behind would let the side panel call a view that has gone.
          assessmentView.current = undefined
        }}
      />
    )
  }
  // Reached when nothing above was drawn. An empty place is better here than a waiting view that
  // gives way a moment later.
  if (screen.loading) return null
  return (
    <Waiting
      name={stay.place && userName}
      className={stay.place?.section.title}
      popup={display.kind === 'IDLE' ? display.popup : undefined}
      onClosePopup={() => screen.show({ kind: 'IDLE' })}
    />
  )
})

/**
 * The notes are looked at first and go with whatever display allows them; the navigation needs an
 * assessment.
 */
export const SidePanel = observer(function SidePanel({ stay: { screen, place }, assessmentView }: DisplayProps) {
  const { QuestionNavigation } = learnerViews
  if (screen.secondaryDisplay === 'NOTES') {
    // Without a place there is no section, and the learner then counts as not enrolled, even with
    // a user id.
    const sectionId = place?.section.id ?? null
    return (
      <LearnerNotesPanel
        sectionId={sectionId}
        studentEnrolled={Boolean(sectionId && LearnerSessionManager.userId)}
        onNotesDidHide={screen.closeCollapsible}
      />
    )
  }
  if (screen.display.kind !== 'ASSESSMENT') return null
  const { assessmentDetails, scriboraqActivities, sourceSystem, studentAssessmentToken } = screen.display.assessment
  // The details come in through `onDetailsDidLoad`. Until then an opened navigation draws nothing,
  // and it appears by itself once they are there.
  if (!assessmentDetails) return null
  const { leveled = false, showAnswerOnIncorrectResponse, showFeedback } = assessmentDetails
  return (
    <QuestionNavigation
      {...{ leveled, showAnswerOnIncorrectResponse, showFeedback }}
      {...{ scriboraqActivities, sourceSystem, studentAssessmentToken }}
      onCloseDidClick={screen.closeCollapsible}
      onReturnToQuestionDidClick={(question) => {
        // If no view is mounted, or it has no such method, the call is skipped and the panel
        // closes all the same.
        assessmentView.current?.returnToQuestion?.(question)
        screen.closeCollapsible()
      }}
    />
  )
})
