/*
 * Draws the presenter's small screen from the last active card and the class session. The session
 * counts only while its manager is ready: the buttons that need one are disabled without it,
 * whereas stepping through the cards goes to the card handler and works regardless. A poll card
 * with a session gives the card's place to its results and takes away the share button. Session
 * actions and pictures go through one runner, which is given the name of the button that started
 * them.
 */
import { observer } from 'mobx-react-lite'
import { type ChangeEvent, Suspense, useRef } from 'react'
import { PageMark } from '#foundation/components/PageMark.tsx'
import { CameraService } from '#foundation/hosts/CameraService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { EditHandler } from '#lesson/commands/sendEdit.ts'
import { CARD_NAVIGATION } from '#lesson/model/actions/runtime.ts'
import { isPollCard, isSegmentCard } from '#lesson/model/cardKinds.ts'
import { findCardIndex } from '#lesson/model/findCardById.ts'
import { findCardToNavigateTo } from '#lesson/model/findCardToNavigateTo.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { CardStage } from '#lesson/stage/card/CardStage.tsx'
import { CARD_VIEW_MODE } from '#lesson/stage/card/modes.ts'
import { Button, type ButtonProps } from '#ui-kit/elements/buttons/Button.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { readPhoto } from '#ui-kit/legacy/camera/photos.ts'
import { pollViews } from '../pollViews.ts'
import type { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import { Reconnecting } from '../session/Reconnecting.tsx'
import { addPictureCard } from './addPictureCard.ts'
import type { SessionActions } from './LessonConnectionPanel.tsx'
import { NoSession } from './NoSession.tsx'
import { selectCard } from './navigate.ts'
import { useSessionAction } from './useSessionAction.ts'
import { useStopping } from './useStopping.ts'

interface MobileControlsProps extends Pick<SessionActions, 'onShareCard'> {
  /**
   * The counter, the step buttons and the first card to fall back on come from here.
   */
  lesson: Lesson
  /** The last one is the current card. */
  activeCards?: Card[]
  /**
   * Without one the page still steps through cards and adds pictures; what needs a session stays
   * disabled.
   */
  presenterSessionManager?: PresenterSessionManager
  /**
   * Gets the card steps as well as the picture that is added as a card.
   */
  onCardEvent: EditHandler
  onExit(): unknown
}

/**
 * Starting and stopping share 'activity', as only one of these two buttons is drawn at a time.
 */
type Action = 'share' | 'pause' | 'activity' | 'picture'

/** The presenter on a phone: a remote control for the board, which follows the card that is chosen here. */
export const PresenterMobileControls = observer(function PresenterMobileControls(props: MobileControlsProps) {
  const { lesson, activeCards = [], presenterSessionManager: manager, onCardEvent, onShareCard, onExit } = props
  // On a key that both have, the text of "remote" wins, since it is spread last.
  const texts = { ...lang.lessonPresenter.lessonConnectionPanel, ...lang.lessonPresenter.remote }
  const { run, marks } = useSessionAction<Action>()
  const { PollCardResults } = pollViews
  const mayStop = useStopping(manager)
  const fileInput = useRef<HTMLInputElement>(null)
  // Undefined only when no card is active and the lesson has none, which is why later lines ask
  // for card?.id.
  const card = activeCards.at(-1) ?? lesson.cards[0]
  // Segment cards are never counted. A passed card isn't either, unless it is the current one, so
  // that the card on show has a place in the count.
  const isCounted = (one: Card) => !isSegmentCard(one) && (one === card || !LessonSessionStore.isPassed(one))
  const count = (cards: Card[]) => cards.filter(isCounted).length
  // Both numbers use the same filter. With a segment A followed by cards 1, 2 and 3, none of them
  // passed, card 2 has index 2: the slice holds A, 1 and 2, which makes "2 / 3". On A itself it
  // reads "0 / 3".
  const position = `${count(lesson.cards.slice(0, findCardIndex(lesson, card?.id) + 1))} / ${count(lesson.cards)}`
  // Everything below asks for this and not for the manager, so a session that is opening or
  // unavailable counts as none.
  const session = manager?.status === 'ready' ? manager : undefined
  // Its answers need the room. Those of the next class belong to a session that this page isn't in.
  const showsAnswers = session && isPollCard(card)
  // True only with a ready session, so the stop button gives way to the share button as soon as
  // the session is lost.
  const isRunning = Boolean(session?.activityInProgress)
  const isQuestionSet = isRunning && Boolean(session?.state.sessionActivity?.assessmentId)
  // A running activity has a pause state of its own; the session's flag counts only between
  // activities. The pause button turns this one value around in both cases.
  const isPaused = isRunning ? session?.isActivityPaused() : session?.state.paused

  // The target is found anew on each drawing, with the same test for passed cards as the counter.
  // Without a target the button is disabled, so the click can rely on there being one.
  const stepButton = (type: string, look: ButtonProps) => {
    const target = findCardToNavigateTo(lesson, card?.id, { type }, LessonSessionStore.isPassed)
    return (
      <Button
        {...look}
        repeats
        mod={showsAnswers ? undefined : 'stacked'}
        disabled={!target}
        onClick={() => selectCard(onCardEvent, target!)}
      />
    )
  }
  // Disabled without a session, whatever the look says, so the work is never called with
  // undefined. The look can only add a further reason, as sharing does for a segment card.
  const actionButton = (name: Action, work: (session: PresenterSessionManager) => unknown, look: ButtonProps) => (
    <Button
      {...look}
      {...marks(name)}
      disabled={!session || look.disabled}
      onClick={() => run(name, () => work(session!))}
    />
  )
  // Taking the picture is part of the action, so the button's marks cover the wait for the camera
  // or the file as well as the adding.
  const addPicture = (take: () => Promise<string | undefined>) =>
    run('picture', async () => {
      const picture = await take()
      // An empty result, such as the '' that stands for a failed or cancelled camera, ends the
      // action quietly without a new card.
      if (picture) await addPictureCard(onCardEvent, lesson, card, picture)
    })
  // Over plain http a page gets no camera, but the chooser of files offers one.
  const handlePictureClick = () =>
    CameraService.hasNativeUI()
      ? addPicture(() => CameraService.takePicture().catch(() => ''))
      : fileInput.current?.click()
  const handleFileChange = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // Copied before the input is cleared, because clearing it empties the live list of files too.
    const files = [...(target.files ?? [])]
    // Without this, choosing the same file a second time would fire no change event.
    target.value = ''
    // Unlike the camera, a file that can't be read rejects, with a text in the teacher's language
    // as the reason in place of the technical error.
    void addPicture(() => readPhoto({ target: { files } }).catch(() => Promise.reject(texts.noPicture)))
  }
  // The small card is inert, so taps and focus pass it by and only the buttons steer. The results
  // are keyed by card, so another poll card starts with a fresh view instead of the state of the
  // one before.
  return (
    <main className="ov-presenter-remote">
      <PageMark name="shows-class" />
      <header>
        <Button buttonType={3} text={lang.core.header.exit} onClick={onExit} />
        <h1 className="ov-cut ov-grow">{lesson.name}</h1>
        <span className="session-code">{session?.state.sessionCode}</span>
      </header>
      {showsAnswers ? (
        <div className="ov-presenter-remote__poll">
          <Suspense fallback={<LoadingSpinner />}>
            <PollCardResults key={card!.id} card={card!} activity={session.state.sessionActivity} />
          </Suspense>
        </div>
      ) : (
        <div className="ov-presenter-remote__card" inert>
          <CardStage readOnly mode={CARD_VIEW_MODE.PRESENTER_THUMB} cards={[card]} padding={8} />
        </div>
      )}
      <div className="ov-presenter-remote__controls">
        <p role="status">
          <b className="ov-num" dir="ltr">
            {position}
          </b>
          {session && !isRunning && `${texts.students} ${session.getConnectedStudents().length}`}
          {isRunning && `${texts.responsesRemaining} ${session?.countUnresponded()}`}
        </p>
        {isQuestionSet && <b className="ov-cut mod-wide">{session?.state.assessmentName}</b>}
        {manager?.status === 'unavailable' && <NoSession manager={manager} />}
        {stepButton(CARD_NAVIGATION.PREV, { icon: 'p-icon-arrow-left', text: texts.previous })}
        {stepButton(CARD_NAVIGATION.NEXT, { icon: 'p-icon-arrow-right', text: texts.next })}
        {actionButton('pause', (one) => (isPaused ? one.resumeSession() : one.pauseSession()), {
          icon: isPaused ? 'p-icon-play' : 'p-icon-pause',
          text: isPaused ? texts.resume : texts.pause,
        })}
        <Button
          {...marks('picture')}
          wrapperCls="camera"
          icon="p-icon-camera"
          text={texts.picture}
          onClick={handlePictureClick}
        />
        <input ref={fileInput} type="file" accept="image/*" hidden onChange={handleFileChange} />
        {!isRunning &&
          lesson.assessment?.id &&
          actionButton('activity', (one) => one.startAssessment(), {
            wrapperCls: 'mod-wide',
            icon: 'p-icon-play-circle',
            text: texts.startAssessment,
          })}
        {isRunning ? (
          <Button
            {...marks('activity')}
            buttonType={1}
            wrapperCls="mod-wide caution"
            icon="p-icon-stop"
            text={texts.stop}
            disabled={!session}
            onClick={async () => {
              // Asked outside the runner, so the button isn't marked as busy while the question is
              // open. Without consent nothing is sent and the activity goes on.
              if (await mayStop()) await run('activity', () => session?.stopActivity())
            }}
          />
        ) : (
          !showsAnswers &&
          actionButton('share', () => onShareCard(card!), {
            buttonType: 1,
            wrapperCls: 'mod-wide',
            icon: 'p-icon-share',
            text: lang.lessonPresenter.lessonSharePanel.shareCard,
            disabled: !card || isSegmentCard(card),
          })
        )}
      </div>
      <Reconnecting />
    </main>
  )
})
