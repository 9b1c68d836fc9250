/*
 * Checks which texts a page sees for a given system language. Each test gets a temporary folder
 * that plays the application's folder, and textsOn starts a memory shell on it and returns the
 * loaded texts.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'

let folder: string
beforeEach(async () => {
  // Together with the imports inside textsOn, this gives each test fresh modules, so texts shared
  // by one don't reach the next.
  vi.resetModules()
  folder = await FileSystemUtils.createTempDirectory()
})
afterEach(() => FileSystemUtils.removeDirectory(folder))

/** The texts as a page reads them after the application has started on a system in this language. */
async function textsOn(locale: string) {
  const [{ MemoryShell }, { loadStrings }, { setApplication }, { i18n }] = await Promise.all([
    import('../testing/memoryShell.ts'),
    import('./loadStrings.ts'),
    import('#common/shell/application.ts'),
    import('#common/shell/i18n.ts'),
  ])
  const { shell } = new MemoryShell({ locale })
  shell.app.info.paths.app = folder
  setApplication({ info: shell.app.info, windows: shell.windows })
  await loadStrings(shell)
  return i18n
}

test('a translation takes the place of whole areas, and English stands in for the others', async () => {
  await FileSystemUtils.ensureFolder(join(folder, 'nls', 'de'))
  // Only one area is translated, so the confirm texts must come from English. The folder "de" also
  // serves "de-AT".
  await writeFile(join(folder, 'nls', 'de', 'strings.json'), '{"notifications":{"fileSaved":"Aufnahme gesichert"}}')
  const texts = await textsOn('de-AT')
  expect(texts.notifications.fileSaved).toBe('Aufnahme gesichert')
  expect(texts.components.confirm.yes).toBe('Yes')
})

// English returns before any file is read and so warns of nothing; "no" has no file in the empty
// folder and warns once.
test.each([
  ['en-GB', []],
  ['no-NO', [['Unable to load strings module for no.']]],
])('a system in %s gets English texts', async (locale, warnings) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect((await textsOn(locale)).notifications.fileSaved).toBe('Recording saved')
  expect(warn.mock.calls).toEqual(warnings)
})
