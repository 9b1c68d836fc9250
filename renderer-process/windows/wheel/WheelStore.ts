import { entityKindOf } from '#common/entities/RESOURCE_TYPES.ts'
import { logService } from '#common/LogService.ts'
import { WHITEBOARD_HASH, whiteboardHashKey } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { Card, SessionState } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isWindowOnTop } from '#common/shell/windowUtils.ts'
import { oneRun } from '#foundation/events/oneRun.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { EVENT_TYPES } from '../../constants/EVENT_TYPES.ts'
import { host } from '../../host.ts'
import { INFO_TYPE, type InfoType } from '../../panels/info/INFO_TYPE.ts'
import { signOut } from '../../panels/menu/signOut.ts'
import { type ActiveCard, LOGIN_EMPTY_STATE, type LoginEmptyState, type PanelClass } from '../../panels/panelProps.ts'
import { panels } from '../../panels/registry.tsx'
import { analyticsService } from '../../services/analyticsService.ts'
import { authService } from '../../services/authService.ts'
import { connectionService } from '../../services/connectionService.ts'
import { desk } from '../../services/desk.ts'
import { preferencesService } from '../../services/preferencesService.ts'
import { system } from '../../services/system.ts'
import { tenantService } from '../../services/tenantService.ts'
import { userService } from '../../services/userService.ts'
import { backEndAddress } from '../../utils/backEndAddress.ts'
import { ConnectionWindow } from '../connections/ConnectionWindow.ts'
import { readSessionState, SessionWindow } from '../session/SessionWindow.ts'
import { WhiteboardWindow } from '../whiteboard/WhiteboardWindow.ts'
import { LoginPopup } from './LoginPopup.ts'
import { SchoolConnection } from './SchoolConnection.ts'
import { WheelRecorder } from './WheelRecorder.ts'
import { firstState, toggleMenu, type WheelState, type WhiteboardMode } from './wheelState.ts'

/** What to open after a sign-in, or once the web application's window is closed: that application, or the panel that had to wait. */
type NextPanel = false | 'orvanta' | { panel: PanelClass; panelProps: object }

/** The window that was on top may have gone meanwhile. */
const CARD_PATIENCE = 5000

const source = 'renderer-process/windows/wheel/wheel'

/** What the wheel shows and does. The page has one and draws from its state. */
export class WheelStore {
  state: WheelState = firstState
  nextPanel: NextPanel = false
  private restoring: Promise<boolean> | undefined
  private isLeavingSession = false
  private readonly listeners = new Set<() => void>()
  private readonly loginPopup = new LoginPopup()
  readonly recorder = new WheelRecorder(this)
  private readonly school = new SchoolConnection(
    () => this.state.isOnline,
    (isOnline) => this.noteConnection(isOnline),
  )
  private activeCardWindow = ''
  private activeCardRequest: ReturnType<typeof withResolvers<ActiveCard>> | undefined

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  readonly getState = (): WheelState => this.state

  setState(changes: Partial<WheelState>): void {
    this.state = { ...this.state, ...changes }
    for (const listener of this.listeners) listener()
  }

  /** Begins what goes on as long as the page lives. */
  start(): void {
    this.attachIpcEvents()
    this.loginPopup.attach()
    this.recorder.attach()
    this.school.attach()
    void this.createWhiteboard()
    void this.signInAgain()
    this.goOn().catch((error) => logService.warn(`${source} -> goOn`, error))
  }

  end(): void {
    this.detachIpcEvents()
    this.loginPopup.detach()
    this.recorder.detach()
    this.school.detach()
  }

  /** Other windows come and go, and some items depend on them. */
  readonly refresh = (): void => this.setState({})

  /** What is under the pointer isn't what the teacher sees while the window changes, so presses don't count. */
  readonly handleWindowMove = (isMoving: boolean): void =>
    this.setState({ wheelMoveClass: isMoving ? 'is-moving' : '', moveFinished: !isMoving })

  readonly openPanel = <Props extends object>(panel: PanelClass<Props>, panelProps = {} as Props): void => {
    if (needsUser(panel) && (isWebAppOpen() || !userService.isLoggedIn)) {
      this.nextPanel = { panel: panel as PanelClass, panelProps }
      if (userService.isLoggedIn) this.openPanel(panels.Info, { infoType: INFO_TYPE.OV_OPEN })
      else this.showLoginPanel()
    } else {
      this.setState({ collapsed: true, panel: panel as PanelClass, panelProps })
    }
  }

  /** Says first what the sign-in is good for, when a panel needs it and nothing is to be skipped. */
  readonly showLoginPanel = (skipEmptyState = false): void => {
    // The school may have come back since the start.
    void this.signInAgain()
    const wanted = typeof this.nextPanel === 'object' && !skipEmptyState && this.nextPanel.panel
    const emptyState = (wanted && emptyStates.get(wanted)) || false
    this.openPanel(panels.Login, {
      emptyState,
      onLoginSuccess: this.handleLoginComplete,
      onEmptyStateLoginClick: this.handleEmptyLoginPanelOnLoginClick,
      onCloseRequest: this.handleLoginPanelCloseRequest,
    })
  }

  readonly signInForPanel = (): void => {
    const { panel, panelProps } = this.state
    if (panel) this.nextPanel = { panel, panelProps }
    this.showLoginPanel()
  }

  readonly handleWheelClick = (): void => this.toggleMenu()

  toggleMenu(): void {
    const changes = toggleMenu(this.state)
    if (this.state.recorder && changes.recorder === false) host.send('recorder-mode-end')
    if (changes.collapsed) this.nextPanel = false
    this.setState(changes)
  }

  /** Rejects when the school doesn't tell who has signed in. */
  readonly handleLoginComplete = async (): Promise<void> => {
    const { id } = await userService.getUser(true)
    if (id === undefined || id === null) return
    host.send('signed-in')
    if (!(await this.takeDesk(id))) return this.handleLoginPanelCloseRequest()
    // This may be another school than the one that didn't answer.
    if (!this.state.isOnline) void this.school.handleNetworkStatusDidChange()
    this.showNextPanel()
    const takesTheScreen = await this.restoreClassSession()
    if (this.nextPanel === 'orvanta') {
      if (takesTheScreen) {
        this.openPanel(panels.Info, {
          infoType: INFO_TYPE.SESSION_IN_PROGRESS,
          onWebAppOpen: () => {
            this.showRing()
            void this.openWebApp(true)
          },
        })
      } else await this.openWebApp(true)
    }
    this.nextPanel = false
  }

  readonly handleEmptyLoginPanelOnLoginClick = (): void => this.showLoginPanel(true)

  readonly handleLoginPanelCloseRequest = (): void => {
    this.nextPanel = false
    this.showRing()
  }

  readonly handleOrvantaClick = (): void => {
    if (!userService.isLoggedIn) {
      this.nextPanel = 'orvanta'
      this.showLoginPanel()
    } else if (!this.state.isOnline) {
      this.openPanel(panels.Info, { infoType: INFO_TYPE.NO_NETWORK })
    } else {
      void this.openWebApp()
    }
  }

  showMenuListPanel(): void {
    this.openPanel(panels.MenuList, {
      onLoginClick: () => {
        this.nextPanel = false
        this.showLoginPanel()
      },
      onLogoutComplete: this.handleLogoutComplete,
      onPreferencesChange: this.handlePreferencesChange,
    })
  }

  /** The running session, or the classes with which one can be started. */
  readonly showClassPanel = (): void => {
    const { sessionState } = this.state
    const showClasses = () => this.openPanel(panels.Class, { onClassSessionStarted: this.showClassPanel })
    if (!sessionState?.sessionToken || isWebAppOpen()) showClasses()
    else
      this.openPanel(panels.ClassSession, {
        classId: sessionState.sectionId,
        onClassSessionPause: SessionWindow.pauseSession,
        onClassSessionResume: SessionWindow.resumeSession,
        onClassSessionStop: this.handleClassSessionStop,
        onBackClick: showClasses,
      })
  }

  readonly handleClassSessionStop = (): Promise<void> => SessionWindow.stopSession()

  readonly handleUnsupportedCard = (): void => this.openPanel(panels.Info, { infoType: INFO_TYPE.UNSUPPORTED_CARD })

  /** The card of the builder or the whiteboard, while that very window is on top. */
  get activeCard(): Card | false {
    return isWindowOnTop(this.activeCardWindow) && this.state.activeCard
  }

  /** An entity opens in a window of its own, so the wheel makes room. */
  readonly handleEntityOpen = (): void => this.closePanel()

  /** The answers come in beside the session's code. */
  readonly handlePollStarted = (): void => this.closePanel()

  /** Asks the builder or the whiteboard for the card that it shows. */
  readonly handleRequestActiveCard = (): Promise<ActiveCard> => {
    if (!this.activeCardRequest) {
      const request = withResolvers<ActiveCard>()
      this.activeCardRequest = request
      setTimeout(() => {
        if (this.activeCardRequest === request) this.activeCardRequest = undefined
        request.reject(new Error('No window has told its card'))
      }, CARD_PATIENCE)
      host.windows.events.emit('current-card-request')
    }
    return this.activeCardRequest.promise
  }

  openWhiteBoard(mode: WhiteboardMode): void {
    analyticsService.capture(mode === 'Pen' ? EVENT_TYPES.WHITEBOARD_PEN_CAPTURE : EVENT_TYPES.OPEN_WHITEBOARD)
    if (!host.windows.get(host.windowId)) return
    // A poll has taken the place of what was written. In a lesson's file, "Pen" would leave a picture of the desktop.
    const isLesson = host.windows.shared.get(whiteboardHashKey) !== WHITEBOARD_HASH
    const isBegun = this.state.selectedItem === mode && (isLesson || !WhiteboardWindow.showsPoll())
    if (isBegun && WhiteboardWindow.isWindowOnTop()) {
      WhiteboardWindow.hide()
      this.setState({ selectedItem: '' })
      return
    }
    if (isBegun) WhiteboardWindow.restore()
    else if (mode === 'Pen') WhiteboardWindow.showAsDesktop()
    else WhiteboardWindow.showAsWhiteboard()
    this.setState({ selectedItem: mode })
  }

  private attachIpcEvents(): void {
    this.listen('on')
  }

  private detachIpcEvents(): void {
    this.listen('off')
  }

  private listen(how: 'on' | 'off'): void {
    const { events } = host.windows
    events[how]('session-state', this.handleSessionStateUpdated)
    events[how]('sign-in-ended', this.handleSignInEnded)
    host[how]('active-card', this.handleActiveCardChange)
    host[how]('quit-wish', this.handleQuitWish)
    host[how]('builder-closing', this.handleBuilderClosing)
    host[how]('desk-clearing', this.handleDeskClearing)
    host[how]('builder-closed', this.handleBuilderClosed)
    host[how]('web-app-changed', this.handleWebAppChanged)
    host[how]('login-expired', this.handleSessionExpired)
    host[how]('update-downloaded', this.handleUpdateDownloaded)
    host[how]('whiteboard-exited', this.handleWhiteboardExit)
    host[how]('whiteboard-ready', this.handleWhiteboardLoaded)
    host[how]('whiteboard-closed', this.handleWhiteboardClosed)
    host[how]('whiteboard-lesson-choose', this.handleLessonChoose)
    host[how]('user-selected-file', this.handleFileSelected)
  }

  private readonly handleSessionStateUpdated = (sessionState: SessionState | null): void => {
    // The page that closes may still tell of a poll that has been stopped.
    if (this.isLeavingSession) return
    const wasRunning = Boolean(this.state.sessionState?.sessionToken)
    this.setState({ sessionState })
    const isRunning = Boolean(sessionState?.sessionToken)
    logService.info(`${source} -> handleSessionStateUpdated`, isRunning ? 'with a session' : 'without a session')
    ConnectionWindow.handleSessionStateUpdated(sessionState)
    if (isRunning || !wasRunning) return
    const { panel } = this.state
    if (panel === panels.Class || panel === panels.ClassSession) this.showClassPanel()
    else this.closePanel()
  }

  private noteConnection(isOnline: boolean): void {
    this.setState({ isOnline })
    const { isLoggedIn, sessionState, panel } = this.state
    if (isLoggedIn) {
      const isSessionSeen = isOnline && sessionState?.sessionToken && sessionState.sessionCode
      if (isSessionSeen && !ConnectionWindow.isVisible()) ConnectionWindow.show()
      if (!isSessionSeen && ConnectionWindow.isVisible()) ConnectionWindow.hide()
      if (!isOnline) SessionWindow.hide()
    } else if (isOnline) {
      void this.signInAgain()
    }
    if (isOnline ? this.isTold(INFO_TYPE.NO_NETWORK) : panel === panels.ClassSession) this.showRing()
  }

  private readonly handleActiveCardChange = (active: { card: Card; index: number; sender: string }): void => {
    const { card, index, sender } = active
    const isAccepted = [WINDOW_ID.WHITEBOARD, WINDOW_ID.BUILDER].some((id) => sender === id && isWindowOnTop(id))
    if (!isAccepted) return
    this.activeCardWindow = sender
    this.setState({ activeCard: card })
    const request = this.activeCardRequest
    this.activeCardRequest = undefined
    request?.resolve({ card, index })
  }

  private readonly handleQuitWish = async (): Promise<void> => (await import('../../utils/quit.ts')).quit()

  private readonly handleBuilderClosing = async (): Promise<void> =>
    void (await (await import('../../utils/quit.ts')).closeBuilder())

  /** What lies in these windows was another teacher's. */
  private readonly handleDeskClearing = (windowIds: string[]): void => {
    if (windowIds.includes(WINDOW_ID.SESSION)) this.leaveClassSession()
    if (windowIds.includes(WINDOW_ID.WHITEBOARD))
      WhiteboardWindow.clear().catch((error) => logService.warn(`${source} -> handleDeskClearing`, error))
  }

  private readonly handleBuilderClosed = (): void => this.forgetCardOf(WINDOW_ID.BUILDER)

  private readonly handleWebAppChanged = (): void => {
    if (this.isTold(INFO_TYPE.OV_OPEN) && !isWebAppOpen()) this.showNextPanel()
    else this.refresh()
    if (isWebAppOpen()) void this.followWebApp()
    else void this.takeOverSession()
  }

  /** A class that was begun in the web application goes on without its window. */
  private async takeOverSession(): Promise<void> {
    if (this.state.isLoggedIn && this.state.isOnline && (await desk.getTeacher())) await this.restoreClassSession()
  }

  /** When a sign-in has ended, the web application asks for a new one too, and a colleague may answer. */
  private async followWebApp(): Promise<void> {
    try {
      const known = await desk.getTeacher()
      if (!known) return
      const { id } = await userService.getUser(true)
      if (!id || (id === known && this.state.isLoggedIn)) return
      if (!(await this.takeDesk(id, true))) return await this.handleSessionExpired()
      if (id === known) return this.leaveUsersPanel()
      // Else the first one would be signed in again in the middle of the colleague's lesson.
      authService.forgetDevice()
      // Any other may show the first one's files or pictures.
      if (this.state.panel) this.showRing()
    } catch (error) {
      logService.warn(`${source} -> followWebApp`, error)
    }
  }

  /** Whoever the school has signed in has the wheel. False when the teacher before stays, as only she can save what she typed. */
  private async takeDesk(userId: string, isOnPage = false): Promise<boolean> {
    if (!(await desk.handOver(userId, isOnPage))) {
      // The school knows one of them at a time.
      await signOut()
      return false
    }
    this.setState({ isLoggedIn: true })
    import('./offerUnsavedWork.ts')
      .then(({ offerUnsavedWork }) => offerUnsavedWork())
      .catch((error) => logService.warn(`${source} -> takeDesk`, error))
    return true
  }

  /** What opens next in that window may be no lesson. */
  private forgetCardOf(windowId: string): void {
    if (this.activeCardWindow === windowId) this.setState({ activeCard: false })
  }

  /** The school has ended the sign-in; the device signs itself in again if it may. */
  private readonly handleSessionExpired = async (): Promise<void> => {
    if (await authService.signInAgain()) return
    userService.logout()
    await desk.pause()
    this.leaveClassSession()
    this.setState({ isLoggedIn: false })
    const { panel } = this.state
    // Whoever has just pressed "Class" or "End session" goes on there after signing in.
    if (panel === panels.ClassSession) this.showClassPanel()
    else if (panel && needsUser(panel)) this.signInForPanel()
    else if (panel !== panels.Login) this.leaveUsersPanel()
  }

  /** One that is open would go on showing the classes or the name of whoever was signed in, or ask for a sign-in. */
  private leaveUsersPanel(): void {
    const { panel } = this.state
    const { ClassSession, MenuList, Login } = panels
    if (panel && (needsUser(panel) || panel === ClassSession || panel === MenuList || panel === Login)) this.showRing()
  }

  /** The hidden page of the class session has noticed it, and waits. */
  private readonly handleSignInEnded = async (): Promise<void> => {
    await this.handleSessionExpired()
    host.windows.events.emit('sign-in-renewed', this.state.isLoggedIn)
  }

  private readonly handleLogoutComplete = (): void => {
    userService.logout()
    this.nextPanel = false
    this.setState({ isLoggedIn: false })
    this.showRing()
  }

  private readonly handlePreferencesChange = (key: string, value: unknown): void => {
    if (key === 'hwrLanguage') host.sendTo(WINDOW_ID.WHITEBOARD, 'recognition-language', String(value))
  }

  private readonly handleUpdateDownloaded = (): void => {
    const { title, message } = i18n.notifications.updateReady
    void system.notify({ title, message })
  }

  private readonly handleWhiteboardExit = (): void => {
    this.setState({ selectedItem: '' })
    this.forgetCardOf(WINDOW_ID.WHITEBOARD)
  }

  private readonly handleWhiteboardLoaded = (): void => this.setState({ whiteboardLoaded: true })

  /** The page of the next window keeps what was written as a file. */
  private readonly handleWhiteboardClosed = (): void => {
    this.handleWhiteboardExit()
    this.setState({ whiteboardLoaded: false })
    void this.createWhiteboard()
  }

  private readonly handleLessonChoose = (): void => {
    import('../whiteboard/chooseLessonForWhiteboard.ts')
      .then(({ chooseLessonForWhiteboard }) => chooseLessonForWhiteboard())
      .catch((error) => logService.error(`${source} -> handleLessonChoose`, error))
  }

  private readonly handleFileSelected = async (path: string): Promise<void> => {
    if (!path) return
    // The wheel stands sooner without it.
    const { EntityUtils } = await import('../../utils/EntityUtils.ts')
    await EntityUtils.openEntityFromPath(entityKindOf(path), path, this.handleEntityOpen)
  }

  private async createWhiteboard(): Promise<void> {
    const { hwrLanguage = 'en_US' } = await preferencesService
      .readPreferences()
      .catch(() => ({ hwrLanguage: undefined }))
    WhiteboardWindow.init({ hwrLanguage })
  }

  /** A page that loads again, as after a crash, has forgotten who is signed in and which class runs. */
  private async goOn(): Promise<void> {
    // What it reads of main is old until main has answered.
    if (!(await desk.getTeacher()) || !userService.isLoggedIn) return
    this.setState({ isLoggedIn: true })
    const sessionState = readSessionState()
    if (sessionState.sessionToken) this.handleSessionStateUpdated(sessionState)
  }

  /** At the start, when the network returns, and when somebody is about to sign in. */
  private readonly signInAgain = oneRun(() => this.tryKeptSignIn())

  private async tryKeptSignIn(): Promise<void> {
    if (!(await authService.signInAgain())) return
    host.windows.shared.set('tenant', backEndAddress(tenantService.tenant))
    try {
      // The question for the sign-in has become needless.
      if (this.state.panel === panels.Login) return await this.handleLoginComplete()
      const user = userService.getUser(true)
      void this.restoreClassSession()
      const { id } = await user
      if (id) await this.takeDesk(id)
    } catch (error) {
      logService.warn(`${source} -> signInAgain`, error)
    }
  }

  private restoreClassSession(): Promise<boolean> {
    if (this.restoring) return this.restoring
    this.setState({ isRestoring: true })
    const restoring = SessionWindow.restoreSession()
      .catch((error) => {
        logService.warn(`${source} -> restoreClassSession`, error)
        return false
      })
      .finally(() => {
        if (this.restoring === restoring) this.endRestoring()
      })
    this.restoring = restoring
    return restoring
  }

  private endRestoring(): void {
    this.restoring = undefined
    this.setState({ isRestoring: false })
  }

  /** The session's windows go with the sign-in. */
  private leaveClassSession(): void {
    this.setState({ sessionState: null })
    // Whoever signs in next has a session of their own.
    this.endRestoring()
    ConnectionWindow.close()
    this.isLeavingSession = true
    SessionWindow.close()
      .catch((error) => logService.error(`${source} -> leaveClassSession`, error))
      .finally(() => {
        this.isLeavingSession = false
      })
  }

  /** Its window has no frame: of a school that doesn't answer it would show a page that nobody can close. */
  private async openWebApp(staysShown = false): Promise<void> {
    const { tenant } = tenantService
    try {
      if (!isWebAppOpen()) await connectionService.hasOrvantaConnection(tenant)
      host.send('entity-open', { isOnline: true, tenant, staysShown })
    } catch (error) {
      logService.warn(`${source} -> openWebApp`, error)
      this.openPanel(panels.Info, { infoType: this.state.isOnline ? INFO_TYPE.NO_SCHOOL : INFO_TYPE.NO_NETWORK })
    }
  }

  private isTold(infoType: InfoType): boolean {
    const { panel, panelProps } = this.state
    return panel === panels.Info && 'infoType' in panelProps && panelProps.infoType === infoType
  }

  /** Leaves the hub alone, but for the recorder's buttons, which stay within reach. */
  private closePanel(): void {
    this.setState({ panel: false, collapsed: !this.state.recorder })
  }

  /** The one that had to wait, or else the ring. */
  private showNextPanel(): void {
    if (typeof this.nextPanel !== 'object') this.showRing()
    // Its class may be running.
    else if (this.nextPanel.panel === panels.Class) this.showClassPanel()
    else this.setState({ collapsed: true, ...this.nextPanel })
  }

  private showRing(): void {
    this.setState({ panel: false, collapsed: false })
  }
}

const emptyStates = new Map<PanelClass, LoginEmptyState>([
  [panels.Send, LOGIN_EMPTY_STATE.SEND],
  [panels.Class, LOGIN_EMPTY_STATE.CLASSES],
  [panels.Poll, LOGIN_EMPTY_STATE.POLL],
])

/** Polls, classes and sending go on at the school. */
function needsUser(panel: PanelClass<never>): boolean {
  return emptyStates.has(panel as PanelClass)
}

export function isWebAppOpen(): boolean {
  return host.windows.get(WINDOW_ID.ORVANTA) !== undefined
}
