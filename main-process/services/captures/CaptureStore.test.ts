import { mkdtempSync, rmSync } from 'node:fs'
import { mkdir, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { CaptureStore } from './CaptureStore.ts'

const documents = mkdtempSync(join(tmpdir(), 'captures-'))
afterAll(() => rmSync(documents, { recursive: true }))
const store = new CaptureStore(documents, 'en-GB')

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

test('a recording is listed when it is whole', async () => {
  const name = store.begin()
  await writeFile(join(store.folder, name), '')
  expect((await store.list(1))[0]).not.toMatchObject({ filename: name })
  store.finish(name)
  expect((await store.list(1))[0]).toMatchObject({ filename: name, type: 'webm', data: '' })
})
