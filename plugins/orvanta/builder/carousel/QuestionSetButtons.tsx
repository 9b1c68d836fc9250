/*
 * Shows the controls that start, pause, resume and stop a card's question set, choosing them from
 * the shared session settings and passing each click to the host as an action name.
 */
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { CardViewProps } from './cardViews.tsx'

/** Starts and steers the questions of a card while the lesson is presented. */
export function QuestionSetButtons({ item, host, settings, selected }: CardViewProps) {
  const { enableLBAOption, activeLBASectionId: activeId, sessionActivityStatus: status } = settings
  // Without the Boolean check, a card with no section would match a missing active id, as
  // undefined equals undefined.
  const isRunningHere = Boolean(activeId) && activeId === item.assessmentSection?.id
  if (!item.activityCount || !((selected && enableLBAOption) || isRunningHere)) return null

  const texts = lang.lesson.presenter
  const isPaused = status === CONSTANTS.POLL_STATUS.PAUSED
  // With an active id, a paused status gives RESUME and STOP, and any other status PAUSE and STOP.
  const buttons = [
    ['RESUME', 'play', texts.resumeAssessment, isPaused],
    ['PAUSE', 'pause', texts.pauseAssessment, activeId && status && !isPaused],
    ['STOP', 'stop', texts.stopAssessment, activeId],
    ['START', 'play', texts.startQuestionSet, !activeId],
  ] as const
  return (
    <div className="lba-option">
      {buttons.map(
        ([action, icon, text, isShown]) =>
          isShown && (
            <button
              key={action}
              type="button"
              className={`button button-secondary button-lba p-icon-${icon}`}
              title={text}
              onClick={() => host.handleLBADidClick(item, action)}
            >
              <span className="ov-cut">{text}</span>
            </button>
          ),
      )}
    </div>
  )
}
