/*
 * Draws the presenter's controls for a class session and turns presses into calls on the session
 * manager or the page's own handlers. The manager's status decides whether a waiting text, a
 * notice or the controls appear; within the controls, a running activity swaps sharing and polling
 * for pausing and stopping. Actions go through one shared runner, which knows which of them is
 * under way, and buttons that would clash with it are disabled. The share and poll panels are only
 * chosen here: what is shown is worked out anew in each render from the choice, the active card
 * and the activity.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { Suspense, useEffect, useId, useState } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { useCover } from '#foundation/routing/useCover.ts'
import { LessonActiveCardStore, LessonEditStore, LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { Button, type ButtonProps } from '#ui-kit/elements/buttons/Button.tsx'
import { ToggleSwitch } from '#ui-kit/elements/ToggleSwitch.tsx'
import { usePanelFocus } from '#ui-kit/focus/takeFocus.ts'
import { SessionButtonWithModal } from '../open-class/SessionButtonWithModal.tsx'
import { fetchQuickPollPanel, pollViews } from '../pollViews.ts'
import type { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import type { Recipients } from '../session/manager/shareCard.ts'
import type { PollRequest } from '../session/manager/startActivity.ts'
import { studentEntrance } from '../session/studentEntrance.ts'
import { LessonSharePanel } from './LessonSharePanel.tsx'
import { NoSession } from './NoSession.tsx'
import { useSessionAction } from './useSessionAction.ts'
import { useStopping } from './useStopping.ts'

export interface SessionActions {
  /** Without groups and students the card goes to the whole class. */
  onShareCard(card: Card, groups?: Recipients['groups'], users?: Recipients['users']): Promise<unknown>
  /** Without a card the poll is asked about the active one. */
  onPollStart(request: PollRequest, card?: Card): Promise<unknown>
}

interface ConnectionPanelProps extends SessionActions {
  presenterSessionManager: PresenterSessionManager
  /**
   * Offered only while a question set runs; a single poll has no such button here.
   */
  onShowResultsViewer(): void
}

/**
 * The names under which actions are run, and by which the buttons find their marks. 'share' and
 * 'poll' are also the names of the two panels, and 'resume' serves both a paused activity and a
 * paused session.
 */
type Action = 'share' | 'poll' | 'questionSet' | 'pause' | 'resume' | 'stop'

/** The presenter's corner for the class session: its code, sending a card, and what runs. */
export const LessonConnectionPanel = observer(function LessonConnectionPanel(props: ConnectionPanelProps) {
  // A status other than these three leaves the corner empty but labelled. The controls exist only
  // while it is 'ready', so a chosen panel is forgotten when the session goes away.
  const manager = props.presenterSessionManager
  return (
    <aside className="ov-lesson-connection-panel" aria-label={lang.lessonPresenter.lessonConnectionPanel.title}>
      {manager.status === 'opening' && <p className="ov-muted">{lang.lessonPresenter.lessonConnectionPanel.opening}</p>}
      {manager.status === 'unavailable' && <NoSession manager={manager} />}
      {manager.status === 'ready' && <SessionControls {...props} />}
    </aside>
  )
})

const SessionControls = observer(function SessionControls(props: ConnectionPanelProps) {
  const { presenterSessionManager: manager, onShareCard, onPollStart, onShowResultsViewer } = props
  const { sessionCode, sectionInfo, sessionActivity, paused } = manager.state
  const { card, isSegmentCard, isStandAloneCard, isPollCard, hasAssessment } = LessonActiveCardStore
  const texts = lang.lessonPresenter.lessonConnectionPanel
  const { QuickPollPanel } = pollViews
  // The teacher's choice, which is not always what is seen. Use `shownPanel` for anything that
  // depends on a panel being open.
  const [panel, setPanel] = useState<'share' | 'poll'>()
  const { running, run, marks } = useSessionAction<Action>()
  const mayStop = useStopping(manager)
  const namesId = useId()
  // Fetches the poll panel ahead, so that a press on the poll button need not wait for it. A
  // failure is ignored at this point, and `void` keeps the promise from being returned to React,
  // which would take it for a cleanup.
  useEffect(() => void fetchQuickPollPanel().catch(() => undefined), [])
  // Sharing and polling both need an ordinary card. With no card, or with a segment or stand-alone
  // card, both buttons are disabled and an open panel disappears.
  const isShareable = Boolean(card) && !isSegmentCard && !isStandAloneCard
  const isRunning = manager.activityInProgress
  // Tells a running question set from a poll. It brings the assessment's name, the button for the
  // results and the narrower row of buttons.
  const isQuestionSet = Boolean(sessionActivity?.assessmentId)
  // Belongs to the lesson, not to the card. If it is missing, a press on the start button begins
  // nothing.
  const assessmentId = LessonEditStore.lesson?.assessment?.id
  // Derived instead of cleared, so that no effect is needed when the card changes or an activity
  // starts. If 'share' is chosen and the presenter moves on to a poll card, this becomes
  // `undefined` and the panel goes, since a poll card cannot be shared; 'poll' would stay open on
  // the same card.
  const shownPanel = isShareable && !isRunning && !(isPollCard && panel === 'share') ? panel : undefined
  // Shown only while nothing runs, and not at all if there is none. It is cut to fit, so the title
  // carries the full text.
  const entrance = studentEntrance()
  // Follows the panel that is shown, not the one chosen, as does the cover below; otherwise both
  // would act on a panel that is not on the page.
  const panelBox = usePanelFocus<HTMLDivElement>(shownPanel)
  useCover(Boolean(shownPanel), () => setPanel(undefined))

  // Shared by the switch and the text beside it, so a press on either does the same. The text is
  // also the switch's label, tied to it by `namesId`.
  const toggleNames = () => LessonSessionStore.setShowNames(!LessonSessionStore.showNames)
  // The panel closes before the work begins, so its controls cannot be used a second time while
  // the action runs. The promise goes back to the caller, which lets a panel wait for the outcome.
  const act = (name: Action, work: () => unknown) => {
    setPanel(undefined)
    return run(name, work)
  }
  // The order of the spreads counts: marks win over the look where both set the same prop, and the
  // handler comes last so that neither can replace it.
  const actionButton = (name: Action, work: () => unknown, look: ButtonProps) => (
    <Button {...look} {...marks(name)} onClick={() => act(name, work)} />
  )
  // A press on the chosen panel's button closes it, and a press on the other one switches over at
  // once. The look and `aria-expanded` follow what is really shown.
  const panelButton = (name: 'share' | 'poll', look: ButtonProps) => (
    <Button
      {...look}
      {...marks(name)}
      wrapperCls={clsx(shownPanel === name && 'showing-panel')}
      aria-expanded={shownPanel === name}
      onClick={() => setPanel(panel === name ? undefined : name)}
    />
  )
  // The pause button is built from this too, with its own icon and text, so both are blocked while
  // a stop is under way. The stop button has the opposite rule and waits for pausing and resuming.
  const resumeLook = { icon: 'p-icon-play', text: texts.resume, disabled: running === 'stop' }
  return (
    <>
      {!isRunning && entrance && (
        <small className="ov-lesson-connection-panel__address ov-cut" dir="ltr" title={entrance}>
          {entrance}
        </small>
      )}
      <div className="ov-lesson-connection-panel__class">
        <SessionButtonWithModal
          dimensionBase={35}
          hideConnectionsRightCol
          hideChangeClassButton
          showBadgeCount
          showMeta={false}
          showJoinClassBtn={false}
        />
        <p className="session-code">{sessionCode}</p>
      </div>
      {isRunning ? (
        <>
          {isQuestionSet && <b className="ov-cut">{manager.state.assessmentName}</b>}
          <p>
            {texts.responsesRemaining} <b className="ov-num">{manager.countUnresponded()}</b>
          </p>
          <div className={clsx('ov-lesson-connection-panel__actions', isQuestionSet && 'narrow-actions')}>
            {isQuestionSet && (
              <Button
                wrapperCls="mod-icon"
                icon="p-icon-bar-chart-o"
                tooltip={texts.results}
                onClick={onShowResultsViewer}
              />
            )}
            {manager.isActivityPaused()
              ? actionButton('resume', () => manager.resumeActivity(), resumeLook)
              : actionButton('pause', () => manager.pauseActivity(), {
                  ...resumeLook,
                  icon: 'p-icon-pause',
                  text: texts.pause,
                })}
            <Button
              {...marks('stop')}
              buttonType={1}
              wrapperCls="caution stop-poll-icon"
              icon="p-icon-stop"
              text={texts.stop}
              disabled={running === 'pause' || running === 'resume'}
              onClick={async () => {
                // Asked outside `act`, so that until the answer is there no action counts as
                // running. After a refusal nothing is called on the manager and everything stays
                // as it was.
                if (await mayStop()) await act('stop', () => manager.stopActivity())
              }}
            />
          </div>
        </>
      ) : (
        <div className="ov-lesson-connection-panel__actions">
          {panelButton('share', {
            icon: 'p-icon-share',
            text: lang.lessonPresenter.lessonSharePanel.shareCard,
            disabled: !isShareable || isPollCard || running === 'poll' || running === 'questionSet',
          })}
          {panelButton('poll', {
            icon: 'p-icon-poll',
            text: texts.poll,
            disabled: !isShareable || running === 'share',
          })}
        </div>
      )}
      {paused &&
        !isRunning &&
        actionButton('resume', () => manager.resumeSession(), { ...resumeLook, text: texts.resumeSession })}
      {isPollCard && (
        <div className="ov-lesson-connection-panel__names">
          {/* biome-ignore lint/a11y: the switch beside it is the control, and has the keys */}
          <span id={namesId} onClick={toggleNames}>
            {texts.showNames}
          </span>
          <ToggleSwitch
            name="showNames"
            ariaLabelledBy={namesId}
            checked={LessonSessionStore.showNames}
            onChange={toggleNames}
          />
        </div>
      )}
      {hasAssessment &&
        !isRunning &&
        !DesktopBridge.isDesktopApp() &&
        actionButton('questionSet', () => assessmentId && manager.startAssessment({ ...card }, assessmentId), {
          buttonType: 1,
          wrapperCls: 'start-poll',
          icon: 'p-icon-play-circle',
          text: texts.startAssessment,
          disabled: !manager.hasConnectedStudents(),
        })}
      {shownPanel && (
        // biome-ignore lint/a11y: no control; Escape closes it wherever the focus is in it
        <div
          ref={panelBox}
          className="ov-lesson-connection-panel__panel"
          tabIndex={-1}
          onKeyDown={({ key }) => key === 'Escape' && setPanel(undefined)}
        >
          {shownPanel === 'share' && (
            <>
              <LessonSharePanel
                roster={sectionInfo?.roster ?? []}
                grouping={sectionInfo?.grouping ?? []}
                connectedStudents={manager.getConnectedStudents()}
                onShareTo={(groups, users) => act('share', () => onShareCard(card!, groups, users))}
              />
              <i hidden ref={bringIntoView} />
            </>
          )}
          {shownPanel === 'poll' && (
            <Suspense>
              <QuickPollPanel
                wrapperCls={isPollCard ? 'poll-card' : undefined}
                onStartPoll={(request) => act('poll', () => onPollStart(request))}
              />
              <i hidden ref={bringIntoView} />
            </Suspense>
          )}
        </div>
      )}
    </>
  )
})

/** Drawn with a panel's content. A low page has scrolled to the button, and the panel opens above that. */
function bringIntoView(mark: HTMLElement | null): void {
  // React also calls this with `null` when the mark goes away, hence the optional steps. As one
  // function outside the component it is called when the mark appears, not at each render; an
  // inline one would scroll the page again and again. 'nearest' moves it no further than needed,
  // and not at all if the panel is in view.
  mark?.closest('.ov-lesson-connection-panel__panel')?.scrollIntoView({ block: 'nearest' })
}
