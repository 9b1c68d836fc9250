import { join } from 'node:path'
import { build, type Rolldown } from 'vite'
import { root } from '../scripts/folders.mjs'

/** A module of this folder with all that it imports, as one classic script. */
export async function bundleScript(name: string): Promise<string> {
  const bundles = await build({
    configFile: false,
    logLevel: 'error',
    root,
    build: {
      write: false,
      target: 'es2022',
      rollupOptions: { input: join(root, 'scenarios', name), output: { format: 'iife' } },
    },
  })
  const [bundle] = [bundles].flat() as Rolldown.RolldownOutput[]
  return bundle!.output[0].code
}
