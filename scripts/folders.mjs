import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** The built application keeps the folders of its sources: `build/plugins/orvanta/index.html`, `build/main-process/main.js` … */
export const buildFolder = join(root, 'build')
