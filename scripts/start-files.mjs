/** @typedef {import('vite').Rolldown.OutputChunk} Chunk */
/** @typedef {import('vite').Rolldown.OutputAsset} Asset */

const routes = '/orvanta/routes.tsx'
const homePage = '/Homepage.tsx'

/** What the web application asks for as soon as it knows the page's language. */
const bootModules = [
  routes,
  '/frame/prepareUser.ts',
  '/foundation/boot/userServices.ts',
  '/foundation/support/SupportChat.ts',
  '/accounts/profile/UserCenterDropdown.tsx',
  '/badges/awarding/BadgeHeaderButton.tsx',
  '/elements/buttons/Button.tsx',
]

/** Where it asks for more on its way to the home page: the texts, the dates, the boot's second half and the page itself. */
const startModules = ['/strings/root.ts', '/foundation/utils/dates.ts', routes, homePage]

/** The font of every page: with it there, nothing is drawn in another one first. */
export const startFont = /\/commissioner-latin-wght-normal-.*\.woff2$/

/** @param {readonly string[]} names @returns {(id: string) => boolean} */
const isOneOf = (names) => (id) => names.some((name) => id.endsWith(name))

/** The boot's second half and the home page each come as one piece, which is there sooner than many small ones. What the
 * entry needs stays with it.
 * @type {import('vite').Rolldown.CodeSplittingGroup[]} */
export const startGroups = [
  { name: 'entry', tags: ['$initial'], priority: 3 },
  { name: 'boot', test: isOneOf(bootModules), priority: 2 },
  { name: 'home', test: isOneOf([homePage]), priority: 1 },
  { name: 'session', test: isOneOf(['/open-class/HeaderSession.tsx']), priority: 0 },
]

/** These pieces themselves, which the browser can fetch early.
 * @param {readonly (Chunk | Asset)[]} output */
export function findStartChunks(output) {
  return output.filter((file) => file.type === 'chunk').filter(({ moduleIds }) => moduleIds.some(isOneOf(startModules)))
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
