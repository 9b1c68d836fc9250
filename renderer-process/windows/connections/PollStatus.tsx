/*
 * Shows how many students have answered and sends the requests to pause, resume or stop. Both
 * controls share one useSessionRequest: the name of the running request marks its own button as
 * loading and disables the other, so the two don't overlap. What is drawn comes from the
 * properties, while the check before a stop reads the shared session state, which may change while
 * the dialog is open.
 */
import { i18n } from '#common/shell/i18n.ts'
import type { SessionActivity } from '#common/shell/messages.ts'
import { ShellButton } from '../../components/ShellButton.tsx'
import { describeActivity } from '../../panels/class/describeActivity.ts'
import { dialogs } from '../../services/dialogs.ts'
import { system } from '../../services/system.ts'
import { readSessionState, SessionWindow } from '../session/SessionWindow.ts'
import { useSessionRequest } from '../session/useSessionRequest.ts'

/** How far the running poll or assessment has come, and its controls. Without one, only the way to the results. */
export function PollStatus({ activity, studentsCount }: { activity?: SessionActivity | null; studentsCount: number }) {
  const { running, run } = useSessionRequest<'pause' | 'stop'>()
  const texts = i18n.components.panels.ClassSession
  // Handed on without its object, like pauseActivity and resumeActivity below, so these methods
  // can't rely on being called on SessionWindow.
  const showResults = SessionWindow.toggleResultViewer
  if (!activity) {
    return (
      <div className="connection-row">
        <ShellButton style="full" icon="p-icon-poll" text={texts.resultsViewer} action={showResults} />
      </div>
    )
  }
  const responders = countResponders(activity)
  const isPaused = activity.status === 'PAUSED'
  const pauseText = isPaused ? texts.resume : texts.pause
  /** The strip has no room for the reason of a failure. */
  const press = async (name: 'pause' | 'stop', title: string, request: () => unknown) => {
    // A failed request comes back as a message instead of a rejection; nothing to tell means no
    // notification.
    const message = await run(name, request)
    if (message) await system.notify({ title, message })
  }
  return (
    <div className="connection-row">
      <div className="connection-progress">
        <strong className="ov-num">
          {responders}/{studentsCount}
        </strong>
        <progress aria-label={texts.answered} value={responders} max={studentsCount || 1} />
      </div>
      <ShellButton wrapperCls="mod-icon" icon="p-icon-poll" tooltip={texts.resultsViewer} action={showResults} />
      <ShellButton
        type={1}
        wrapperCls="mod-icon"
        icon={isPaused ? 'p-icon-play' : 'p-icon-pause'}
        tooltip={pauseText}
        isLoading={running === 'pause'}
        disabled={running === 'stop'}
        action={() => press('pause', pauseText, isPaused ? SessionWindow.resumeActivity : SessionWindow.pauseActivity)}
      />
      <ShellButton
        type={1}
        wrapperCls="mod-icon caution"
        icon="p-icon-stop"
        tooltip={texts.stop}
        isLoading={running === 'stop'}
        disabled={running === 'pause'}
        action={() => press('stop', texts.stop, async () => (await mayStop()) && SessionWindow.stopActivity())}
      />
    </div>
  )
}

/** Stopping an assessment can't be taken back, so it asks while students are still at work. */
async function mayStop(): Promise<boolean> {
  const session = readSessionState()
  const { assessmentToken, unrespondedUsers = {} } = session.sessionActivity ?? {}
  // A missing list counts as nobody at work, so such an assessment stops without a question, as a
  // poll does.
  if (!assessmentToken || Object.keys(unrespondedUsers).length === 0) return true
  const { stop, endSession } = i18n.components.panels.ClassSession
  // The order gives the answer its meaning: 0 is Cancel, 1 is Stop, and only 1 lets the stop go
  // on.
  const buttons = [endSession.cancelButton, stop]
  const button = await dialogs.message({ title: stop, message: describeActivity(session) ?? '', buttons, act: 0 })
  // It may have ended meanwhile, and something else may run.
  return button === 1 && readSessionState().sessionActivity?.assessmentToken === assessmentToken
}

function countResponders({ responses = [] }: SessionActivity): number {
  // Counts students, not responses: two from one student and one from another give 2. A response
  // that names nobody becomes an empty list, which flatMap drops.
  return new Set(responses.flatMap(({ from, userIdentifier }) => from ?? userIdentifier ?? [])).size
}
