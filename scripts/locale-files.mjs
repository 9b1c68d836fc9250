import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { runnerImport } from 'vite'
import { root } from './folders.mjs'

const wordings = join(root, 'plugins/orvanta/strings/wording')

/** Writes the shell's texts as `nls/LOCALE/strings.json`, translated with the same wordings as the web application's.
 * @returns {import('vite').Plugin} */
export function localeFiles() {
  return {
    name: 'locale-files',
    async generateBundle() {
      /** @type {{ module: typeof import('../nls/translateStrings.ts') }} */
      const { module } = await runnerImport(join(root, 'nls/translateStrings.ts'), { configFile: false, root })
      for (const name of readdirSync(wordings)) {
        const wording = JSON.parse(readFileSync(join(wordings, name), 'utf8'))
        const source = JSON.stringify(module.translateStrings(wording))
        this.emitFile({ type: 'asset', fileName: `nls/${basename(name, '.json')}/strings.json`, source })
      }
    },
  }
}
