import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { access } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { nearestFolder, readFolder } from './folders.ts'

vi.mock('node:fs/promises', async (load) => {
  const files = await load<typeof import('node:fs/promises')>()
  const access = async (path: string) => {
    if (path.startsWith('/mnt/away')) await new Promise(() => {})
    // A busy disk may answer later than a clock that is moved.
    if (path !== '/') await files.access(path)
  }
  return { ...files, access: vi.fn(access) }
})

test('links are shown as the files and folders that they lead to', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'folders-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  mkdirSync(join(folder, 'Lessons'))
  writeFileSync(join(folder, 'Angles.ovl'), '')
  symlinkSync(join(folder, 'Lessons'), join(folder, 'School'))
  symlinkSync(join(folder, 'Angles.ovl'), join(folder, 'Copy.ovl'))
  symlinkSync(join(folder, 'Unplugged'), join(folder, 'Stick'))
  const { entries } = await readFolder(folder, [{ name: 'Lessons', extensions: ['ovl'] }], false)
  expect(entries.map(({ name, isFolder }) => [name, isFolder])).toEqual([
    ['Lessons', true],
    ['School', true],
    ['Angles.ovl', false],
    ['Copy.ovl', false],
  ])
})

test('a folder that is gone gives way to the next one above it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'folders-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  expect(await nearestFolder(join(folder, 'Documents', 'Maths'))).toBe(folder)
  expect(await nearestFolder(folder)).toBe(folder)
})

test('a network drive that doesn’t answer gives way soon', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const found = nearestFolder('/mnt/away/Maths/Angles')
  await vi.advanceTimersByTimeAsync(2000)
  expect(['/mnt', '/']).toContain(await found)
})

test('where a whole drive is gone, the user’s own folder is shown', async () => {
  vi.mocked(access).mockRejectedValueOnce(new Error('unplugged'))
  expect(await nearestFolder('/')).toBe(homedir())
})
