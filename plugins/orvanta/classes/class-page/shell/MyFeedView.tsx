/*
 * Shows one feed for all classes in the centre and the side panels on the right. Above the feed a
 * student gets the live classes, and anyone else a notice about their own running session. That
 * notice follows `ClassSessionStore` and offers to end the session, or to return to it while there
 * is something to present.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { clearNotices, showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ClassSessionController } from '#presenter/session/ClassSessionController.ts'
import { isHandset } from '#presenter/session/ConnectedUserStore.ts'
import { findPresentationRoute } from '#presenter/session/presenterRoute.ts'
import { showSessionFailure } from '#presenter/session/sessionFailures.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { endSession } from '#presenter/session/store/endSession.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { LiveClasses } from '../../learner/join/LiveClasses.tsx'
import { Icon } from './blocks.tsx'
import { ClassFeed } from './ClassFeed.tsx'
import { ClassModule, viewOf } from './ClassModule.tsx'
import { SidePanels } from './side/SidePanels.tsx'

/** The posts of all the user's classes. */
export class MyFeedView extends ClassModule {
  override init(options: object): void {
    // The options come last, so a caller can still choose another layout.
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    this.renderTitle(() => lang.class.tree.feed)
    void this.renderCenter(
      viewOf(() => (
        <div className="ov-stack">
          {UserContext.isStudent() ? <LiveClasses isMain /> : <SessionInProgressHeader />}
          <ClassFeed scrollContainer={this.scrollingContainerDOM} />
        </div>
      )),
    )
    void this.renderRight(
      viewOf(() => <SidePanels />),
      true,
    )
  }
}

/** Leads back to a running session. The one that every page keeps ready counts only once it is used. */
const SessionInProgressHeader = observer(function SessionInProgressHeader() {
  // Read inside the observer, so the notice appears and goes as the store changes.
  const { sessionState, isSessionActive, connectedUsers } = ClassSessionStore
  const { inProgress, inProgressAdHoc, rejoin, end } = lang.class.header
  const isPresenting = Boolean(findPresentationRoute(sessionState))
  // A session counts as used if it belongs to a class, has a route to present, or has someone
  // connected by other means than a handset. With no class, no route and only a handset connected,
  // nothing is shown.
  const isUsed = sessionState.sectionId || isPresenting || connectedUsers.some((user) => !isHandset(user))
  if (!isSessionActive || !isUsed) return null
  return (
    <div className="alert ov-class-session" role="status">
      <Icon name="signal" />
      <span className="ov-grow">
        {sessionState.sectionName ? stringFormat(inProgress, sessionState.sectionName) : inProgressAdHoc}
      </span>
      <div className="ov-buttons">
        {isPresenting && <Button text={rejoin} action={() => joinClassSession().catch(showSessionFailure)} />}
        <Button text={end} wrapperCls="caution" action={() => endSession().catch(showSessionFailure)} />
      </div>
    </div>
  )
})

async function joinClassSession(): Promise<void> {
  // The session is asked for again on the click, because the state that drew the button may be out
  // of date.
  const session = await ClassSessionController.getSession()
  // Without a session token no route is looked for, and the user gets the notice below instead of
  // being sent to a page.
  const route = session.sessionToken && findPresentationRoute(session)
  if (route) return AppRouter.navigate(route)
  // Older notices are cleared first, so that repeated clicks don't pile up the same message.
  clearNotices()
  showNotice({ text: lang.mobile.remote.lessonController.toasterMsg, timeout: 0 })
}
