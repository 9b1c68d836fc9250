/** @typedef {import('vite').Rolldown.OutputChunk} Chunk */
/** @typedef {import('vite').Rolldown.OutputAsset} Asset */

/** The pieces of code that the web application asks for on its way to a signed-in teacher's home page, after its entry. */
const startModules = [
  '/strings/root.ts',
  '/foundation/utils/dates.ts',
  '/foundation/boot/prepareUser.ts',
  '/accounts/profile/UserCenterDropdown.tsx',
  '/foundation/boot/userServices.ts',
  '/orvanta/routes.tsx',
  '/Homepage.tsx',
]

/** These pieces themselves. The browser can fetch them early; with all their small imports they would hold up the entry.
 * @param {readonly (Chunk | Asset)[]} output */
export function findStartChunks(output) {
  return output
    .filter((file) => file.type === 'chunk')
    .filter(({ moduleIds }) => moduleIds.some((id) => startModules.some((name) => id.endsWith(name))))
}

/** The files of these pieces with all that they import at once, without what the entry brings.
 * @param {readonly (Chunk | Asset)[]} output */
export function findStartFiles(output) {
  const chunks = output.filter((file) => file.type === 'chunk')
  const known = new Set(
    withImports(
      chunks,
      chunks.filter(({ isEntry }) => isEntry),
    ).flatMap(filesOf),
  )
  const names = new Set(withImports(chunks, findStartChunks(output)).flatMap(filesOf))
  return output.filter(({ fileName }) => names.has(fileName) && !known.has(fileName))
}

/** These chunks and all that they import at once.
 * @param {readonly Chunk[]} output
 * @param {readonly Chunk[]} chunks */
export function withImports(output, chunks) {
  const names = new Set(chunks.map(({ fileName }) => fileName))
  for (const name of names) {
    for (const imported of output.find(({ fileName }) => fileName === name)?.imports ?? []) names.add(imported)
  }
  return output.filter(({ fileName }) => names.has(fileName))
}

/** @param {Chunk} chunk */
const filesOf = ({ fileName, viteMetadata }) => [fileName, ...(viteMetadata?.importedCss ?? [])]
