import { posix } from 'node:path'

/** Tests, their helpers and the gallery's samples are no part of the product. */
export const FOR_TESTS = /\.(test|gallery)\.tsx?$|\/test(ing\/|[A-Z])/

const WEB = 'plugins/orvanta/'

/** The rooms of the web application, lowest first, each with its folders. A folder not named counts as its area's last room. */
const ROOMS = [
  ['foundation'],
  ['ui-kit'],
  ['frame'],
  ['drive'],
  ['activities'],
  ['lesson'],
  ['builder'],
  ['assignments/frame'],
  ['assessment/model', 'assessment/services'],
  ['question-types/rules'],
  ['assessment/questions', 'assessment/views'],
  ['question-types/registry', 'question-types/types'],
  ['presenter'],
  ['classes'],
  ['question-types'],
  ['assessment'],
  ['assignments'],
  ['marketplace'],
  ['accounts'],
  ['reports'],
]

/** Why one file may not import another at once, if it may not. Both are paths from the project's folder.
 * @param {string} from @param {string} to @returns {string | undefined} */
export function findBreach(from, to) {
  if (from.startsWith('renderer-process/') && to.startsWith('main-process/'))
    return 'A page of the shell takes only types from the main process: ask it by a message.'
  if (from.startsWith('tenant-server/') && /\.(tsx|css)$/.test(to))
    return 'The server imports only modules without a page: move the rule into a file of its own.'
  if (!from.startsWith(WEB)) return undefined
  if (to.startsWith('tenant-server/') && !to.startsWith('tenant-server/contract/'))
    return 'The web application imports only tenant-server/contract/ of the server: move what both need there.'
  const [own, other] = [findRoom(from), findRoom(to)]
  if (!own || !other || other.level <= own.level) return undefined
  return `${own.name} comes before ${other.name}: load it on demand with import(), have it handed in, or move it down.`
}

/** @param {string} path */
function findRoom(path) {
  for (const [level, folders] of ROOMS.entries()) {
    const name = folders.find((folder) => path.startsWith(`${WEB}${folder}/`))
    if (name) return { name, level }
  }
  return undefined
}

/** The project's files that a module loads along with itself: neither types nor what it loads on demand.
 * @param {string} path @param {string} source @param {Record<string, string>} aliases */
export function findImports(path, source, aliases) {
  const statements = source.matchAll(/^(?:import|export) (?!type )(?:[\w\s{},*$]+ from )?'([.#][^']+)'/gm)
  return [...statements].map(([, name = '']) => {
    if (name.startsWith('.')) return posix.join(posix.dirname(path), name)
    const area = name.slice(0, name.indexOf('/') + 1)
    return posix.normalize(aliases[`${area}*`]?.replace('*', name.slice(area.length)) ?? name)
  })
}
