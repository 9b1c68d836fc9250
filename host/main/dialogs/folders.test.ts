import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { nearestFolder, readFolder } from './folders.ts'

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

test('a folder that is gone gives way to the next one above it', () => {
  const folder = mkdtempSync(join(tmpdir(), 'folders-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  expect(nearestFolder(join(folder, 'Documents', 'Maths'))).toBe(folder)
  expect(nearestFolder(folder)).toBe(folder)
})
