/*
 * Opens a class session from the route's parameters, reports its state to the desktop shell and
 * draws the results of its last activity. The effect creates the manager, hands it to the shell
 * before any state is told, and takes it down again on leaving. Without the shell's callback
 * service the page redirects to the start.
 */
import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { Suspense, useEffect, useState } from 'react'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import type { SessionCallbacks } from '#foundation/hosts/ShellDesktop.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { pollViews } from '../pollViews.ts'
import { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import { describeSessionFailure } from '../session/sessionFailures.ts'
import { studentEntrance } from '../session/studentEntrance.ts'

const { JOIN } = CONSTANTS.PRESENTER

/** The page of the desktop shell's hidden window: it holds the wheel's class session, and shows its results on request. */
export default function SessionWindowPage({ params }: RouteProps) {
  const shell = DesktopBridge.presenterSessionCallbackService
  return shell ? <HeldSession shell={shell} params={params} /> : <Redirect to="/" />
}

const HeldSession = observer(function HeldSession({ shell, params }: { shell: SessionCallbacks; params: string[] }) {
  // Keeps the first parameters for good. The address is rewritten to JOIN below, and a change of
  // these values would run the effect again and replace the session.
  const [[sessionType, sessionParam, isReplacing]] = useState(params)
  const [manager, setManager] = useState<PresenterSessionManager>()
  useEffect(() => {
    const wish = { isJoining: sessionType === JOIN, sessionType, sessionParam, isReplacing: Boolean(isReplacing) }
    const held = new PresenterSessionManager(wish)
    setManager(held)
    shell.setManager(held, describeSessionFailure)
    // While the session is opening this yields false, which isn't passed on. Afterwards the spread
    // reads each field of the state, so a change of any observable one sends the shell a whole new
    // copy.
    const stopTelling = reaction(
      () =>
        held.status !== 'opening' && {
          ...held.state,
          isReconnecting: ConnectionManager.isLost,
          studentEntrance: studentEntrance(),
        },
      (state) => state && shell.handleStateChange(state),
    )
    void held.ready.then((isReady) => {
      // A page that comes back after a crash goes on with the session, and starts none that has ended.
      history.replaceState(history.state, '', `#!/${ROUTES.LESSON_PRESENTER_SESSION_MANAGER}/${JOIN}`)
      // Also called when opening has failed, then with the reason.
      shell.handleReady(isReady, held.failure)
    })
    // Telling stops first, so the shell hears nothing of the session's being taken down.
    return () => {
      stopTelling()
      held.destroy()
    }
  }, [shell, sessionType, sessionParam, isReplacing])

  const { ResultsViewerPanel } = pollViews
  const hide = () => DesktopBridge.hideResultsViewer?.()
  const assessmentToken = manager?.state.lastAssessmentToken
  // Also true on the first drawing, since the effect sets the manager only afterwards.
  if (!manager || !assessmentToken) {
    return (
      <main className="empty-state vertical-center">
        <p>{lang.presenter.error.noActivity}</p>
        <Button text={lang.elementModal.closeLabel} action={hide} />
      </main>
    )
  }
  // The key gives the next activity a fresh panel.
  return (
    <Suspense>
      <ResultsViewerPanel key={assessmentToken} presenterSessionManager={manager} onClose={hide} />
    </Suspense>
  )
})
