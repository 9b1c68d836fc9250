/*
 * Checks how the preferences document is read, merged and handed to pages. The first two tests
 * work on a store whose file lies in a temporary folder, made anew before each test and removed
 * after it; the last goes through the registration and a MemoryShell.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { MemoryShell } from '../testing/memoryShell.ts'
import { type PreferencesStore, preferencesStore, registerPreferences } from './preferences.ts'

let folder: string
beforeEach(async () => {
  folder = await FileSystemUtils.createTempDirectory()
})
afterEach(() => FileSystemUtils.removeDirectory(folder))

test.each([
  ['no file', undefined, { automaticallyUpdate: true }],
  ['an empty file', '', {}],
  ['a file without the update setting', '{"hwrLanguage":"de_DE"}', { hwrLanguage: 'de_DE' }],
])('%s means its own preferences', async (_, content, preferences) => {
  const file = join(folder, 'preferences.json')
  // With `undefined` nothing is written, so the read meets ENOENT and answers with the defaults; a
  // file that exists gets none of them.
  if (content !== undefined) await writeFile(file, content)
  expect(await preferencesStore(file).readPreferences()).toEqual(preferences)
})

test('changes made at the same moment are all kept, also over a file that can’t be read', async () => {
  const file = join(folder, 'new', 'preferences.json')
  const store = preferencesStore(file)
  // Both changes start before either has ended. If each read the file before the other wrote it,
  // one member would be lost.
  await Promise.all([
    store.changePreferences({ eulaAccepted: true }),
    store.changePreferences({ hwrLanguage: 'fr_FR' }),
  ])
  expect(await readFile(file, 'utf8')).toBe('{"automaticallyUpdate":true,"eulaAccepted":true,"hwrLanguage":"fr_FR"}')

  // JSON that breaks off fails a plain read, but must not block a later change.
  await writeFile(file, '{"eulaAcc')
  await expect(store.readPreferences()).rejects.toThrow(SyntaxError)
  await store.changePreferences({ eulaAccepted: true })
  expect(await store.readPreferences()).toMatchObject({ eulaAccepted: true })
})

test('pages of the web application read the preferences, and only the shell’s own change them', async () => {
  const memory = new MemoryShell()
  registerPreferences(memory.shell)
  memory.addWindow('orvanta', { kind: 'provider' })
  const preferences = memory.service('orvanta', 'preferences') as PreferencesStore
  expect(await preferences.readPreferences()).toEqual({ automaticallyUpdate: true })
  // The cast promises more than a provider page gets: `readPreferences` alone.
  await expect(preferences.writePreferences({ eulaAccepted: true })).rejects.toThrow(TypeError)
})
