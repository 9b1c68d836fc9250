import { gzipSync } from 'node:zlib'

/** @typedef {import('vite').Rolldown.OutputChunk} Chunk */
/** @typedef {import('vite').Rolldown.RolldownOutput['output']} Output */

/** What a visitor may load before the web application boots and before its home page stands, in compressed kB. */
const bounds = { entry: 120, homePage: 350 }

/** Prints the sizes that a visitor waits for; fails when one is above its bound.
 * @param {Output} output what the bundler wrote for the web application
 * @param {(text: string) => void} [print] */
export function checkBundleSize(output, print = console.log) {
  const chunks = output.filter((file) => file.type === 'chunk')
  const entry = chunks.find((chunk) => chunk.isEntry)
  if (!entry) throw new Error('The web application has no entry')
  check('Entry', scripts(output, [entry]), bounds.entry)

  const homePage = chunks.find((chunk) => chunk.moduleIds.some((id) => id.endsWith('/Homepage.tsx')))
  if (!homePage) return
  const loaded = scripts(output, wayTo(homePage, output, entry))
  const styles = new Set(loaded.flatMap((chunk) => [...(chunk.viteMetadata?.importedCss ?? [])]))
  check(
    'Everything up to the home page',
    [...loaded, ...output.filter((file) => styles.has(file.fileName))],
    bounds.homePage,
  )

  /** @param {string} name @param {Output[number][]} files @param {number} bound */
  function check(name, files, bound) {
    const size = files.reduce((sum, file) => sum + gzipSync(file.type === 'chunk' ? file.code : file.source).length, 0)
    const text = `${name}: ${(size / 1000).toFixed(1)} kB compressed, at most ${bound} kB`
    if (size > bound * 1000) throw new Error(`The web application has grown too large. ${text}`)
    print(text)
  }
}

/** These chunks and all that they import at once.
 * @param {Output} output
 * @param {Chunk[]} chunks */
function scripts(output, chunks) {
  const names = new Set(chunks.map((chunk) => chunk.fileName))
  for (const name of names) {
    const file = output.find((other) => other.fileName === name)
    if (file?.type === 'chunk') for (const imported of file.imports) names.add(imported)
  }
  return output.filter((file) => file.type === 'chunk').filter((chunk) => names.has(chunk.fileName))
}

/** The shortest chain of chunks from the entry to this one, each asked for by the one before.
 * @param {Chunk} goal
 * @param {Output} output
 * @param {Chunk} entry */
function wayTo(goal, output, entry) {
  const ways = [[entry]]
  const seen = new Set([entry.fileName])
  for (const way of ways) {
    const loaded = scripts(output, way)
    if (loaded.includes(goal)) return way
    for (const name of loaded.flatMap((chunk) => chunk.dynamicImports)) {
      const next = output.find((file) => file.fileName === name)
      if (next?.type !== 'chunk' || seen.has(name)) continue
      seen.add(name)
      ways.push([...way, next])
    }
  }
  return [entry, goal]
}
