// @vitest-environment happy-dom
import { readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'

// Vitest lifts this above the imports, so the modules loaded below already get the tests' host,
// and main's services can run in the same process as the page's.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { WHITEBOARD_HASH } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { LessonEditingController } from '#lesson/editing/LessonEditingController.ts'
import type { Card, NewLesson } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { sampleLesson } from '#lesson/model/testing/sampleLesson.ts'
import { registerForm } from '#lesson/stage/card/pendingChanges.ts'
import { registerEntities } from '#main-process/services/entities/entityServices.ts'
import { getExtractedEntities, isCrashedEntity } from '#main-process/services/entities/extractedEntities.ts'
import { EntitySaver } from '#main-process/services/entities/saveEntity.ts'
import { findWorkingCopy, unzipEntity } from '#main-process/services/entities/workingCopies.ts'
import { registerSchoolRequests } from '#main-process/services/schoolRequests.ts'
import { Desk } from '#main-process/windows/Desk.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { host, memory } from '../../testing/host.ts'
import { openEntity } from '../openEntity.ts'
import { LessonService } from './LessonService.ts'
import { Handler, Transmitter } from './localBus.ts'
import { OpenLesson } from './OpenLesson.ts'
import { fitIntoBox } from './ResourceService.ts'

let folder: string
/**
 * The path that the file dialogs answer with, for opening as well as for saving. A test sets it
 * before the step that asks; `beforeEach` doesn't clear it.
 */
let chosen: string | undefined
/**
 * The titles of messages and notices in the order they were shown.
 */
let said: string[]
let service: LessonService
let desk: Desk
const at = (...names: string[]) => join(folder, ...names)

/** A page of the whiteboard's window, on the plain route. */
beforeEach(async () => {
  folder = await FileSystemUtils.createTempDirectory()
  said = []
  const choose = async () => chosen
  // `push` gives the new length, which is at least 1, so `&& 0` makes every answer 0, the index of
  // the first button.
  const message = async (dialog: { title: string }) => said.push(dialog.title) && 0
  const notify = (notice: { title: string }) => said.push(notice.title)
  // Neither folder is made here. A test that lists `documents` makes it first, unless the
  // whiteboard is sure to be saved there.
  Object.assign(memory.shell.app.info.paths, { userData: at('data'), documents: at('documents') })
  Object.assign(memory.shell, { dialogs: { saveFile: choose }, system: { notify } })
  memory.shell.services.provide('dialogs', ['whiteboard'], () => ({ openFile: choose, message }))
  desk = new Desk(memory.shell)
  registerEntities(memory.shell, desk)
  // This is the plain whiteboard. Tests of a lesson that has a working copy change the hash to the
  // lesson's and add an `offline` window before they open it.
  memory.addWindow('wheel', { kind: 'whiteboard' })
  Object.assign(host, { windowId: 'whiteboard', sendTo: () => {} })
  location.hash = WHITEBOARD_HASH
  service = new LessonService()
})
afterEach(async () => {
  service.unbindWindowManagerEvents()
  // Node tries again, up to three times, on errors such as EBUSY or ENOTEMPTY, which a file that
  // is still in use can cause.
  await rm(folder, { recursive: true, maxRetries: 3 })
})

/**
 * Shows a lesson as a page would: a new controller goes to the service, then a card is selected.
 * The service stays the same, so a second call in one test puts another lesson in the place of the
 * first.
 */
async function open(lesson: NewLesson = sampleLesson(), isPresenter = false) {
  const transport = { DataHandler: Handler, DataTransmitter: Transmitter }
  const manager = new LessonEditingController({ lesson, isLocalApp: true, isPresenter, ...transport })
  service.setLessonManager(manager)
  await manager.setDefaultCardSelection()
  return manager
}

/**
 * Makes a change that is worth saving. The lesson must have a card with the id `a1`.
 */
const write = (manager: LessonEditingController) =>
  manager.handleComponentEvent({ type: COMPONENT_EVENT.CREATE, data: { cardId: 'a1', component: { type: 'shape' } } })

/** Removes a piece, as an action does before a class or in a preview. */
const play = (manager: LessonEditingController) =>
  manager.handleComponentEvent({ type: COMPONENT_EVENT.REMOVE, data: { component: { id: 'one' } } })

/**
 * The number of components on each card tells the states of a lesson apart without comparing them
 * whole. The students' versions of a card aren't counted.
 */
const count = ({ cards = [] }: NewLesson) => cards.map(({ components }) => components?.length)

/**
 * Reads the lesson by way of main's own unpacking instead of asking the manager for it. `chosen`
 * must name an existing file by then.
 */
async function readSaved(): Promise<NewLesson> {
  const { entityContainerFolder } = await unzipEntity('lesson', chosen!)
  const { document } = await openEntity.readDocument('lesson', entityContainerFolder)
  return document as NewLesson
}

test('the local bus answers the wish for a card’s copy with new ids, and changes none that exist', async () => {
  const manager = await open()
  const ids = (card: Card): string[] => [
    card.id,
    ...card.components.map(({ id }) => id),
    ...(card.tracks ?? []).flatMap(ids),
  ]
  const original = manager.lesson.cards.find(({ tracks }) => tracks?.length)!
  // Taken as plain strings before the copy is made, so that an id changed in place on an original
  // would show in the comparison below.
  const before = manager.lesson.cards.flatMap(ids)
  const copy = (await manager.handleCardEvent({ type: CARD_EVENT.DUPLICATE, data: { card: original } })) as Card
  expect(manager._messageHistory.findLast(({ type }) => type === 'cardClone')?.getBody().clonedCard).toMatchObject({
    id: copy.id,
  })
  // `ordinal` is the original's index, so the copy has to stand right behind it.
  expect(manager.lesson.cards[original.ordinal! + 1]).toBe(copy)
  expect(manager.lesson.cards.filter((card) => card !== copy).flatMap(ids)).toEqual(before)
  // Counts the copy's new ids at every depth. A card with two components and one empty track has 1
  // + 2 + 1 = 4 ids; if the copy kept one of them, only 3 would be new.
  expect(ids(copy).filter((id) => !before.includes(id))).toHaveLength(ids(original).length)
})

test('the strip offers the results of the lesson that the whiteboard shows, and none once that is left', async () => {
  let hasPolls: boolean | undefined
  host.windows.events.on('polling-cards-answer', (answer) => {
    hasPolls = answer
  })
  const { cards = [], ...lesson } = sampleLesson()
  await open({ ...lesson, cards: [...cards, { id: 'poll', type: 'POLL' }] })
  // The answer comes as an event after `open` has resolved. Waiting for `true` here makes sure
  // that the `false` below belongs to the second lesson.
  await vi.waitFor(() => expect(hasPolls).toBe(true))
  await open()
  await vi.waitFor(() => expect(hasPolls).toBe(false))
})

test('a whiteboard that can’t be saved says so and stays; left again, it becomes a file', async () => {
  const manager = await open()
  await write(manager)
  // A file of that name keeps the folder from being made, so saving has to fail until it is
  // removed.
  await writeFile(at('documents'), 'in the way')
  await expect(service.exportWhiteboardAsLesson()).rejects.toBe(0)
  await rm(at('documents'))
  await write(manager)
  await service.exportWhiteboardAsLesson()
  // One title for the failure and one for the success: the first attempt must not claim to have
  // saved anything.
  expect(said).toEqual(['The whiteboard was not saved', 'Whiteboard saved'])
  expect(await readdir(at('documents'))).toHaveLength(1)
  // Once the whiteboard has become a file, its working copy has to be gone.
  expect(await readdir(at('data', 'lessons', 'extracted'))).toEqual([])
})

// The columns are whether a shape is added after saving, whether a write is still running on
// leaving, and how many files `documents` then holds. `Rain.ovl` lies outside that folder, so the
// number counts just what leaving has made.
test.each([
  ['leaves no second file', false, false, 0],
  ['and written on again leaves that file alone', true, false, 1],
  ['and is left while it is written again loses none of that', true, true, 1],
])('a whiteboard that was saved as a lesson %s', async (_, writesOn, isBeingWritten, files) => {
  const manager = await open()
  await FileSystemUtils.ensureFolder(at('documents'))
  chosen = at('Rain.ovl')
  await service.saveLessonLocal(true)
  const saved = await readFile(chosen)
  if (writesOn) await write(manager)
  // Not awaited, so that leaving begins while this write is under way.
  if (isBeingWritten) void service.writeNow()
  await service.exportWhiteboardAsLesson()
  expect(await readdir(at('documents'))).toHaveLength(files)
  expect(await readFile(chosen)).toEqual(saved)
})

// The last column has an entry for each file, with the number of components on its cards: `[[1,
// 1]]` is one file with two cards of one component each. A poll alone isn't worth a file.
test.each([
  ['leaves no file', false, false, []],
  ['and a shape become one file', true, false, [[1, 1]]],
  ['whose shape was removed leaves no file', true, true, []],
])('a whiteboard with a poll %s', async (_, writes, removes, expected) => {
  const manager = await open(openLesson({ id: 'board', cards: [{ id: 'a1', type: 'TEACHER' }] }))
  await FileSystemUtils.ensureFolder(at('documents'))
  await manager.handleCardEvent({ type: CARD_EVENT.ADD, data: { cardType: 'POLL', pollId: 'poll' } })
  if (writes) await write(manager)
  // The shape gets into the working copy before it is removed, so the third case also covers a
  // board that was once worth keeping and no longer is.
  await service.writeNow()
  const [component] = manager.lesson.cards[0]!.components
  if (removes) await manager.handleComponentEvent({ type: COMPONENT_EVENT.REMOVE, data: { component } })
  await service.exportWhiteboardAsLesson()
  const saved = []
  for (const name of await readdir(at('documents'))) {
    chosen = at('documents', name)
    saved.push(count(await readSaved()))
  }
  expect(saved).toEqual(expected)
})

test('what is written while a lesson is saved on being left comes into its file, too, but not what is played', async () => {
  location.hash = `${WHITEBOARD_HASH}/lesson`
  memory.addWindow('wheel', { kind: 'offline' })
  // The answer 1 is the one that has the lesson saved on leaving.
  memory.shell.services.provide('dialogs', ['offline'], () => ({ message: async () => 1 }))
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  const manager = await open(await service.getFullyLoadedLesson('lesson'), true)
  await write(manager)
  chosen = at('Rain.ovl')
  const { save } = EntitySaver.prototype
  let written: unknown
  // Steps in once, at the moment when main is about to save, and hands over to the real `save`
  // with the same saver and arguments at the end.
  vi.spyOn(EntitySaver.prototype, 'save').mockImplementationOnce(async function (this: EntitySaver, ...given) {
    await write(manager)
    // Counted between the addition and the removal: the file must have the first and not the
    // second.
    written = count(manager.lesson)
    await play(manager)
    // As main asks for it when the computer is shut down.
    await service.writeNow()
    await save.apply(this, given)
  })
  await service.exitWithDirtyCheck()
  expect(count(await readSaved())).toEqual(written)
})

test('a lesson that is saved in the middle of its preview is saved as it was before, and the preview goes on', async () => {
  location.hash = `${WHITEBOARD_HASH}/lesson`
  memory.addWindow('wheel', { kind: 'offline' })
  // This service has no methods, so a question to the teacher would make the test fail.
  memory.shell.services.provide('dialogs', ['offline'], () => ({}))
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  const manager = await open(await service.getFullyLoadedLesson('lesson'))
  await write(manager)
  const before = count(manager.lesson)
  manager.startPlaying()
  chosen = at('Rain.ovl')
  const { promise, resolve } = withResolvers<void>()
  // Holds the write open until `resolve`, which leaves time to remove a piece while the save waits
  // behind it.
  vi.spyOn(EntitySaver.prototype, 'write').mockReturnValueOnce(promise)
  void service.writeNow()
  const saving = service.saveLessonLocal()
  // The new name shows that the file has been chosen and the save is under way.
  await vi.waitFor(() => expect(manager.lesson.name).toBe('Rain'))
  // The save waits for the write before it.
  await play(manager)
  resolve()
  await saving
  expect(count(await readSaved())).toEqual(before)
  // Saving must not end the preview: the piece that was removed in it is still missing on the
  // screen.
  expect(count(manager.lesson)).not.toEqual(before)
  manager.endPlaying()
  expect(count(manager.lesson)).toEqual(before)
  // Going back to the state before the preview is no change of the lesson.
  expect(service.hasUnsavedChanges()).toBe(false)
})

test('what a class has only moved stays so on the whiteboard, also when saving fails, and out of the working copy', async () => {
  location.hash = `${WHITEBOARD_HASH}/lesson`
  memory.addWindow('wheel', { kind: 'offline' })
  memory.shell.services.provide('dialogs', ['offline'], () => ({ message: async () => 0 }))
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  const manager = await open(await service.getFullyLoadedLesson('lesson'), true)
  await write(manager)
  const before = count(manager.lesson)
  await play(manager)
  const moved = count(manager.lesson)
  expect(moved).not.toEqual(before)
  await service.onCardSelect()
  // What is read back has the added shape, but not the removal that was made as in a class.
  expect(count(await service.getFullyLoadedLesson('lesson'))).toEqual(before)
  chosen = at('Rain.ovl')
  vi.spyOn(EntitySaver.prototype, 'save').mockRejectedValueOnce(new Error('The stick is gone'))
  await expect(service.saveToLeave()).rejects.toBeDefined()
  // The file is meant to get the lesson without the class's moves. When saving fails, the
  // whiteboard must still show them.
  expect(count(manager.lesson)).toEqual(moved)
})

test('a working copy knows when its file has been replaced, but not by its own saving', async () => {
  location.hash = `${WHITEBOARD_HASH}/lesson`
  memory.addWindow('wheel', { kind: 'offline' })
  memory.shell.services.provide('dialogs', ['offline'], () => ({}))
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  const manager = await open(await service.getFullyLoadedLesson('lesson'))
  await write(manager)
  expect(service.hasUnsavedChanges()).toBe(true)
  chosen = at('Rain.ovl')
  await service.saveLessonLocal()
  expect([manager.lesson.name, service.hasUnsavedChanges()]).toEqual(['Rain', false])
  // Saving changes the file, too, so the working copy has to take note of the new one, or its own
  // save would look like a replacement.
  expect(await isCrashedEntity('lesson', chosen, desk)).not.toHaveProperty('isReplaced')
  await writeFile(chosen, 'another')
  expect(await isCrashedEntity('lesson', chosen, desk)).toMatchObject({ isReplaced: true })
})

test('a lesson that takes long to write is written again only after a rest', async () => {
  // Only the interval and the clock of `performance` are faked. Ordinary timeouts go on in real
  // time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
  const { promise, resolve } = withResolvers<void>()
  await open()
  // Every call gets the same promise. Once it is resolved, later writes end at once.
  const writing = vi.spyOn(OpenLesson.prototype, 'writeChanges').mockReturnValue(promise)
  await vi.advanceTimersByTimeAsync(5000)
  resolve()
  await vi.advanceTimersByTimeAsync(8000)
  // The first write ends at 5 s. At 13 s there is still one call, and by 18 s there must be
  // another, so the rest lasts longer than 8 s here.
  expect(writing).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(5000)
  expect(writing.mock.calls.length).toBeGreaterThan(1)
})

// The columns are the seconds of the last pass and whether the pen goes on during them.
test.each([
  ['once the pen pauses', 6, false],
  ['after a while though the pen never does', 20, true],
])('a lesson that takes long to write is written %s', async (_, seconds, goesOn) => {
  // `Date` is faked here as well, because `changedAt` is set from it and has to keep step with the
  // interval.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance', 'Date'] })
  const manager = await open()
  const { promise, resolve } = withResolvers<void>()
  const writing = vi.spyOn(OpenLesson.prototype, 'writeChanges').mockReturnValueOnce(promise).mockResolvedValue()
  // Lets the test decide whether there is anything to write, whatever the lesson holds.
  const hasChanges = vi.spyOn(OpenLesson.prototype, 'hasUnwrittenChanges', 'get').mockReturnValue(true)
  const pass = async (seconds: number, isWriting: boolean) => {
    for (let second = 0; second < seconds; second++) {
      // Half a second ahead of the clock, so that after each step of a second the last stroke is
      // just 500 ms old.
      if (isWriting) manager.changedAt = Date.now() + 500
      await vi.advanceTimersByTimeAsync(1000)
    }
    return writing.mock.calls.length
  }
  await pass(5, true)
  resolve()
  hasChanges.mockReturnValue(false)
  // With nothing to write, these 15 s let the rest after the long write run out. What holds back
  // the next write is then the pen alone.
  const before = await pass(15, false)
  hasChanges.mockReturnValue(true)
  expect(await pass(6, true)).toBe(before)
  // Either the pen pauses for 6 s, or it goes on for 20 s more, 26 s in all with the pass before.
  // Both must lead to a write.
  expect(await pass(seconds, goesOn)).toBeGreaterThan(before)
})

test('a lesson is on its way to main once at a time, as it may take all of the memory there', async () => {
  const manager = await open()
  await write(manager)
  await service.writeNow()
  chosen = at('Rain.ovl')
  await FileSystemUtils.ensureFolder(at('documents'))
  const { promise, resolve } = withResolvers<void>()
  const writing = vi.spyOn(EntitySaver.prototype, 'write').mockReturnValue(promise)
  const packing = vi.spyOn(EntitySaver.prototype, 'save').mockResolvedValue()
  // A second change, so that `writeNow` has something to send again.
  await write(manager)
  void service.writeNow()
  const saving = service.saveLessonLocal()
  await vi.waitFor(() => expect(manager.lesson.name).toBe('Rain'))
  // The save is past its dialog, yet it may not pack while the write is held: one write, no
  // packing. Resolving the promise lets it go on.
  expect([writing.mock.calls.length, packing.mock.calls.length]).toEqual([1, 0])
  resolve()
  await saving
  expect(packing).toHaveBeenCalledTimes(1)
})

test('a lesson reaches the school although the sign-in has ended while it was written', async () => {
  location.hash = `${WHITEBOARD_HASH}/lesson`
  memory.addWindow('wheel', { kind: 'offline' })
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  await open(await service.getFullyLoadedLesson('lesson'))
  chosen = at('Rain.ovl')
  const asked: string[] = []
  const request = async ({ url }: { url: string }) => {
    asked.push(url.split('/fundara/')[1]!)
    // The first request is refused as if the session had ended; those after it succeed.
    const body = { data: {}, errorMsgKeys: asked.length === 1 ? [MESSAGE_KEYS.sessionInvalid] : [] }
    return { status: asked.length === 1 ? 401 : 200, body }
  }
  Object.assign(memory.shell, { net: { request } })
  registerSchoolRequests(memory.shell)
  const { events, shared } = memory.shell.windows
  shared.set('tenant', 'https://school.example')
  // Takes the part of the teacher who signs in again: the renewal is announced as soon as the end
  // is.
  events.once('sign-in-ended', () => events.emit('sign-in-renewed', true))
  await service.uploadLesson()
  // The first `login/user` is refused, the second repeats it after the renewal, and the lesson
  // follows.
  expect(asked).toEqual(['login/user', 'login/user', 'import/lesson'])
})

test('what is written in an open form is kept beside the working copy until the form is done, or its page begins anew', async () => {
  location.hash = `${WHITEBOARD_HASH}/lesson`
  memory.addWindow('wheel', { kind: 'offline' })
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  await open(await service.getFullyLoadedLesson('lesson'))
  const isKept = (draft?: object) =>
    vi.waitFor(async () => {
      // Each round sends the event anew, as nothing here can wait for the draft to be written
      // after it.
      dispatchEvent(new Event('beforeunload'))
      const [entry] = await getExtractedEntities('lesson')
      // A draft doesn't make the working copy count as changed, so `dirty` stays false even while
      // one is kept.
      expect([entry?.draft?.values, entry?.dirty]).toEqual([draft, false])
    })
  const end = registerForm(() => {}, { description: 'Halves' })
  await isKept({ description: 'Halves' })
  end()
  await isKept()
  // This form stays open to the end of the test. It is taken off the list afterwards so that later
  // tests don't find it.
  onTestFinished(registerForm(() => {}, { description: 'Thirds' }))
  await isKept({ description: 'Thirds' })
  const load = async (page: LessonService) => (await page.getFullyLoadedLesson('lesson')).description
  // The service that has already loaded the lesson gets it without the draft. A new service acts
  // as the page that begins anew, and finds the draft put in.
  expect(await load(service)).not.toBe('Thirds')
  expect(await load(new LessonService())).toBe('Thirds')
})

test('a sound is only copied, and a file whose card has gone leaves nothing behind', async () => {
  const manager = await open()
  chosen = at('bell.WAV')
  await writeFile(chosen, 'ding')
  const sound = await service.handleAudioFileSelect()
  // The file lies in a folder named after the first five characters of its id, and its extension
  // keeps the capitals of `bell.WAV`.
  expect(sound?.path).toMatch(new RegExp(`^file://.*/${sound!.resourceId.slice(0, 5)}/${sound!.resourceId}\\.WAV$`))

  await writeFile(at('song.mp3'), 'la')
  // Not awaited, so that the card is removed while the song is still on its way to it.
  const inserting = service.handleLocalDropFile({ filePath: at('song.mp3') })
  await manager.handleCardEvent({ type: CARD_EVENT.REMOVE, data: { card: manager.getCurrentCard() } })
  await inserting
  expect(said).toEqual(['“song.mp3” was not inserted'])
  const { entityFolder } = await findWorkingCopy('lesson', 'lesson')
  // The one entry left is the sound's: what was copied for the song has been cleared away, and
  // `resources.json` doesn't list it either.
  expect(await readdir(join(entityFolder, 'resource'))).toHaveLength(1)
  expect(await FileSystemUtils.readJSONFile(join(entityFolder, 'json', 'resources.json'))).toMatchObject([
    { id: sound!.resourceId, version: '3.5', thumbnailPath: '' },
  ])
})

test('whoever leaves while a file is on its way into the lesson is asked what becomes of it', async () => {
  location.hash = `${WHITEBOARD_HASH}/lesson`
  memory.addWindow('wheel', { kind: 'offline' })
  const message = vi.fn(async () => 0)
  memory.shell.services.provide('dialogs', ['offline'], () => ({ message }))
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  await open(await service.getFullyLoadedLesson('lesson'))
  await writeFile(at('song.mp3'), 'la')
  // Nothing else changes the lesson in this test, so the question on leaving can come from this
  // file alone.
  const inserting = service.handleLocalDropFile({ filePath: at('song.mp3') })
  await service.exitWithDirtyCheck()
  await inserting
  expect(message).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ title: i18n.components.panels.Apps.saveDialogTitle }),
  )
})

test('a page can write only pictures, and only beside a resource', async () => {
  await openEntity.generateExtractedLesson({ ...sampleLesson() })
  const { entityFolder } = await findWorkingCopy('lesson', 'lesson')
  // The first name is a picture outside `resource`, the second lies there but is no picture, and
  // the third climbs out by way of `..`.
  for (const name of ['json/lesson.png', 'resource/abcde/run.sh', 'resource/../../../../../../escaped.png'])
    await expect(openEntity.writeResourcePicture(`${entityFolder}/${name}`, '')).rejects.toThrow('no place')
  await expect(openEntity.copyResource('lesson', 'lesson', { type: 'image/../../x', data: '' })).rejects.toThrow('kind')
  // As the name of a folder, `..` would mean the one above the resources, so it has to be refused.
  await expect(openEntity.removeResource('lesson', 'lesson', '..')).rejects.toThrow('name a folder')
})

// A small picture isn't enlarged. 199 by 250 shrinks by 200 / 250 = 0.8, and 159.2 is rounded to
// 159. 4000 by 2 shrinks by 0.05, which would make the height 0.1, but no side falls below 1.
test.each([
  [150, 100, 150, 100],
  [400, 300, 200, 150],
  [199, 250, 159, 200],
  [4000, 2, 200, 1],
])('the thumbnail of %i by %i is %i by %i', (width, height, ...thumbnail) => {
  // `Object.values` goes by the order of the members, so `fitIntoBox` has to give the width before
  // the height.
  expect(Object.values(fitIntoBox({ width, height }, 200))).toEqual(thumbnail)
})
