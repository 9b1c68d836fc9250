import { logService } from '#common/LogService.ts'
import { showsPollKey, WHITEBOARD_HASH, whiteboardHashKey, whiteboardLessonHash } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { insertImage } from '#common/shell/insertImage.ts'
import type { RouteOutcome } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import {
  hideWindow,
  isBesideWheel,
  isWindowOnTop,
  isWindowVisible,
  showWindow,
  wheelDisplay,
} from '#common/shell/windowUtils.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { WhiteboardWindowService } from '#main-process/windows/whiteboard/whiteboard.ts'
import { host } from '../../host.ts'
import { capture } from '../../services/captures/capture.ts'
import { withoutWheel } from '../../services/captures/withoutWheel.ts'
import { EVENTS } from '../../services/lesson/EVENTS.ts'
import { system } from '../../services/system.ts'
import { answerOf } from '../answerOf.ts'

const id = WINDOW_ID.WHITEBOARD
/** Whether the strip's "Results" was the last to bring the window. */
const IS_FOR_RESULTS = 'whiteboard-is-for-results'
const findWindow = () => host.windows.get(id)

/** Steers the window that covers the desktop with a picture of it, a blank page, a poll's results or a stored lesson. */
export const WhiteboardWindow = {
  name: id,
  whiteboardHash: WHITEBOARD_HASH,
  whiteboardLessonHash,

  async init({ hwrLanguage }: { hwrLanguage: string }) {
    await host.service<WhiteboardWindowService>('whiteboard-window').open(hwrLanguage)
    return findWindow()
  },

  getHash: async (): Promise<string> => String((findWindow() && host.windows.shared.get(whiteboardHashKey)) ?? ''),

  /** Resolves whether the page had to change. Rejects when it stays with what it shows; the teacher knows why. */
  async loadHash(hash: string): Promise<boolean> {
    if (!findWindow()) return false
    const { events } = host.windows
    const { promise, resolve } = withResolvers<RouteOutcome>()
    const hear = (answered: string, outcome: RouteOutcome) => {
      if (answered === hash) resolve(outcome)
    }
    events.on('whiteboard-route-done', hear)
    host.sendTo(id, 'whiteboard-route', hash)
    const outcome = await answerOf(id, promise).finally(() => events.off('whiteboard-route-done', hear))
    if (outcome === 'refused') throw outcome
    return outcome === 'changed'
  },

  hide(): void {
    hideWindow(id)
    findWindow()?.setSkipTaskbar(true)
    host.windows.events.emit(EVENTS.CURRENT_CARD_REQUEST)
  },

  restore({ isForResults = false } = {}): void {
    host.windows.shared.set(IS_FOR_RESULTS, isForResults)
    showWindow(id, host.windows, undefined, false)
    findWindow()?.setBounds(wheelDisplay().workArea)
    findWindow()?.setSkipTaskbar(false)
    host.windows.events.emit(EVENTS.CURRENT_CARD_REQUEST)
  },

  shouldReset: async (): Promise<boolean> => !(await WhiteboardWindow.loadHash(WHITEBOARD_HASH)),

  /** What is on it becomes a file, and whoever comes next finds a blank page. A lesson's changes are asked for. */
  async clear(): Promise<void> {
    if (!findWindow()) return
    if (await WhiteboardWindow.shouldReset()) {
      host.windows.events.emit(EVENTS.EXIT_WHITEBOARD)
      return
    }
    WhiteboardWindow.hide()
    host.send('whiteboard-exit')
  },

  /** As `clear`, but leaves alone what was only written there. False when the teacher stays with the lesson. */
  async leaveLesson(): Promise<boolean> {
    const hash = await WhiteboardWindow.getHash()
    if (!hash || hash === WHITEBOARD_HASH) return true
    return WhiteboardWindow.clear().then(
      () => true,
      (reason) => reason !== 'refused',
    )
  },

  async showAsLesson(containerFolder: string): Promise<void> {
    if (!findWindow()) throw new Error('The whiteboard has no window')
    await WhiteboardWindow.loadHash(whiteboardLessonHash(containerFolder))
    WhiteboardWindow.restore()
  },

  /** The screen stands still from the capture on, until the page has drawn the picture and thaws it. */
  async showAsDesktop(): Promise<void> {
    if (!findWindow()) return
    WhiteboardWindow.hide()
    const { workArea } = wheelDisplay()
    try {
      const picture = await withoutWheel(() => capture.screen(workArea))
      findWindow()?.freeze(workArea)
      WhiteboardWindow.restore()
      WhiteboardWindow.addToWhiteboard(picture)
    } catch (error) {
      logService.error('WhiteboardWindow -> showAsDesktop', error)
      WhiteboardWindow.showAsWhiteboard()
      await system.notify(i18n.notifications.desktopNotCaptured)
    }
  },

  showAsWhiteboard(): void {
    WhiteboardWindow.restore()
    host.sendTo(id, EVENTS.START_AS_WHITEBOARD)
  },

  /** Puts away only what it has brought, while that shows the results: a teacher who writes there wants to see them. */
  toggleAsPollResults(): void {
    if (WhiteboardWindow.showsPoll() && host.windows.shared.get(IS_FOR_RESULTS)) WhiteboardWindow.hide()
    else {
      WhiteboardWindow.restore({ isForResults: true })
      host.sendTo(id, EVENTS.START_AS_POLL_RESULTS)
    }
  },

  isVisible: (): boolean => isWindowVisible(id),
  isWindowOnTop: (): boolean => isWindowOnTop(id) && isBesideWheel(id),
  showsPoll: (): boolean => WhiteboardWindow.isWindowOnTop() && host.windows.shared.get(showsPollKey) === true,

  addToWhiteboard(dataUrl: string): void {
    host.sendTo(id, EVENTS.START_AS_DESKTOP, `url(${dataUrl})`)
    findWindow()?.focus()
  },

  addImage: (filePath: string): void => insertImage(id, filePath),

  setHWRLanguage: (locale: string): void => host.sendTo(id, 'recognition-language', locale),
}
