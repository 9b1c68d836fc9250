/*
 * Draws the strip from the shared session state and keeps its window as high as its content.
 * useSession supplies the state and the polling-cards answer, useSide the side the strip stands
 * on; both listen to events of the host's windows. The height is calculated from what is shown,
 * not measured, so a new row or a changed condition has to be known to stripHeight as well.
 */
import clsx from 'clsx'
import { useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { SessionState } from '#common/shell/messages.ts'
import { STRIP_WIDTH, stripHeight } from '#common/shell/stripSizes.ts'
import { NetCheck } from '../../components/NetCheck.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { host } from '../../host.ts'
import { readSessionState } from '../session/SessionWindow.ts'
import { handleWheelTouchMove } from '../wheel/handleWheelTouchMove.ts'
import { ConnectionWindow, WINDOW_POSITION } from './ConnectionWindow.ts'
import { PollStatus } from './PollStatus.tsx'
import { StudentsList } from './StudentsList.tsx'

/** The strip: the session's code for the room, who is connected, and the controls of what runs. */
export function Connections() {
  const { sessionState, hasPollingCards } = useSession()
  const [isExpanded, setIsExpanded] = useState(false)
  const [showLatency, setShowLatency] = useState(false)
  const isLeft = useSide() === 'left'
  const { sessionCode, sessionActivity, connectedStudents = [], paused, isReconnecting } = sessionState
  const hasActivity = Boolean(sessionActivity)
  const height = stripHeight({ hasActivity, hasPollingCards, showLatency, isExpanded })
  // Stands before the early return because hooks must run in the same order at each render. A
  // parked strip only has its height stored, and gets it when it is shown again.
  useEffect(() => ConnectionWindow.resize(STRIP_WIDTH, height), [height])
  if (!sessionCode) return null

  const texts = i18n.components.panels.ClassSession
  // Reconnecting goes before paused, and paused is named only while no activity runs. Otherwise
  // the value is false or undefined, and the head shows the count alone.
  const remark = isReconnecting ? texts.reconnecting : paused && !hasActivity && texts.paused
  const looks = {
    'mod-show-latency': showLatency,
    'mod-show-polling': hasActivity,
    'mod-show-results': hasPollingCards,
  }
  return (
    <div className={clsx('connection drag', looks)}>
      <header className="connection-head" onTouchMove={handleWheelTouchMove}>
        <ShellButton
          type={3}
          wrapperCls="mod-icon no-drag"
          icon={isLeft ? 'p-icon-align-screen-right' : 'p-icon-align-screen-left'}
          tooltip={isLeft ? texts.moveRight : texts.moveLeft}
          action={() => ConnectionWindow.moveTo(isLeft ? WINDOW_POSITION.TOP_RIGHT : WINDOW_POSITION.TOP_LEFT)}
        />
        <button
          type="button"
          className="connection-toggle no-drag"
          aria-expanded={isExpanded}
          onClick={() => setIsExpanded(!isExpanded)}
        >
          <span className="session-code">{sessionCode}</span>
          <span className="connection-meta ov-cut">
            {texts.studentsCount} {connectedStudents.length}
            {remark && ` · ${remark}`}
          </span>
          <span className={isExpanded ? 'p-icon-caret-up' : 'p-icon-caret-down'} aria-hidden="true" />
        </button>
      </header>
      <NetCheck isLost={isReconnecting} onStrengthDidChange={setShowLatency} />
      {isExpanded && <StudentsList students={connectedStudents} />}
      {(hasActivity || hasPollingCards) && (
        <PollStatus activity={sessionActivity} studentsCount={connectedStudents.length} />
      )}
    </div>
  )
}

/** Where the strip stands: it also moves by itself, out of the wheel's way. */
function useSide() {
  // Until the first event it assumes the right, the side of the corner that ConnectionWindow falls
  // back to.
  const [side, setSide] = useState<'left' | 'right'>('right')
  useEffect(() => {
    const { events } = host.windows
    events.on('strip-side', setSide)
    // React keeps setSide the same across renders, so this removes the very listener that was
    // added.
    return () => events.off('strip-side', setSide)
  }, [])
  return side
}

/** The latest session state, and whether the lesson on top has polling cards. */
function useSession() {
  // Handed over uncalled, so React reads the shared state for the first render only.
  const [sessionState, setSessionState] = useState(readSessionState)
  const [hasPollingCards, setHasPollingCards] = useState(false)
  useEffect(() => {
    const { events } = host.windows
    const handleSessionStateUpdated = (state: SessionState | null) => {
      logService.info('connections -> handleSessionStateUpdated')
      // An ended session arrives as null; the empty object has no code, so the strip draws
      // nothing.
      setSessionState(state ?? {})
      // Asked anew at each state, as the answer kept from before may no longer hold.
      events.emit('polling-cards-query')
    }
    events.on('session-state', handleSessionStateUpdated)
    // Both listeners must be in place before the first query goes out below, or an answer given at
    // once would be lost.
    events.on('polling-cards-answer', setHasPollingCards)
    // It may have changed, or ended, while this page was loading.
    const current = readSessionState()
    handleSessionStateUpdated(current)
    // The event of an ending that came during loading has passed, so the page puts its own window
    // out of sight here.
    if (!current.sessionToken) ConnectionWindow.hide()
    return () => {
      events.off('session-state', handleSessionStateUpdated)
      events.off('polling-cards-answer', setHasPollingCards)
    }
  }, [])
  return { sessionState, hasPollingCards }
}
