import { join } from 'node:path'
import { build } from 'vite'
import { root } from '../../scripts/folders.mjs'

/** Builds the page in one of this folder's folders. */
export async function buildPage(name: string, outDir: string): Promise<void> {
  await build({
    configFile: false,
    root: join(root, 'benchmarks/support', name),
    base: './',
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true, target: 'es2022' },
  })
}
