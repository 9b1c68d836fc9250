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

/** Each runs by itself. What several of them need is in `common/` or in the web application's rooms. */
const PROGRAMS = ['main-process/', 'renderer-process/', 'tenant-server/']
const WITHOUT_PAGE = ['common/', 'host/main/', 'main-process/', 'tenant-server/']

/** Why one file may not import another at once, if it may not. Both are paths from the project's folder.
 * @param {string} from @param {string} to @returns {string | undefined} */
export function findBreach(from, to) {
  const program = PROGRAMS.find((folder) => to.startsWith(folder))
  if (program && !from.startsWith(program) && !to.startsWith('tenant-server/contract/'))
    return `Another program takes only types from ${program}: ask it, or move what both need to common/ or the server's contract/.`
  if (to.startsWith('common/shell/') && (from.startsWith('tenant-server/') || /^common\/(?!shell\/)/.test(from)))
    return 'common/shell/ is for the shell alone: the server knows neither its windows nor its language.'
  if (WITHOUT_PAGE.some((folder) => from.startsWith(folder)) && /\.(tsx|css)$/.test(to))
    return 'Programs without a page import only modules without one: move the rule into a file of its own.'
  if (from.startsWith('host/') && /^(common|plugins)\//.test(to))
    return 'The host knows no application: have it handed in.'
  if (!from.startsWith(WEB)) return undefined
  if (to.startsWith('common/'))
    return 'The web application runs in any browser: move the rule into one of its own rooms.'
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
