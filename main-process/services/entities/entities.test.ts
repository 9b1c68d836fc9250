import { existsSync, type StatsFs } from 'node:fs'
import { access, mkdir, readdir, readFile, statfs, utimes, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import sharp from 'sharp'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { ZipFile } from 'yazl'
import type { LessonDocument } from '#common/entities/LessonDocument.ts'
import { packLesson } from '#common/entities/packLesson.ts'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { allTurnsEnded } from '#common/files/inTurn.ts'
import { setApplication } from '#common/shell/application.ts'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { Desk } from '../../windows/Desk.ts'
import { getContainerFolder, getExtractedEntityListFile, getRecentEntitiesFile } from './entityPaths.ts'
import { type EntityService, type OpenEntityService, registerEntities } from './entityServices.ts'
import { getExtractedEntities } from './extractedEntities.ts'
import { uploadEntityFile } from './uploadEntityFile.ts'
import { clearUnchangedCopies } from './workingCopies.ts'

vi.mock('node:fs/promises', async (load) => {
  const files = await load<typeof import('node:fs/promises')>()
  return { ...files, access: vi.fn(files.access), statfs: vi.fn(files.statfs), writeFile: vi.fn(files.writeFile) }
})

let folder: string
let entities: EntityService
let builder: OpenEntityService
let chosenFile: string | undefined
let dialogs: object
let desk: Desk
const at = (...names: string[]) => join(folder, ...names)

beforeEach(async () => {
  folder = await FileSystemUtils.createTempDirectory()
  await mkdir(at('documents'))
  const memory = new MemoryShell()
  Object.assign(memory.shell.app.info.paths, { userData: at('data'), documents: at('documents') })
  dialogs = { saveFile: async () => chosenFile, forgetFolder: () => {}, dismiss: () => {} }
  Object.assign(memory.shell, { dialogs })
  setApplication({ info: memory.shell.app.info, windows: memory.shell.windows })
  desk = new Desk(memory.shell)
  registerEntities(memory.shell, desk)
  memory.addWindow('builder', { kind: 'offline' })
  entities = memory.service('wheel', 'entities') as EntityService
  builder = memory.service('builder', 'open-entity') as OpenEntityService
})
afterEach(() => FileSystemUtils.removeDirectory(folder))

async function saveAs(kind: EntityKind, containerFolder: string, file: string, document: Record<string, unknown>) {
  chosenFile = file
  await builder.chooseTarget(kind, containerFolder, { saveAs: true })
  await builder.save(kind, containerFolder, document)
}

test('a new lesson becomes a file with one root folder, and opens again with its ids', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  const { id, document } = await builder.readDocument('lesson', entityContainerFolder)
  await saveAs('lesson', entityContainerFolder, at('documents', 'Angles.ovl'), document)

  await ArchiveService.extractZip(at('documents', 'Angles.ovl'), at('unpacked'))
  expect(await readdir(at('unpacked'))).toEqual(['Untitled Lesson'])
  const read = async (...names: string[]) =>
    JSON.parse(await readFile(at('unpacked', 'Untitled Lesson', ...names), 'utf8'))
  expect(await read('metadata.json')).toEqual([{ version: 3, id, type: 'LESSON', isParent: true, children: [] }])
  expect(await read(id, 'json', 'lesson.json')).toMatchObject({ id: null, cards: [{ id: null }, { id: null }] })
  expect(await read(id, 'json', 'resources.json')).toEqual([])

  // The working copy keeps the form in which the lesson is edited.
  expect((await builder.readDocument('lesson', entityContainerFolder)).document).toEqual(document)
  expect(await entities.getExtractedEntities('lesson')).toMatchObject([
    { filePath: at('documents', 'Angles.ovl'), dirty: false, saved: true, containerFolder: entityContainerFolder },
  ])

  await entities.clearExtractedEntity('lesson', entityContainerFolder)
  const again = await entities.unzipEntity('lesson', at('documents', 'Angles.ovl'))
  expect(again.entityContainerFolder).not.toBe(entityContainerFolder)
  expect((await builder.readDocument('lesson', again.entityContainerFolder)).document).toMatchObject({ id })
  expect(await entities.getExtractedEntities('lesson')).toHaveLength(1)
})

test('new work proposes a name that no file has, and a folder that can’t be written leads to another choice', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  await writeFile(at('documents', 'Angles.ovl'), 'another lesson')
  const message = vi.fn(async () => 0)
  const saveFile = vi.fn(async (_: { defaultPath: string }) => at('documents', 'Lines.ovl'))
  saveFile.mockResolvedValueOnce(at('gone', 'Angles.ovl'))
  Object.assign(dialogs, { message, saveFile })
  const { fileName } = await builder.chooseTarget('lesson', entityContainerFolder, { name: 'Angles' })
  expect(saveFile.mock.calls[0]![0].defaultPath).toBe(at('documents', 'Angles (2).ovl'))
  expect([fileName, message.mock.calls.length]).toEqual(['Lines.ovl', 1])
})

test('a lesson that was saved elsewhere since it was opened is replaced only if the teacher agrees', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  const file = at('documents', 'Angles.ovl')
  await saveAs('lesson', id, file, { name: 'Angles' })
  const message = vi.fn(async () => 2)
  Object.assign(dialogs, { message })
  const choose = () => builder.chooseTarget('lesson', id)
  await utimes(file, 0, 0)
  expect(await choose()).toMatchObject({ name: 'Angles' })
  expect(message).not.toHaveBeenCalled()

  // A number that was corrected at home changes the lesson's checksum, but not the file's size.
  const fromHome = await readFile(file)
  fromHome[fromHome.indexOf('PK\x01\x02') + 16]! ^= 1
  await writeFile(file, fromHome)
  await expect(choose()).rejects.toMatchObject({ errorCode: 'USER_CANCELLED' })
  message.mockResolvedValue(1)
  chosenFile = at('documents', 'Angles at school.ovl')
  expect(await choose()).toMatchObject({ name: 'Angles at school' })
  message.mockResolvedValue(0)
  expect(await choose()).toMatchObject({ name: 'Angles' })
})

test('an activity is one of its own from its first save on', async () => {
  const { entityContainerFolder: copy } = await entities.createNewEntityExtracted('activity')
  expect(await entities.getExtractedEntities('activity')).toMatchObject([{ filePath: '', activityId: copy }])
  const { id } = await builder.readDocument('activity', copy)
  await saveAs('activity', copy, at('Match.ova'), { id, name: 'Match' })
  await ArchiveService.extractZip(at('Match.ova'), at('unpacked'))
  const metadata = await readFile(at('unpacked', 'new-activity', 'metadata.json'), 'utf8')
  expect(JSON.parse(metadata)).toEqual([
    { version: 3, id, type: 'LEARNINGACTIVITY', isParent: true, parentId: null, isCopyByReference: false },
  ])
})

test('a lesson with more ink than could be opened again is not saved, and its file stays', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  const { document } = await builder.readDocument('lesson', entityContainerFolder)
  const file = at('documents', 'Ink.ovl')
  await saveAs('lesson', entityContainerFolder, file, { ...document })
  const before = await readFile(file)
  const longer = { ...document, ink: 'M'.repeat(130_000_000) }
  await expect(builder.write('lesson', entityContainerFolder, longer)).rejects.toMatchObject({ errorCode: 'TOO_LONG' })
  await expect(saveAs('lesson', entityContainerFolder, file, longer)).rejects.toMatchObject({ errorCode: 'TOO_LONG' })
  expect(await readFile(file)).toEqual(before)
})

test('activities that were saved from one another stay two in a lesson', async () => {
  const lesson = (await entities.createNewEntityExtracted('lesson')).entityContainerFolder
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('activity')
  const names = ['Easy', 'Hard']
  const inserted: string[] = []
  for (const name of names) {
    chosenFile = at(`${name}.ova`)
    await builder.chooseTarget('activity', id, { saveAs: true })
    await builder.save('activity', id, { id, name })
    inserted.push(await builder.copyActivityIntoLesson(lesson, chosenFile))
  }
  const read = await Promise.all(inserted.map((one) => builder.readActivityOfLesson(lesson, one)))
  expect(read.map(({ document }) => document.name)).toEqual(names)
})

test('a picture that is chosen for two cells of a game is one picture', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('activity')
  const chosen = ['apple', 'pear', 'apple'].map((name, index) => ({ name, file: at(`${index}.png`) }))
  for (const { name, file } of chosen) await writeFile(file, name)
  const openFile = vi.fn()
  Object.assign(dialogs, { openFile })
  const pictures: unknown[] = []
  for (const { file } of chosen) {
    openFile.mockResolvedValueOnce(file)
    pictures.push(await builder.attachPicture('activity', id))
  }
  expect(pictures[2]).toEqual(pictures[0])
  expect((await builder.readDocument('activity', id)).resources).toHaveLength(2)
})

test('a picture that would freeze the page of a game is refused when it is chosen', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('activity')
  await writeFile(at('endless.png'), pictureHead(23_000))
  Object.assign(dialogs, { openFile: async () => at('endless.png') })
  await expect(builder.attachPicture('activity', id)).rejects.toThrow('pixels')
  expect((await builder.readDocument('activity', id)).resources).toEqual([])
})

test('a picture, a game and a sound that were copied on the whiteboard stay in the lesson when that is put away', async () => {
  const ids = [await entities.createNewEntityExtracted('lesson'), await entities.createNewEntityExtracted('lesson')]
  const [whiteboard = '', lesson = ''] = ids.map(({ entityContainerFolder }) => entityContainerFolder)
  const picture = await builder.copyResource('lesson', whiteboard, { type: 'image/png', data: btoa('leaf') })
  await writeFile(at('song.mp3'), 'la')
  const sound = await builder.copyResource('lesson', whiteboard, at('song.mp3'))
  for (const file of [picture, sound]) await builder.listResource('lesson', whiteboard, file)
  const { entityContainerFolder: game } = await entities.createNewEntityExtracted('activity')
  await saveAs('activity', game, at('Match.ova'), { id: game, name: 'Match' })
  const learningActivityId = await builder.copyActivityIntoLesson(whiteboard, at('Match.ova'))

  const components = [
    {
      id: '1',
      childComponents: [{ id: '2', blob: { url: pathToFileURL(picture.path).href, resourceId: picture.id } }],
    },
    { id: '3', blob: { learningActivityId, desktopLessonFolder: whiteboard } },
    { id: '4', blob: { actions: { trigger: [{ url: pathToFileURL(sound.path).href }] } } },
  ]
  const document = { id: lesson, cards: [{ id: 'card', components }] }
  await builder.write('lesson', lesson, document)
  await entities.clearExtractedEntity('lesson', whiteboard)
  await saveAs('lesson', lesson, at('Leaves.ovl'), document)
  const { entityContainerFolder: again } = await entities.unzipEntity('lesson', at('Leaves.ovl'))
  const { resources } = await builder.readDocument('lesson', again)
  expect(resources.map(([id]) => id)).toEqual([picture.id, sound.id])
  expect(await readFile(fileURLToPath(resources[0]![1].url), 'utf8')).toBe('leaf')
  await builder.readActivityOfLesson(again, learningActivityId)
})

test('what was copied is pasted into the next lesson too, though its own was left', async () => {
  const newLesson = async () => (await entities.createNewEntityExtracted('lesson')).entityContainerFolder
  const leave = (lesson: string) => builder.clearExtractedEntity('lesson', lesson)
  const [first, next] = [await newLesson(), await newLesson()]
  const picture = await builder.copyResource('lesson', first, { type: 'image/png', data: btoa('leaf') })
  await builder.listResource('lesson', first, picture)
  await builder.noteCopy(first)
  await leave(first)
  expect(await builder.getState('lesson', first)).toBeFalsy()

  const components = [{ id: '1', blob: { url: pathToFileURL(picture.path).href } }]
  await builder.write('lesson', next, { id: next, cards: [{ id: 'card', components }] })
  expect((await builder.readDocument('lesson', next)).resources).toHaveLength(1)
  await builder.noteCopy(next)
  await leave(next)
  const folders = () => readdir(join(getContainerFolder('lesson', next), '..'))
  expect(await folders()).toEqual([next])
  await clearUnchangedCopies()
  expect(await folders()).toEqual([])
})

test('a lesson is written although a picture was copied into it whose own lesson has lost the file', async () => {
  const ids = [await entities.createNewEntityExtracted('lesson'), await entities.createNewEntityExtracted('lesson')]
  const [whiteboard = '', lesson = ''] = ids.map(({ entityContainerFolder }) => entityContainerFolder)
  const picture = await builder.copyResource('lesson', whiteboard, { type: 'image/png', data: btoa('leaf') })
  await builder.listResource('lesson', whiteboard, picture)
  await FileSystemUtils.removeDirectory(join(picture.path, '..'))
  const components = [{ id: '1', blob: { url: pathToFileURL(picture.path).href } }]
  await builder.write('lesson', lesson, { id: lesson, name: 'Trees', cards: [{ id: 'card', components }] })
  expect(await entities.readTitle('lesson', lesson)).toBe('Trees')
})

test('a change that comes while the file is written leaves the working copy marked as newer', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  const saving = saveAs('lesson', id, at('A.ovl'), { id, name: 'first' })
  const { archiveFolder } = ArchiveService
  vi.spyOn(ArchiveService, 'archiveFolder').mockImplementation(async (...args) => {
    void builder.write('lesson', id, { id, name: 'second' })
    return archiveFolder(...args)
  })
  await saving
  await vi.waitFor(async () => {
    expect((await builder.readDocument('lesson', id)).document).toMatchObject({ name: 'second' })
  })
  expect(await entities.getExtractedEntities('lesson')).toMatchObject([{ dirty: true }])
})

test.each([
  ['the disk', 'ENOSPC'],
  ['the account', 'EDQUOT'],
])('a file for which %s has no room isn’t called damaged', async (_, code) => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  const file = at('documents', 'Whole.ovl')
  await saveAs('lesson', entityContainerFolder, file, { name: 'Whole' })
  const activity = await entities.createNewEntityExtracted('activity')
  const activityFile = at('documents', 'Whole.ova')
  await saveAs('activity', activity.entityContainerFolder, activityFile, { name: 'Whole' })
  const write = vi.mocked(writeFile)
  const toDisk = write.getMockImplementation()!
  onTestFinished(() => void write.mockImplementation(toDisk))
  const full = Object.assign(new Error('no room'), { code })
  write.mockRejectedValue(full)
  await expect(entities.unzipEntity('lesson', file)).rejects.toMatchObject({ errorCode: 'NO_ROOM' })
  vi.spyOn(ArchiveService, 'extractZip').mockRejectedValueOnce(full)
  await expect(builder.copyActivityIntoLesson(entityContainerFolder, activityFile)).rejects.toMatchObject({ code })
})

/** Nothing more can be written into the shell's own data as long as this is there. */
function fillDisk(path: string): void {
  const write = vi.mocked(writeFile)
  const toDisk = write.getMockImplementation()!
  onTestFinished(() => void write.mockImplementation(toDisk))
  write.mockImplementation(async (target, ...rest) => {
    if (String(target).startsWith(at('data')) && existsSync(path))
      throw Object.assign(new Error('no space left on device'), { code: 'ENOSPC' })
    await toDisk(target, ...rest)
  })
}

test('a lesson whose own disk is full can be saved on another one, and then makes room', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  fillDisk(getContainerFolder('lesson', entityContainerFolder))
  const file = at('documents', 'Rescued.ovl')
  await saveAs('lesson', entityContainerFolder, file, { name: 'Rescued' })
  await entities.clearExtractedEntity('lesson', entityContainerFolder)
  expect(await entities.getExtractedEntities('lesson')).toEqual([])
  const again = await entities.unzipEntity('lesson', file)
  expect((await builder.readDocument('lesson', again.entityContainerFolder)).document).toMatchObject({
    name: 'Rescued',
  })
})

test('a film that has filled the disk makes room again when it is given up', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  await writeFile(at('film.mp4'), 'frames')
  const film = await builder.copyResource('lesson', entityContainerFolder, at('film.mp4'))
  fillDisk(film.path)
  await builder.removeResource('lesson', entityContainerFolder, film.id)
  expect(existsSync(film.path)).toBe(false)
})

test('a lesson can be left while Windows lets nobody remove its film, which then goes at the next start', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  vi.spyOn(FileSystemUtils, 'removeDirectory').mockRejectedValueOnce(new Error('resource busy or locked'))
  await builder.clearExtractedEntity('lesson', id)
  expect(await builder.getState('lesson', id)).toBeFalsy()
  expect(existsSync(getContainerFolder('lesson', id))).toBe(true)
  await clearUnchangedCopies()
  expect(existsSync(getContainerFolder('lesson', id))).toBe(false)
})

test('changes that could not be saved into the file count as unsaved, and the file is proposed again', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  vi.spyOn(ArchiveService, 'archiveFolder').mockRejectedValueOnce(new Error('no room'))
  await expect(saveAs('lesson', id, at('A.ovl'), { id, name: 'changed' })).rejects.toThrow('no room')
  expect(await entities.getExtractedEntities('lesson')).toMatchObject([{ filePath: '', dirty: true }])
  const saveFile = vi.fn(async (_: { defaultPath: string }) => at('B.ovl'))
  Object.assign(dialogs, { saveFile })
  await builder.chooseTarget('lesson', id)
  expect(saveFile.mock.calls[0]![0].defaultPath).toBe(at('A.ovl'))
})

test.each(['A/B', '..', '', 'con', 'x'.repeat(300), 'Wo? "Hier": <da>'])(
  'a lesson with the title "%s" gets one folder inside its container',
  async (title) => {
    const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson', { id: 'l1', title })
    expect((await builder.readDocument('lesson', entityContainerFolder)).document).toMatchObject({ id: 'l1', title })
    expect(await readdir(at('data', 'lessons', 'extracted', 'l1'))).toHaveLength(1)
  },
)

test('a lesson that was renamed is written over in its own folder', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson', { id: 'l1', title: 'Old' })
  const renamed = { id: 'l2', title: 'New', lessonContainerFolder: entityContainerFolder }
  expect(await builder.overwriteLessonJson(renamed)).toEqual({ entityContainerFolder })
  expect((await builder.readDocument('lesson', entityContainerFolder)).document).toMatchObject({ title: 'New' })
})

test('a lesson that is made anew under its id is listed once, and no longer belongs to a file', async () => {
  const lesson = { id: 'l1', title: 'Board' }
  await builder.generateExtractedLesson(lesson)
  await saveAs('lesson', 'l1', at('Board.ovl'), lesson)
  await builder.generateExtractedLesson(lesson)
  expect(await entities.getExtractedEntities('lesson')).toMatchObject([{ filePath: '', containerFolder: 'l1' }])
})

test.each(['..', '../lessons', '/etc', 'a\\b', ''])('"%s" names no working copy', async (name) => {
  await mkdir(at('data', 'lessons', 'extracted'), { recursive: true })
  await expect(entities.clearExtractedEntity('lesson', name)).rejects.toThrow("can't name a folder")
  await expect(builder.readDocument('lesson', name)).rejects.toThrow("can't name a folder")
  await access(at('data', 'lessons', 'extracted'))
})

test('files that a lesson names are found in its own folder only', async () => {
  const resources = [
    { id: 'r1', path: 'ab12c\\r1 a.png', thumbnailPath: 'ab12c\\r1.thumbnail.png' },
    { id: 'r2', path: '../../../../secret.png' },
    { id: 'r3', path: 'ab12c/endless.png.original' },
  ]
  const image = (id: string) => ({ id: null, resource: { id }, blob: { url: 'old' } })
  const lesson = { id: null, cards: [{ id: null, components: ['r1', 'r2', 'r3'].map(image) }] }
  await pack(at('Pictures.ovl'), { ...lessonEntries({ lesson, resources }), 'Thumbs.db': 'left by a file manager' })
  await entities.checkEntityArchive('lesson', at('Pictures.ovl'))
  const { entityContainerFolder } = await entities.unzipEntity('lesson', at('Pictures.ovl'))
  const { document } = await builder.readDocument('lesson', entityContainerFolder)
  const [inside, ...outside] = (document as LessonDocument).cards![0]!.components!
  const resource = at('data', 'lessons', 'extracted', entityContainerFolder, 'new-lesson', 'l1', 'resource', 'ab12c')
  expect(inside!.blob).toEqual({
    url: pathToFileURL(join(resource, 'r1 a.png')).href,
    thumbnail: pathToFileURL(join(resource, 'r1.thumbnail.png')).href,
  })
  expect(outside.map(({ blob }) => blob)).toEqual([{ url: 'old' }, { url: 'old' }])
})

test('a huge picture is shown with fewer pixels, one beyond any camera not at all, and both stay in the file', async () => {
  const draw = (width: number, height: number) =>
    sharp({ create: { width, height, channels: 3, background: 'red' } })
      .png()
      .toBuffer()
  const pictures = {
    'Root/l1/resource/ab/photo.png': await draw(800, 600),
    'Root/l1/resource/ab/poster.png': await draw(10_000, 7000),
    'Root/l1/resource/ab/endless.png': pictureHead(23_000),
    'Root/l1/resource/ab/short.png': Buffer.from('\x89PNG'),
  }
  await pack(at('Pictures.ovl'), { ...lessonEntries(), ...pictures })
  const { entityContainerFolder } = await entities.unzipEntity('lesson', at('Pictures.ovl'))
  const resource = at('data', 'lessons', 'extracted', entityContainerFolder, 'new-lesson', 'l1', 'resource', 'ab')
  const shown = (await readdir(resource)).filter((name) => name.endsWith('.png'))
  expect(shown.sort()).toEqual(['photo.png', 'poster.png', 'short.png'])
  expect(await sharp(await readFile(join(resource, 'poster.png'))).metadata()).toMatchObject({ width: 4096 })

  const { document } = await builder.readDocument('lesson', entityContainerFolder)
  await saveAs('lesson', entityContainerFolder, at('documents', 'Saved.ovl'), document)
  await ArchiveService.extractZip(at('documents', 'Saved.ovl'), at('saved'))
  const saved = at('saved', 'new-lesson', 'l1', 'resource', 'ab')
  expect(await readdir(saved)).toHaveLength(4)
  for (const [name, bytes] of Object.entries(pictures)) {
    expect(bytes.equals(await readFile(join(saved, basename(name))))).toBe(true)
  }
})

test('a drawing that would take a browser for ever counts as missing, and an ordinary one opens', async () => {
  const drawing = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90">${content}</svg>`
  const groups = Array.from({ length: 8 }, (_, level) => {
    return `<g id="g${level + 1}">${`<use href="#g${level}"/>`.repeat(10)}</g>`
  })
  const filter = '<filter id="f"><feGaussianBlur stdDeviation="2"/></filter>'
  await pack(at('Drawings.ovl'), {
    ...lessonEntries(),
    'Root/l1/resource/ab/a.svg': drawing(`${filter}<foreignObject/><rect width="9" height="9" filter="url(#f)"/>`),
    'Root/l1/resource/ab/b.SVG': drawing(`<g id="g0"/>${groups.join('')}`),
    'Root/l1/resource/ab/c.svg': drawing('<style>rect { fill: red }</style><rect width="9" height="9"/>'),
    'Root/l1/resource/ab/plan.svg': drawing('<style>rect { fill: red }</style>').replaceAll('90', '20000'),
  })
  const { entityContainerFolder } = await entities.unzipEntity('lesson', at('Drawings.ovl'))
  const resource = at('data', 'lessons', 'extracted', entityContainerFolder, 'new-lesson', 'l1', 'resource', 'ab')
  expect((await readdir(resource)).sort()).toEqual(['a.svg', 'b.SVG.original', 'c.svg', 'plan.svg'])
})

test.each([
  ['a file that is no archive', async (path: string) => writeFile(path, 'PK nonsense'), /damaged/],
  ['a file that is gone', async () => {}, /no longer there/],
  [
    'two lessons side by side',
    (path: string) => pack(path, { ...lessonEntries(), 'Other/metadata.json': '[]' }),
    /one/,
  ],
  [
    'a path that leaves its folder',
    (path: string) => packChanged(path, 'Root/xescaped.txt', '../../escaped.txt'),
    /outside/,
  ],
  ['content that was damaged on its way', (path: string) => packChanged(path, '"Angles"', '"Bngles"'), /damaged/],
  ['an assessment by the name of a lesson', (path: string) => pack(path, lessonEntries({ type: 'ASSESSMENT' })), /one/],
  [
    'half a document',
    (path: string) => pack(path, { ...lessonEntries(), 'Root/l1/json/lesson.json': '{"id' }),
    /damaged/,
  ],
  [
    'a document of millions of empty records',
    (path: string) =>
      pack(path, { ...lessonEntries(), 'Root/l1/json/lesson.json': `{"cards":[],"x":[${'{},'.repeat(2_000_000)}{}]}` }),
    /damaged/,
  ],
])('%s is refused with a clear message, and nothing is touched', async (_, make, message) => {
  const file = at('Broken.ovl')
  await make(file)
  const open = async () => {
    await entities.checkEntityArchive('lesson', file)
    await entities.unzipEntity('lesson', file)
  }
  await expect(open()).rejects.toThrow(message)
  expect(await entities.getExtractedEntities('lesson')).toEqual([])
  const left = await readdir(at('data', 'lessons', 'extracted')).catch(() => [])
  expect(left).toEqual([])
  expect(String(await readdir(folder, { recursive: true }))).not.toContain('escaped.txt')
})

test('a lesson that is larger than the disk is refused before anything is written', async () => {
  await pack(at('Films.ovl'), lessonEntries())
  vi.mocked(statfs).mockResolvedValueOnce({ bavail: 0, bsize: 4096 } as StatsFs)
  await expect(entities.checkEntityArchive('lesson', at('Films.ovl'))).rejects.toThrow(/room/)
})

test('the recent list holds five files, the last used first, and forgets none that is away for a while', async () => {
  for (const name of ['1', '2', '3', '4', '5', '6', '3']) {
    await writeFile(at(name), '')
    await entities.addToRecentEntitiesList('lesson', at(name))
  }
  const names = async () => (await entities.listRecentFiles('lesson')).map(({ filePath }) => filePath.slice(-1))
  expect(await names()).toEqual(['3', '6', '5', '4', '2'])
  await FileSystemUtils.removeDirectory(at('6'))
  expect(await names()).toEqual(['3', '5', '4', '2'])
  await writeFile(at('6'), '')
  expect(await names()).toEqual(['3', '6', '5', '4', '2'])
})

/** A network drive that is away: whoever asks for its files waits for minutes. */
async function silence(drive: string) {
  const { access: ask } = await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises')
  const asked = vi
    .mocked(access)
    .mockImplementation((path) => (String(path).startsWith(drive) ? new Promise(() => {}) : ask(path)))
  onTestFinished(() => void asked.mockReset().mockImplementation(ask))
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  return asked
}

test('files on a network drive that doesn’t answer hold up neither the others nor all work with files', async () => {
  await writeFile(at('here'), '')
  const away = '/mnt/school/maths/'
  for (const path of [at('here'), `${away}1`, `${away}2`]) await entities.addToRecentEntitiesList('lesson', path)
  const asked = await silence(away)
  const list = entities.listRecentFiles('lesson')
  await vi.waitFor(() => expect(asked).toHaveBeenCalledWith(at('here')))
  // A busy disk may answer later than a clock that is moved.
  await asked.mock.results[asked.mock.calls.findIndex(([path]) => path === at('here'))]?.value
  await vi.advanceTimersByTimeAsync(2000)
  expect(await list).toMatchObject([{ filePath: at('here') }])
  expect(asked.mock.calls.filter(([path]) => String(path).startsWith(away))).toHaveLength(1)
})

test('new work can be saved elsewhere while the documents are on a network drive that doesn’t answer', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  const saveFile = vi.fn(async () => at('Angles.ovl'))
  Object.assign(dialogs, { saveFile })
  const asked = await silence(at('documents'))
  const choice = builder.chooseTarget('lesson', entityContainerFolder)
  await vi.waitFor(() => expect(asked).toHaveBeenCalledWith(at('documents')))
  await vi.advanceTimersByTimeAsync(2000)
  expect(await choice).toMatchObject({ name: 'Angles' })
})

test('a lesson whose network drive has gone is saved elsewhere, and not only once the drive says so', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  await saveAs('lesson', id, at('documents', 'Angles.ovl'), {})
  chosenFile = at('Lines.ovl')
  const message = vi.fn(async () => 0)
  Object.assign(dialogs, { message })
  const asked = (await silence(at('documents'))).mockClear()
  const choice = builder.chooseTarget('lesson', id)
  await vi.waitFor(() => expect(asked).toHaveBeenCalledWith(at('documents')))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await choice).toMatchObject({ name: 'Lines' })
  expect(message).toHaveBeenCalledOnce()
})

test('a whiteboard that is left stays, and says so soon, while the documents are on a network drive that is away', async () => {
  const document = { cards: [{ id: 'card', components: [{ id: '1' }] }] }
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  await builder.write('lesson', id, document)
  await entities.updateExtractedEntity('lesson', { containerFolder: id, isWhiteboard: true })
  const asked = await silence(at('documents'))
  const leaving = expect(builder.keepWhiteboard(id)).rejects.toMatchObject({ errorCode: 'NO_WRITE_ACCESS' })
  await vi.waitFor(() => expect(asked).toHaveBeenCalledWith(at('documents')))
  await vi.advanceTimersByTimeAsync(10_000)
  await leaving
  expect((await builder.readDocument('lesson', id)).document).toMatchObject(document)
})

test('five files of each teacher are recent, and those that were used while nobody was signed in', async () => {
  const use = async (...names: string[]) => {
    for (const name of names) {
      await writeFile(at(name), '')
      await entities.addToRecentEntitiesList('lesson', at(name))
    }
  }
  const names = async () => (await entities.listRecentFiles('lesson')).map(({ filePath }) => filePath.slice(-1))
  await use('a', 'b')
  await desk.handOver('maya')
  await use('1', 'b')
  await desk.handOver('ravi')
  await use('1', '2', '3', '4', '5', '6')
  expect(await names()).toEqual(['6', '5', '4', '3', '2'])
  await desk.handOver('maya')
  expect(await names()).toEqual(['b', '1', 'a'])
  await desk.leave()
  expect(await names()).toEqual(['a'])
})

test('what a crash has left is offered to its writer, and to whoever comes while nobody is signed in', async () => {
  await desk.handOver('maya')
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  const { document } = await builder.readDocument('lesson', entityContainerFolder)
  await saveAs('lesson', entityContainerFolder, at('Angles.ovl'), document)
  desk.pause()
  await builder.write('lesson', entityContainerFolder, document)
  const isOffered = async () => [
    (await entities.getExtractedEntities('lesson')).length > 0,
    (await entities.isCrashedEntity('lesson', at('Angles.ovl'))).crashed,
  ]
  // The teacher has merely gone.
  expect(await entities.isCrashedEntity('lesson', at('Angles.ovl'))).toMatchObject({ hasClosed: false })
  await desk.handOver('ravi')
  expect(await isOffered()).toEqual([false, false])
  await desk.leave()
  expect(await isOffered()).toEqual([true, true])
  await desk.handOver('maya')
  expect(await isOffered()).toEqual([true, true])
})

const hasWork = async () => (await getExtractedEntities('lesson')).length > 0

async function beginLesson() {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  const { document } = await builder.readDocument('lesson', id)
  const write = () => builder.write('lesson', id, document)
  await write()
  return {
    write,
    discard: (by: Pick<EntityService, 'clearExtractedEntity'> = builder) => by.clearExtractedEntity('lesson', id),
  }
}

test('only their teacher throws unsaved changes away, whoever has gone on with them', async () => {
  await desk.handOver('ravi')
  await desk.handOver('maya')
  const { write, discard } = await beginLesson()
  desk.pause()
  desk.release('builder')
  await write()
  await discard()
  // "Open the saved file", in place of the changes.
  await discard(entities)
  await desk.handOver('ravi')
  await write()
  await discard()
  await desk.leave()
  await discard()
  expect(await hasWork()).toBe(true)
  await desk.handOver('maya')
  await discard()
  expect(await hasWork()).toBe(false)
})

test('whoever throws a teacher’s changes away after her sign-out isn’t offered them again, but she is', async () => {
  await desk.handOver('ravi')
  await desk.handOver('maya')
  const { discard } = await beginLesson()
  await desk.leave()
  const isOffered = async () => (await entities.getExtractedEntities('lesson')).length > 0
  expect(await isOffered()).toBe(true)
  await discard()
  expect(await isOffered()).toBe(false)
  await desk.handOver('maya')
  expect(await isOffered()).toBe(true)
  await discard()
  expect(await hasWork()).toBe(false)
})

test('lists that can’t be read count as empty and don’t keep anything from opening', async () => {
  await mkdir(at('data', 'lessons'), { recursive: true })
  for (const list of [getExtractedEntityListFile('lesson'), getRecentEntitiesFile('lesson')])
    await writeFile(list, '[{')
  expect(await entities.getExtractedEntities('lesson')).toEqual([])
  expect(await entities.listRecentFiles('lesson')).toEqual([])
  await entities.createNewEntityExtracted('lesson')
  expect(await entities.getExtractedEntities('lesson')).toHaveLength(1)
})

test('on Windows the browser finds what has a long id, in a lesson with a long title and copied into a new one', async () => {
  const [id, page] = ['3f2b8c1e-0a4d-4e6f-9b7a-1c2d3e4f5a6b', '7c9e6679-7425-40de-944b-e07fc1f90ae7']
  const path = `7c9e6/${page}/${page}.png`
  await writeFile(at('page.png'), 'a page')
  const name = 'Fractions, decimals and percentages: what we know by now'
  await packLesson(at('Fractions.ovl'), { id, name }, [{ id: page, path }], [[path, at('page.png')]])
  const { entityContainerFolder } = await entities.unzipEntity('lesson', at('Fractions.ovl'))
  const { resources } = await builder.readDocument('lesson', entityContainerFolder)
  const { entityContainerFolder: next } = await entities.createNewEntityExtracted('lesson')
  const components = [{ id: '1', blob: { url: resources[0]![1].url } }]
  await builder.write('lesson', next, { cards: [{ id: 'card', components }] })
  const { resources: copied } = await builder.readDocument('lesson', next)
  for (const [resource] of [resources, copied]) {
    const file = fileURLToPath(resource![1].url)
    expect(await readFile(file, 'utf8')).toBe('a page')
    const onWindows = file.replace(at('data'), 'C:\\Users\\elisabeth.hofmeister\\AppData\\Roaming\\OrvantaDesktopData')
    expect(onWindows.length).toBeLessThan(260)
  }
})

function lessonEntries({ lesson = {} as object, resources = [] as object[], type = 'LESSON' } = {}) {
  return {
    'Root/metadata.json': JSON.stringify([
      { id: 'a1', type: 'LEARNINGACTIVITY' },
      { id: 'l1', type },
    ]),
    'Root/l1/json/lesson.json': JSON.stringify({ name: 'Angles', ...lesson }),
    'Root/l1/json/resources.json': JSON.stringify(resources),
  }
}

/** The beginning of a square PNG file. */
function pictureHead(side: number): Buffer {
  const head = Buffer.alloc(64)
  head.write('\x89PNG', 'latin1')
  head.writeUInt32BE(side, 16)
  head.writeUInt32BE(side, 20)
  return head
}

async function pack(path: string, entries: Record<string, string | Buffer>): Promise<void> {
  const zip = new ZipFile()
  for (const [name, content] of Object.entries(entries)) {
    zip.addBuffer(typeof content === 'string' ? Buffer.from(content) : content, name, { compress: false })
  }
  zip.end()
  await writeFile(path, zip.outputStream)
}

/** An archive in which another text of the same length stands afterwards. */
async function packChanged(path: string, text: string, other: string): Promise<void> {
  await pack(path, { ...lessonEntries(), 'Root/xescaped.txt': 'out' })
  const bytes = await readFile(path, 'latin1')
  await writeFile(path, bytes.replaceAll(text, other), 'latin1')
}

test('a save removes what killed saves of that file have left, and nothing else', async () => {
  const { entityContainerFolder } = await entities.createNewEntityExtracted('lesson')
  const id = '3f2b8c1e-0a4d-4e6f-9b7a-1c2d3e4f5a6b'
  const others = ['Angles.ovl.notes.part', `Lines.ovl.${id}.part`]
  for (const name of [`Angles.ovl.${id}.part`, ...others]) await writeFile(at('documents', name), 'half')
  await saveAs('lesson', entityContainerFolder, at('documents', 'Angles.ovl'), {})
  expect((await readdir(at('documents'))).sort()).toEqual(['Angles.ovl', ...others])
})

test('an entry whose folder is gone offers nothing to go on with', async () => {
  const filePath = at('documents', 'Angles.ovl')
  await entities.setExtractedEntities('lesson', [{ filePath, dirty: true, containerFolder: 'gone', accessDate: '' }])
  expect(await entities.isCrashedEntity('lesson', filePath)).toMatchObject({ crashed: false })
  expect(await entities.getExtractedEntities('lesson')).toEqual([])
})

test('only work that is older than the start tells that the application has closed over it', async () => {
  const filePath = at('Angles.ovl')
  const { entityContainerFolder: containerFolder } = await entities.createNewEntityExtracted('lesson')
  const hasClosed = async () => (await entities.isCrashedEntity('lesson', filePath)).hasClosed
  const { document } = await builder.readDocument('lesson', containerFolder)
  await entities.setExtractedEntities('lesson', [{ filePath, dirty: true, containerFolder, accessDate: '' }])
  expect(await hasClosed()).toBe(true)
  await saveAs('lesson', containerFolder, filePath, document)
  await builder.write('lesson', containerFolder, document)
  expect(await hasClosed()).toBe(false)
})

test.each([
  ['the application', clearUnchangedCopies],
  ['its page', (copy: string) => builder.recoverDraft('lesson', copy)],
])(
  'what was written in an open form outlives a crash of %s for its writer, unless it was given up',
  async (_, restart) => {
    await desk.handOver('maya')
    const copies = [1, 2].map(async () => (await entities.createNewEntityExtracted('lesson')).entityContainerFolder)
    const [kept = '', givenUp = ''] = await Promise.all(copies)
    for (const copy of [kept, givenUp]) await builder.keepDraft('lesson', copy, { description: 'Halves' })
    await builder.keepDraft('lesson', givenUp)
    for (const copy of [kept, givenUp]) await restart(copy)
    expect((await builder.readDocument('lesson', kept)).document).toMatchObject({ description: 'Halves' })
    const unsaved = (await entities.getExtractedEntities('lesson')).filter(({ dirty }) => dirty)
    expect(unsaved).toMatchObject([{ containerFolder: kept, owner: 'maya' }])
  },
)

test('what was written in an open form waits for a start at which the disk has room', async () => {
  const { entityContainerFolder: copy } = await entities.createNewEntityExtracted('lesson')
  await builder.keepDraft('lesson', copy, { description: 'Halves' })
  await mkdir(at('films'))
  fillDisk(at('films'))
  await clearUnchangedCopies()
  await FileSystemUtils.removeDirectory(at('films'))
  await clearUnchangedCopies()
  expect((await builder.readDocument('lesson', copy)).document).toMatchObject({ description: 'Halves' })
})

test('a quit doesn’t cut off a file that is on its way to the school', async () => {
  const { entityContainerFolder: id } = await entities.createNewEntityExtracted('lesson')
  await saveAs('lesson', id, at('Angles.ovl'), {})
  let arrive = (_: object) => {}
  const request = vi.fn(() => new Promise<object>((resolve) => (arrive = resolve)))
  const windows = { shared: new Map([['tenant', 'https://school.example']]) }
  const sent = uploadEntityFile({ net: { request }, windows } as never, 'lesson', id, false)
  await vi.waitFor(() => expect(request).toHaveBeenCalledOnce())
  const ended = vi.fn()
  const quit = allTurnsEnded().then(ended)
  await new Promise(setImmediate)
  expect(ended).not.toHaveBeenCalled()
  arrive({ status: 200 })
  expect(await sent).toMatchObject({ status: 200 })
  await quit
})
