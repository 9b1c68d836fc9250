import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** The built application keeps the folders of its sources: `build/plugins/orvanta/index.html`, `build/main-process/main.js` … */
export const buildFolder = join(root, 'build')

/** What `node scripts/set-up-wine.mjs` has made ready for the stories of Windows. */
export const wineFolder = join(tmpdir(), 'orvanta-wine')

export const wineEnvironment = {
  ...process.env,
  WINEPREFIX: join(wineFolder, 'windows'),
  WINEDEBUG: '-all',
  // Nobody is asked whether to fetch what .NET and web pages need.
  WINEDLLOVERRIDES: 'mscoree=;mshtml=',
}
