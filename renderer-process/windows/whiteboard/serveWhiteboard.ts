import { logService } from '#common/LogService.ts'
import { WHITEBOARD_HASH, whiteboardHashKey } from '#common/shell/BUILDER_ROUTES.ts'
import type { RouteOutcome } from '#common/shell/messages.ts'
import { Turns } from '#host/Turns.ts'
import { host } from '../../host.ts'
import { EVENTS } from '../../services/lesson/EVENTS.ts'
import { lessonService } from '../../services/lesson/LessonService.ts'
import { showInsertError } from '../../services/lesson/lessonDialogs.ts'
import type { OpenLesson } from '../../services/lesson/OpenLesson.ts'
import * as modes from '../../services/lesson/whiteboardModes.ts'
import { WhiteboardWindow } from './WhiteboardWindow.ts'

/** In the whiteboard's own page: carries out what the other windows ask, each wish after the one before. */
export function serveWhiteboard(): void {
  const turns = new Turns()
  const inTurn = (work: (lesson: OpenLesson) => Promise<unknown>) =>
    turns
      .take(async () => {
        const lesson = await lessonService.whenOpen()
        if (lesson) await work(lesson)
      })
      .catch((error) => logService.error('serveWhiteboard', error))

  host.on(EVENTS.START_AS_DESKTOP, (background) => inTurn((lesson) => startAsDesktop(lesson, background)))
  host.on(EVENTS.START_AS_WHITEBOARD, () => inTurn(modes.startAsWhiteboard))
  host.on(EVENTS.START_AS_POLL_RESULTS, () => inTurn(modes.startAsPollResults))
  host.on(EVENTS.ADD_POLLING_CARD, (card) => inTurn((lesson) => modes.addPollingCard(lesson, card)))
  host.windows.events.on(EVENTS.EXIT_WHITEBOARD, () => inTurn(exitWhiteboard))
  host.on('whiteboard-route', (hash) =>
    inTurn(async (lesson) => host.windows.events.emit('whiteboard-route-done', hash, await changeRoute(lesson, hash))),
  )
  // A wheel whose page was loaded anew sends its language again, and waits for the answer.
  host.on('recognition-language', () => lessonService.isReady && host.sendTo('wheel', 'whiteboard-ready'))
  host.windows.shared.set(whiteboardHashKey, location.hash)
  if (location.hash !== WHITEBOARD_HASH) void answerForCrashed(location.hash)
}

/**
 * A page that has crashed on its way to a lesson comes back with it. Whoever hands it over still waits: its builder would
 * go on beside it, and each would undo what is written in the other.
 */
async function answerForCrashed(hash: string): Promise<void> {
  const lesson = await lessonService.whenOpen()
  host.windows.events.emit('whiteboard-route-done', hash, lesson ? 'changed' : 'refused')
}

async function startAsDesktop(lesson: OpenLesson, background: string): Promise<void> {
  try {
    await modes.startAsDesktop(lesson, background)
  } catch (error) {
    logService.error('serveWhiteboard -> startAsDesktop', error)
    await modes.startAsWhiteboard(lesson)
    await showInsertError(error)
  }
}

async function exitWhiteboard({ isWhiteboard }: OpenLesson): Promise<void> {
  await lessonService.exportWhiteboardAsLesson()
  await lessonService.exitWhiteboard()
  WhiteboardWindow.hide()
  await (isWhiteboard ? lessonService.resetWhiteboard() : goTo(WHITEBOARD_HASH))
}

/** Nothing that the page shows is lost to what comes: a whiteboard is kept as a file, a lesson's changes are asked for. */
async function changeRoute({ isWhiteboard }: OpenLesson, hash: string): Promise<RouteOutcome> {
  if (location.hash === hash) return 'same'
  try {
    if (isWhiteboard) await lessonService.exportWhiteboardAsLesson()
    else if (lessonService.hasUnsavedChanges()) WhiteboardWindow.restore()
    await (isWhiteboard ? lessonService.exitBuilderInternal(true) : lessonService.exitWithDirtyCheck())
  } catch (reason) {
    logService.info('serveWhiteboard -> the page stays', reason)
    return 'refused'
  }
  if (await goTo(hash)) return 'changed'
  host.send('whiteboard-exit')
  WhiteboardWindow.hide()
  await goTo(WHITEBOARD_HASH)
  return 'refused'
}

/** Resolves once the page shows the route's lesson, or with nothing when it can't. */
function goTo(hash: string): Promise<OpenLesson | undefined> {
  host.windows.shared.set(whiteboardHashKey, hash)
  location.replace(hash)
  return lessonService.whenOpen()
}
