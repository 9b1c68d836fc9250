import { join } from 'node:path'
import { runnerImport } from 'vite'
import { root } from './folders.mjs'

/** Makes the pictures and sounds of the games. They are kept in the repository: run this after changing one. */
await runnerImport(join(root, 'scripts/activity-assets/writeAssets.ts'))
