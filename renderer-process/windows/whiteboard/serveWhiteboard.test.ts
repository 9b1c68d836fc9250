// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { showsPollKey, whiteboardLessonHash } from '#common/shell/BUILDER_ROUTES.ts'
import { EVENTS } from '../../services/lesson/EVENTS.ts'
import { lessonService } from '../../services/lesson/LessonService.ts'
import type { OpenLesson } from '../../services/lesson/OpenLesson.ts'
import { host, memory } from '../../testing/host.ts'
import { serveWhiteboard } from './serveWhiteboard.ts'
import { WhiteboardWindow } from './WhiteboardWindow.ts'

test('a builder hears that the whiteboard shows its lesson, also after a crash on the way', async () => {
  memory.addWindow('whiteboard', { kind: 'whiteboard' })
  // The page that crashes hears it, and answers nothing.
  Object.assign(host, { sendTo: () => {} })
  const hash = whiteboardLessonHash('lesson')
  // Not awaited yet: the call subscribes to the answer before its first await, so it already
  // listens when serveWhiteboard starts below. Awaiting it here would block the very start that
  // brings the answer.
  const shown = WhiteboardWindow.loadHash(hash)
  location.hash = hash
  vi.spyOn(lessonService, 'whenOpen').mockResolvedValue({} as OpenLesson)
  // The hash is already the lesson's, so the start itself answers 'changed' for it, and loadHash
  // resolves true.
  serveWhiteboard()
  expect(await shown).toBe(true)
})

test('the results button shows the results over what is written, and then puts them away', () => {
  memory.addWindow('whiteboard', { kind: 'whiteboard' })
  // Plays the page's part: a start message sets the poll flag for results and clears it for the
  // others.
  const page = (name: string) => memory.shell.windows.shared.set(showsPollKey, name === EVENTS.START_AS_POLL_RESULTS)
  Object.assign(host, { sendTo: (_: string, name: string) => page(name) })
  WhiteboardWindow.showAsWhiteboard()
  WhiteboardWindow.toggleAsPollResults()
  expect(WhiteboardWindow.isVisible()).toBe(true)
  // The first press set the results mark that showAsWhiteboard had cleared, so this one hides the
  // window.
  WhiteboardWindow.toggleAsPollResults()
  expect(WhiteboardWindow.isVisible()).toBe(false)
})
