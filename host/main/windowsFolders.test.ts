import { expect, test } from 'vitest'
import { placeIn } from './windowsFolders.ts'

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
