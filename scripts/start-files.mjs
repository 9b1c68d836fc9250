/** @typedef {import('vite').Rolldown.OutputChunk} Chunk */
/** @typedef {import('vite').Rolldown.OutputAsset} Asset */

const routes = '/orvanta/routes.tsx'
const homePage = '/Homepage.tsx'
const texts = '/strings/root.ts'
const joinPage = '/join/JoinPage.tsx'

/** What the web application asks for as soon as it runs, and the home page. */
const bootModules = [
  routes,
  homePage,
  '/foundation/utils/dates.ts',
  '/frame/prepareUser.ts',
  '/foundation/boot/userServices.ts',
  '/foundation/support/SupportChat.ts',
  '/accounts/profile/UserCenterDropdown.tsx',
  '/badges/awarding/BadgeHeaderButton.tsx',
  '/elements/buttons/Button.tsx',
]

/** Where it asks for more on its way to the home page: the texts, and the boot's second half with the page itself. */
const startModules = [texts, routes, homePage]

/** What a language has of its own: its texts, and how it writes dates. */
const languageFile = /\/(?:strings|strings\/wording|dayjs\/locale)\/([a-z]{2}(?:-[a-z]{2})?)\.js(?:on)?$/i

/** @param {string} id */
const findLanguage = (id) =>
  id.endsWith('/right-to-left.css')
    ? 'ar'
    : languageFile.exec(id)?.[1]?.replace(/-.*/, (region) => region.toUpperCase())

/** The font of every page: with it there, nothing is drawn in another one first. */
export const startFont = /\/commissioner-latin-wght-normal-.*\.woff2$/

/** The part of a font that has a language's further letters. */
const languageFonts = [
  { font: 'noto-sans-arabic-arabic', languages: ['ar'] },
  { font: 'noto-sans-thai-thai', languages: ['th'] },
  { font: 'commissioner-greek', languages: ['el'] },
  { font: 'commissioner-cyrillic', languages: ['kk', 'ru'] },
  { font: 'commissioner-vietnamese', languages: ['vi'] },
  { font: 'commissioner-latin-ext', languages: ['cs', 'hu', 'lt', 'lv', 'pl', 'tr'] },
]

/** @param {string} file @param {string} language */
export const isFontOf = (file, language) =>
  languageFonts.some(({ font, languages }) => languages.includes(language) && file.includes(`/${font}-wght-normal-`))

/** @param {readonly string[]} names @returns {(id: string) => boolean} */
const isOneOf = (names) => (id) => names.some((name) => id.endsWith(name))

/** The libraries of editors and choice lists: large, and many pages do without them. */
const heavyLibraries = /node_modules\/(prosemirror-|@?react-aria|@?react-stately)/

/** The boot's second half comes as one piece with the home page, and so do what learners join with and what most pages
 * share: a browser fetches only six files at once from a school, and each further one costs a trip. What the entry needs
 * stays with it.
 * @type {import('vite').Rolldown.CodeSplittingGroup[]} */
export const startGroups = [
  { name: 'entry', tags: ['$initial'], priority: 3 },
  { name: 'boot', test: isOneOf(bootModules), priority: 2 },
  { name: 'session', test: isOneOf(['/open-class/HeaderSession.tsx', joinPage]), priority: 1 },
  // Pages in other languages than English wait for this too.
  { name: (id) => findLanguage(id) ?? null },
  { name: (id, context) => (isLight(id, context) ? 'common' : null), minShareCount: 20 },
]

/** Whether a module does without the heavy libraries, as what it needs comes into its piece with it.
 * @param {string} id @param {import('vite').Rolldown.ChunkingContext} context */
function isLight(id, context) {
  const needed = new Set([id])
  for (const each of needed) {
    if (heavyLibraries.test(each)) return false
    for (const imported of context.getModuleInfo(each)?.importedIds ?? []) needed.add(imported)
  }
  return true
}

/** These pieces themselves, which the browser can fetch early.
 * @param {readonly (Chunk | Asset)[]} output */
export function findStartChunks(output) {
  return output.filter((file) => file.type === 'chunk').filter(({ moduleIds }) => moduleIds.some(isOneOf(startModules)))
}

/** What the page at the students' own address needs besides.
 * @param {readonly (Chunk | Asset)[]} output */
export function findJoinChunks(output) {
  return output.filter((file) => file.type === 'chunk').filter(({ moduleIds }) => moduleIds.some(isOneOf([joinPage])))
}

/** For each language the piece that its pages wait for besides.
 * @param {readonly (Chunk | Asset)[]} output @returns {[language: string, chunk: Chunk][]} */
export function findLanguageChunks(output) {
  return output.flatMap((file) => {
    const language = file.type === 'chunk' && file.moduleIds.map(findLanguage).find(Boolean)
    return language ? [[language, file]] : []
  })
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
