import { gzipSync } from 'node:zlib'
import { findStartFiles, withImports } from './start-files.mjs'

/** @typedef {import('vite').Rolldown.RolldownOutput['output']} Output */

/** What a visitor may load before the web application boots and before its home page stands, in compressed kB. */
const bounds = { entry: 120, homePage: 350 }

/** Editors, the stage, games, charts, PDF code and choice lists are for the pages that show them. */
const HEAVY =
  /node_modules\/(prosemirror-|katex|mathlive|recharts|pdfjs-dist|react-aria)|\/lesson\/stage\/(card|controls|ink)\/|\/activities\/(engine|games)\//

/** Prints the sizes that a visitor waits for; fails when one is above its bound.
 * @param {Output} output what the bundler wrote for the web application
 * @param {(text: string) => void} [print] */
export function checkBundleSize(output, print = console.log) {
  const chunks = output.filter((file) => file.type === 'chunk')
  const entry = chunks.find((chunk) => chunk.isEntry)
  if (!entry) throw new Error('The web application has no entry')
  const scripts = withImports(chunks, [entry])
  check('Entry', scripts, bounds.entry)

  const styles = new Set(scripts.flatMap((chunk) => [...(chunk.viteMetadata?.importedCss ?? [])]))
  const entryStyles = output.filter(({ fileName }) => styles.has(fileName))
  const homePage = [...scripts, ...entryStyles, ...findStartFiles(output)]
  check('Everything up to the home page', homePage, bounds.homePage)
  const heavy = homePage.flatMap((file) => (file.type === 'chunk' ? file.moduleIds : [])).find((id) => HEAVY.test(id))
  if (heavy) throw new Error(`The home page would load ${heavy}: have its user loaded on demand.`)

  /** @param {string} name @param {Output[number][]} files @param {number} bound */
  function check(name, files, bound) {
    const size = files.reduce((sum, file) => sum + gzipSync(file.type === 'chunk' ? file.code : file.source).length, 0)
    const text = `${name}: ${(size / 1000).toFixed(1)} kB compressed, at most ${bound} kB`
    if (size > bound * 1000) throw new Error(`The web application has grown too large. ${text}`)
    print(text)
  }
}
