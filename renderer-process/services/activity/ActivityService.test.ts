/*
 * Drives the one shared activityService through loading, changing, saving and leaving an activity,
 * with main replaced by fakes in memory. The fakes act on three variables: disk holds what was
 * written and may be full, button is the answer to a dialog, and dialogs collects the titles.
 * Before a test runs, this state is renewed and an activity is loaded, so the first
 * setCurrentActivity counts as the loaded state and only later ones as changes.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { memory } from '../../testing/host.ts'
import { activityService } from './ActivityService.ts'

const SAVE = 2
let disk: { dirty: boolean; isFull?: boolean; written: object[]; saved?: object; isCleared?: boolean }
let button: number
let dialogs: string[]

const formWith = (text: string) => ({
  activityContainerFolder: 'a1',
  name: 'Match',
  type: 'MATCHING',
  blob: { content: [[{ text }]] },
})
const recordWith = (text: string) => ({ name: 'Match', activityType: 'MATCHING', activityItemDTOs: [{ text }] })

memory.shell.services.provide('open-entity', ['shell'], () => ({
  getState: async () => ({ dirty: disk.dirty, fileName: 'Match.ova' }),
  readDocument: async () => ({ document: {}, resources: [] }),
  readActivityOfLesson: async () => ({
    document: {},
    resources: [['p1', { url: 'file:///p1.png', thumbnail: 'file:///t.png' }]],
  }),
  chooseTarget: async () => ({ name: 'Match' }),
  async write(_kind: string, _folder: string, record: object) {
    if (disk.isFull) throw new Error('The disk is full')
    disk.dirty = true
    disk.written.push(record)
  },
  async save(_kind: string, _folder: string, saved: object) {
    if (disk.isFull) throw new Error('The disk is full')
    Object.assign(disk, { saved, dirty: false })
  },
  clearExtractedEntity: async () => void Object.assign(disk, { isCleared: true }),
}))
memory.shell.services.provide('dialogs', ['shell'], () => ({
  async message({ title }: { title: string }) {
    dialogs.push(title)
    return button
  },
}))

beforeEach(async () => {
  ;[disk, button, dialogs] = [{ dirty: false, written: [] }, -1, []]
  // Must follow the renewal of disk, which the faked getState reads. Loading also drops the
  // activity of the test before.
  await activityService.getActivityById('a1')
})

// With nothing loaded yet, the dirty copy is left alone and no question comes. Once loaded it is
// asked about, and the answer -1 comes back as the rejection.
test('what an earlier session left is neither removed before it was loaded, nor left unasked', async () => {
  disk.dirty = true
  await activityService.exitWithDirtyCheck({ activityContainerFolder: 'a1' })
  activityService.setCurrentActivity(formWith('a'))
  await expect(activityService.exitWithDirtyCheck()).rejects.toBe(-1)
  expect([dialogs.length, disk.isCleared]).toEqual([1, undefined])
})

test('the newest change reaches the working copy, and on leaving the file, as the stored record', async () => {
  // While 'a' is being written, 'ab' and 'abc' arrive. The writer then takes only the newest, so
  // 'ab' never reaches the disk.
  for (const text of ['loaded', 'a', 'ab', 'abc']) activityService.setCurrentActivity(formWith(text))
  button = SAVE
  await activityService.exitWithDirtyCheck()
  expect(disk).toMatchObject({
    written: [recordWith('a'), recordWith('abc')],
    saved: recordWith('abc'),
    isCleared: true,
  })
  expect(JSON.stringify(disk)).not.toContain('activityContainerFolder')
})

test('on a full disk the teacher is told once, keeps the builder, and finds all written when there is room', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  disk.isFull = true
  for (const text of ['loaded', 'a', 'ab']) activityService.setCurrentActivity(formWith(text))
  // Time for the first attempt and for repeats a second apart, none of which opens another dialog.
  await vi.advanceTimersByTimeAsync(3000)
  expect(dialogs).toEqual(['The activity was not saved'])
  button = SAVE
  await expect(activityService.exitWithDirtyCheck()).rejects.toBe('USER_CANCELLED')
  expect([dialogs.slice(1), disk.isCleared]).toEqual([['Save changes?', 'The activity was not saved'], undefined])
  disk.isFull = false
  // The next repeat writes only 'ab', as 'a' was replaced before a write succeeded.
  await vi.advanceTimersByTimeAsync(1000)
  expect(disk.written).toMatchObject([recordWith('ab')])
})

test('the pictures of a lesson’s activity are local, and any other is the school’s', async () => {
  vi.stubGlobal('localStorage', { getItem: () => '"https://school.example/"' })
  await activityService.getActivityById('a2', 'lesson')
  expect([activityService.imageUrlFromObjectId('p1'), activityService.thumbUrlFromObjectId('p1')]).toEqual([
    'file:///p1.png',
    'file:///t.png',
  ])
  // No working copy that was read brought p2, so its address is built from the school's, whose
  // closing slash is cut first.
  expect(activityService.imageUrlFromObjectId('p2')).toBe(
    'https://school.example/fundara/resource/downloadResourceFile?resourceId=p2',
  )
})
