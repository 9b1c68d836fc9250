/*
 * Joins the connections panel to a class session store and to the board. The observer reads the
 * session's state, code, pause flag and connected users from the store and hands them down as
 * plain props, and presses come back up as calls on the store, the router or the caller's
 * handlers. The naming of handsets is kept in a hook of its own, which listens on the board's
 * event bus and adds a user to the store for a response it takes as a name. Notes about what
 * already runs are drawn above the panel.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { Board, HANDSET_RESPONSE, type HandsetResponse } from '#foundation/board/Board.ts'
import { BoardEventBus } from '#foundation/events/buses.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { STUDENT_ENTRANCE } from '#tenant-server/contract/paths.ts'
import type { ConnectedUser } from '#tenant-server/contract/sessions.ts'
import { toHandsetUser } from '../../session/ConnectedUserStore.ts'
import { findPresentationRoute } from '../../session/presenterRoute.ts'
import { showSessionFailure } from '../../session/sessionFailures.ts'
import type { ClassSessionStore } from '../../session/store/ClassSessionStore.ts'
import { schoolForStudents } from '../../session/studentEntrance.ts'
import { OVOCMConnectionsUI } from './OVOCMConnectionsUI.tsx'
import { SessionNotes } from './SessionNotes.tsx'

/**
 * Removing a student and ending the class are left to the caller: both handlers are passed on
 * untouched, while pausing, resuming, naming and joining are dealt with here.
 */
interface ConnectionsProps {
  store: ClassSessionStore
  showJoinClassBtn?: boolean
  isStudentRoster?: boolean
  onRemoveStudentClick?: (student: ConnectedUser) => unknown
  onEndClassClick?: () => unknown
}

export const ConnectionsWithStore = observer(function ConnectionsWithStore({
  store,
  showJoinClassBtn = true,
  isStudentRoster = false,
  onRemoveStudentClick,
  onEndClassClick,
}: ConnectionsProps) {
  const [namingRoskels, toggleNaming] = useHandsetNaming(store)
  const { sessionState, isSessionPaused } = store
  const { sessionCode } = sessionState
  const { studentUrl, localOnly } = schoolForStudents()
  const presentation = findPresentationRoute(sessionState)
  // Joining takes both the caller's wish and a presentation to go to. The same flag decides
  // whether the notes above get a way back, so the two ways into the presentation appear and
  // vanish together.
  const canJoin = showJoinClassBtn && presentation !== undefined
  const goToPresentation = () => presentation && AppRouter.navigate(presentation)
  return (
    <>
      <SessionNotes store={store} onReturn={canJoin ? goToPresentation : undefined} />
      <OVOCMConnectionsUI
        tenantJoinURL={isStudentRoster ? studentUrl + STUDENT_ENTRANCE.path : `${studentUrl}/join/${sessionCode}`}
        localOnly={localOnly}
        isStudentRoster={isStudentRoster}
        sessionCode={sessionCode}
        connectedUsers={store.connectedUsers}
        namingRoskels={namingRoskels}
        classPaused={isSessionPaused}
        showJoinClassBtn={canJoin}
        onNameRoskelvsClick={toggleNaming}
        onRemoveStudentClick={onRemoveStudentClick}
        onPauseClassClick={() =>
          (isSessionPaused ? store.resumeSession() : store.pauseSession()).catch(showSessionFailure)
        }
        onEndClassClick={onEndClassClick}
        onJoinClassClick={goToPresentation}
      />
    </>
  )
})

/**
 * While it runs, whatever a student enters on a handset is that student's name. It ends with the view, or with a poll, which
 * then has the handsets.
 */
function useHandsetNaming(store: ClassSessionStore): [isNaming: boolean, toggle: () => Promise<void>] {
  // This is the view's own wish to name handsets. What the board is doing is asked of the board
  // itself, as a poll can take the handsets over while this is still true.
  const [isNaming, setIsNaming] = useState(false)
  useEffect(() => {
    if (!isNaming) return undefined
    // The board is asked at each response, not once at binding: after a poll has begun, the same
    // event carries answers, and without this check they would be added as students.
    const handleResponse = (response: HandsetResponse) => Board.isNaming() && store.addUser(toHandsetUser(response))
    // Bound before the board begins to register, so that a response which comes at once finds its
    // listener.
    BoardEventBus.bind(HANDSET_RESPONSE, handleResponse)
    Board.registerRoskelq()
    return () => {
      // Unbinding needs the very function that was bound, which is why it is made inside the
      // effect and shared with this cleanup.
      BoardEventBus.unbind(HANDSET_RESPONSE, handleResponse)
      // The cleanup also runs when the view goes away during a poll. Stopping without this check
      // would end that poll instead of the naming.
      if (Board.isNaming()) Board.stopQuestion()
    }
  }, [isNaming, store])
  // Starting needs a connected board, stopping does not: a teacher whose board has dropped out
  // meanwhile can still leave the naming. The effect above does the work once the state has
  // changed.
  const toggle = async () => {
    if (isNaming || Board.isConnected()) setIsNaming(!isNaming)
    else showNotice({ type: 'warning', text: lang.presenter.error.noBoard })
  }
  return [isNaming, toggle]
}
