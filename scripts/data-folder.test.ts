/*
 * Checks on a pretended Windows that new data leave a network share for the local folder, and stay
 * in the roaming folder when that is on this computer.
 */
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { defaultDataFolder } from './data-folder.mjs'

const [ROAMING, LOCAL] = ['C:\\Users\\maya\\AppData\\Roaming', 'C:\\Users\\maya\\AppData\\Local']

test.each([
  [ROAMING, ROAMING],
  ['\\\\school\\home$\\maya\\AppData', LOCAL],
])('where Windows keeps what belongs to the user in %s, the data lie in %s', (APPDATA, place) => {
  const platform = vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
  // Later tests would otherwise see Windows too.
  onTestFinished(() => platform.mockRestore())
  expect(defaultDataFolder({ APPDATA, LOCALAPPDATA: LOCAL })).toBe(join(place, 'OrvantaDesktopData'))
})
