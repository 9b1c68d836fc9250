/*
 * Files are opened through `EntityUtils` against a made-up `entities` service and a made-up
 * builder, both steered by the variables below. Each notes what it is asked to do in `steps`, and
 * `open` gives these notes, followed by the working copy that main was told to show. The expected
 * lists thus check the order in which copies are cleared and the builder is left. `beforeEach`
 * sets the variables back, so a test changes them before it calls `open`.
 */
import { beforeEach, expect, test, vi } from 'vitest'

vi.mock('../host.ts', () => import('../testing/host.ts'))

import { memory, told } from '../testing/host.ts'
import { EntityUtils } from './EntityUtils.ts'

const file = '/documents/Angles.ovl'
let steps: string[]
let current: string | undefined
let exitError: unknown
let damaged: boolean
/**
 * True at first, for a copy without changes is settled without the question that most rows answer.
 */
let dirty: boolean
let isReplaced: boolean
/** What the teacher begins while the file is unpacked. */
let begunMeanwhile: string | undefined
/**
 * Milliseconds for each reading. Checking and unzipping both read, so opening a file takes at
 * least twice as long.
 */
let unpackingTime: number
const opened = vi.fn()

/** The working copy `old` belongs to the file; the builder shows `current`. */
beforeEach(() => {
  steps = []
  current = undefined
  exitError = undefined
  damaged = false
  dirty = true
  isReplaced = false
  begunMeanwhile = undefined
  unpackingTime = 0
  told.length = 0
  opened.mockReset()
  const read = () => new Promise((resolve) => setTimeout(resolve, unpackingTime))
  const note = (step: string) => async (_: unknown, name: string) => void steps.push(`${step} ${name}`)
  memory.shell.services.provide('entities', ['shell'], () => ({
    isCrashedEntity: async (_: unknown, path: string) =>
      path === file ? { crashed: true, entity: { containerFolder: 'old', dirty }, isReplaced } : { crashed: false },
    checkEntityArchive: async () => {
      await read()
      if (damaged) throw new Error('This file is damaged')
    },
    clearExtractedEntity: note('clear'),
    // With `begunMeanwhile` set, the builder shows another lesson by the time the unzipping ends,
    // and then refuses to leave it.
    unzipEntity: async () => {
      await read()
      current = begunMeanwhile ?? current
      if (begunMeanwhile) exitError = 'USER_CANCELLED'
      return { entityContainerFolder: 'new' }
    },
    addToRecentEntitiesList: async () => {},
  }))
})

// Plays the builder. With nothing open it answers as not loaded, which `leaveBuilder` takes for
// having left, so no `exit` is noted.
memory.shell.messages.on('builder-command', (_, { commandType }) => {
  const answer = (eventType: string, eventData: object) =>
    memory.deliver('wheel', 'builder-answer', [{ eventType, eventData }])
  if (!current) answer('general-failure', { error: 'ORVANTA_NOT_LOADED' })
  else if (commandType === 'current-entity') answer('current-entity-answer', { containerFolder: current })
  else {
    // Noted before the refusal: `exit` in a list means that the builder was asked, not that it
    // went.
    steps.push('exit')
    if (exitError !== undefined) return answer('exit-failure', { error: exitError })
    current = undefined
    answer('exit-answer', {})
  }
})

/**
 * Presses `button` in whatever question comes; -1 stands for closing it. Failures shown to the
 * teacher become steps too. The `open` entry is always last, wherever the request was sent, and
 * only the first request counts.
 */
async function open(path: string, button: number): Promise<string[]> {
  const error = async (_: string, message: string) => void steps.push(message)
  memory.shell.services.provide('dialogs', ['shell'], () => ({ message: async () => button, error }))
  await EntityUtils.openEntityFromPath('lesson', path, opened)
  const request = told.find(([name]) => name === 'entity-open')?.[1] as { containerFolder: string } | undefined
  return [...steps, ...(request ? [`open ${request.containerFolder}`] : [])]
}

/**
 * The places of the buttons in the question about a crashed copy.
 */
const [goOn, discard, cancel] = [0, 1, 2]

// In the longest row the builder shows `old` and the teacher discards it. The file is unpacked to
// `new`, and the builder is left; since that may have saved into this file, `new` is cleared and
// unpacked again. Only then does `old` go.
test.each([
  ['a crashed copy goes on', file, goOn, undefined, ['open old']],
  ['a crashed copy is discarded', file, discard, undefined, ['clear old', 'open new']],
  ['a crashed copy stays', file, cancel, undefined, []],
  ['another lesson is left before a crashed copy opens', file, goOn, 'other', ['exit', 'open old']],
  ['the open file is only brought forward', file, goOn, 'old', []],
  [
    'the open file is left, then read as it was saved',
    file,
    discard,
    'old',
    ['exit', 'clear new', 'clear old', 'open new'],
  ],
  ['another file opens', '/documents/Other.ovl', -1, 'old', ['exit', 'open new']],
])('%s', async (_, path, button, shown, expected) => {
  current = shown
  expect(await open(path, button)).toEqual(expected)
  expect(opened).toHaveBeenCalledTimes(button === cancel ? 0 : 1)
})

// The file was unpacked before the question, so its copy `new` has to go again. `old` stays, as it
// is cleared only after the builder has been left.
test.each([-1, 'USER_CANCELLED'])('who stays with the open lesson (%s) loses nothing', async (reason) => {
  current = 'other'
  exitError = reason
  expect(await open(file, discard)).toEqual(['exit', 'clear new'])
})

test.each([
  ['gives way to the file', undefined, ['clear old', 'open new']],
  ['stays in the builder that shows it', 'old', []],
])('a copy without changes %s, and nobody is asked', async (_, shown, expected) => {
  // The pressed button is `cancel`, so a question would end the opening without calling `opened`.
  dirty = false
  current = shown
  expect(await open(file, cancel)).toEqual(expected)
  expect(opened).toHaveBeenCalledOnce()
})

// The builder is empty when the opening starts. It has to be asked after the unzipping, or `other`
// would be replaced unasked.
test('what was begun while a large file was unpacked stays open if the teacher wants it', async () => {
  begunMeanwhile = 'other'
  expect(await open('/documents/Films.ovl', -1)).toEqual(['exit', 'clear new'])
})

test('a file that takes its time is announced once, until it is there', async () => {
  vi.useFakeTimers()
  const notify = vi.fn()
  memory.shell.services.provide('system', ['shell'], () => ({ notify }))
  // The notice waits 1000 ms and covers the unzipping alone, so 1500 ms is enough for exactly one.
  unpackingTime = 1500
  const opening = open('/documents/Films.ovl', -1)
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  await opening
  expect(notify).toHaveBeenCalledExactlyOnceWith({ title: 'Films', message: expect.stringContaining('large') })
})

// The second call finds the path among those being opened and returns at once.
test('a file that is on its way is not opened twice', async () => {
  await Promise.all([open(file, discard), open(file, discard)])
  expect(steps).toEqual(['clear old'])
})

// The check of the archive fails before the builder is asked to leave, hence no `exit` and no
// `clear`.
test('a damaged file leaves the open lesson and the crashed copy alone', async () => {
  current = 'other'
  damaged = true
  expect(await open(file, discard)).toEqual(['This file is damaged'])
})

test.each([true, false])(
  'a file that was replaced while it is open shows as it is now (changes: %s)',
  async (hasChanges) => {
    ;[current, dirty, isReplaced] = ['old', hasChanges, true]
    // `goOn` would keep `old`; that it is cleared shows that nobody was asked. The second
    // unpacking's `clear new` is not the point here and is filtered out.
    expect((await open(file, goOn)).filter((step) => step !== 'clear new')).toEqual(['exit', 'clear old', 'open new'])
  },
)

test('a lesson on the whiteboard is not opened a second time, nor loses its working copy', async () => {
  dirty = false
  // Without this hash the unchanged copy would be cleared and the file opened afresh.
  memory.shell.windows.shared.set('whiteboard-hash', '#!/lesson-whiteboard/old')
  expect(await open(file, discard)).toEqual([])
  expect(opened).toHaveBeenCalled()
  // Shared values outlive a test, and `beforeEach` does not reset them.
  memory.shell.windows.shared.set('whiteboard-hash', '')
})
