/*
 * Checks how the places of folders are read from a registry listing, with both ways to run a
 * command replaced, so that no real registry is asked. The first way throws and the second returns
 * the listing below, which leads `windowsFolder` on to its fallback.
 */
import { expect, test, vi } from 'vitest'
import { placeIn, windowsFolder } from './windowsFolders.ts'

vi.mock('node:child_process', () => ({
  execSync: () => {
    throw new Error('The command prompt has been disabled by your administrator.')
  },
  // Reads `list` only when called; the constant below is set by then.
  execFileSync: () => list,
}))

const list = [
  '',
  'HKEY_CURRENT_USER\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders',
  '    Desktop    REG_EXPAND_SZ    %USERPROFILE%\\Desktop',
  '    Personal    REG_EXPAND_SZ    %USERPROFILE%\\OneDrive - Schule Köln\\Dokumente',
  '    My Music    REG_SZ    D:\\K\uFFFDln\\Music',
  '    My Pictures    REG_SZ    \\\\school\\home$\\maya\\Pictures',
  '',
].join('\r\n')

test.each([
  ['Desktop', 'C:\\Users\\maya\\Desktop'],
  ['Personal', 'C:\\Users\\maya\\OneDrive - Schule Köln\\Dokumente'],
  ['My Pictures', '\\\\school\\home$\\maya\\Pictures'],
  ['My Music', undefined],
  ['Pictures', undefined],
])('Windows tells where the folder "%s" is', (name, place) => {
  expect(placeIn(list, name, { USERPROFILE: 'C:\\Users\\maya' })).toBe(place)
})

// The start of the path depends on this computer's USERPROFILE, so only its fixed part is
// compared.
test('a school that locks the command prompt hides no folder', () => {
  expect(windowsFolder('DOCUMENTS')).toContain('OneDrive - Schule Köln')
})
