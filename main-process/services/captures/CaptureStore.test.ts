import { mkdtempSync, rmSync } from 'node:fs'
import { mkdir, readFile, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { MemoryShell } from '../../testing/memoryShell.ts'
import { Desk } from '../../windows/Desk.ts'
import { CaptureStore } from './CaptureStore.ts'

const home = vi.hoisted(() => ({ folder: '' }))
vi.mock('node:os', async (load) => ({ ...(await load<object>()), homedir: () => home.folder }))
vi.mock('node:fs/promises', async (load) => {
  const files = await load<typeof import('node:fs/promises')>()
  return { ...files, readFile: vi.fn(files.readFile) }
})

const documents = mkdtempSync(join(tmpdir(), 'captures-'))
afterAll(() => rmSync(documents, { recursive: true }))
const { shell } = new MemoryShell({ locale: 'en-GB' })
Object.assign(shell.app.info.paths, { documents, userData: documents })
const desk = new Desk(shell)
const store = new CaptureStore(shell.app.info, desk)

test('captures are listed newest first, and only they can be removed', async () => {
  expect(await store.list()).toEqual([])
  await mkdir(store.folder)
  for (const [age, name] of ['lesson.webm', 'old.png', 'notes.txt', 'new.png'].entries()) {
    await writeFile(join(store.folder, name), name)
    await utimes(join(store.folder, name), 1_000_000 + age, 1_000_000 + age)
  }
  await writeFile(join(documents, 'private.png'), '')

  const names = async (...limits: Parameters<CaptureStore['list']>) =>
    (await store.list(...limits)).map(({ filename }) => filename)
  expect(await names()).toEqual(['new.png', 'old.png', 'lesson.webm'])
  expect(await names(1)).toEqual(['new.png'])
  expect(await names(12, 'webm')).toEqual(['lesson.webm'])
  expect((await store.list())[0]).toMatchObject({
    path: join(store.folder, 'new.png'),
    type: 'png',
    data: Buffer.from('new.png').toString('base64'),
    date: '12 Jan 1970',
  })

  for (const name of ['../private.png', 'notes.txt', join(store.folder, 'new.png'), '']) {
    await expect(store.remove(name)).rejects.toThrow('no capture')
  }
  await store.remove('new.png')
  expect(await names()).toEqual(['old.png', 'lesson.webm'])
})

test('a picture whose file can’t be read now hides no other', async () => {
  await writeFile(join(store.folder, 'in-the-cloud.png'), 'far away')
  const { readFile: read } = await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises')
  vi.mocked(readFile).mockImplementation(async (path, options) => {
    if (String(path).endsWith('in-the-cloud.png')) throw new Error('UNKNOWN: unknown error, read')
    return read(path, options)
  })
  const shown = (await store.list(undefined, 'png')).map(({ filename, data }) => [filename, data !== ''])
  expect(shown).toEqual([
    ['in-the-cloud.png', false],
    ['old.png', true],
  ])
  vi.mocked(readFile).mockImplementation(read)
  await store.remove('in-the-cloud.png')
})

test('a recording is listed when it is whole', async () => {
  const name = store.begin()
  await writeFile(join(store.folder, name), '')
  expect((await store.list(1))[0]).not.toMatchObject({ filename: name })
  store.finish(name)
  expect((await store.list(1))[0]).toMatchObject({ filename: name, type: 'webm', data: '' })
})

test('each teacher sees her own captures, and those that were made while nobody was signed in', async () => {
  const names = async () =>
    (await store.list(undefined, 'png')).map(({ data }) => Buffer.from(data, 'base64').toString())
  for (const { filename } of await store.list()) await store.remove(filename)
  await store.savePicture(Buffer.from('everybody’s'))
  await desk.handOver('maya')
  await store.savePicture(Buffer.from('Maya’s'))
  const recording = store.begin()
  await writeFile(join(store.folder, recording), '')
  await desk.handOver('ravi')
  store.finish(recording)
  await store.savePicture(Buffer.from('Ravi’s'))
  expect(await names()).toEqual(['Ravi’s', 'everybody’s'])
  expect(await store.list(1, 'webm')).toEqual([])
  await desk.handOver('maya')
  expect(await names()).toEqual(['Maya’s', 'everybody’s'])
  expect(await store.list(1, 'webm')).toHaveLength(1)
})

test('on Windows the captures stay where they are when the documents have moved', async () => {
  home.folder = join(documents, 'home')
  const info = { ...shell.app.info, platform: 'win32' as const }
  const folder = () => new CaptureStore(info, desk).folder
  expect(folder()).toBe(join(documents, 'OrvantaDesktop'))
  const earlier = join(home.folder, 'Documents', 'OrvantaDesktop')
  await mkdir(earlier, { recursive: true })
  expect(folder()).toBe(earlier)
  expect(new CaptureStore(shell.app.info, desk).folder).toBe(join(documents, 'OrvantaDesktop'))
})
