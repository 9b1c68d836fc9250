import { existsSync, readdirSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, join } from 'node:path'

/** Where programs keep what belongs to this user.
 * @param {NodeJS.ProcessEnv} [environment] */
export function appDataFolder({ APPDATA, XDG_CONFIG_HOME } = process.env) {
  if (process.platform === 'win32') return APPDATA || join(homedir(), 'AppData/Roaming')
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support')
  return XDG_CONFIG_HOME || join(homedir(), '.config')
}

/** Where Orvanta does, unless it is told otherwise. Some schools keep what belongs to their users on another computer, from
 * which pages load nothing: new data stay on this one.
 * @param {NodeJS.ProcessEnv} [environment] */
export function defaultDataFolder(environment = process.env) {
  const name = 'OrvantaDesktopData'
  const usual = join(appDataFolder(environment), name)
  if (!usual.startsWith('\\\\') || !environment.LOCALAPPDATA) return usual
  const near = join(environment.LOCALAPPDATA, name)
  return existsSync(near) || !existsSync(usual) ? near : usual
}

/** Refuses a folder in which a school's data lie in another place than the server will look, or only in part: it would
 * begin a new school.
 * @param {string} data */
export function refuseMisplacedSchool(data) {
  /** @param {string} folder */
  const isSchool = (folder) => existsSync(join(folder, 'school.sqlite'))
  const school = join(data, 'school')
  if (!existsSync(data) || isSchool(school)) return
  const inside = readdirSync(data, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => join(data, name))
  const found = [data, ...inside, ...inside.map((folder) => join(folder, 'school'))].find(isSchool)
  if (!found && existsSync(join(school, 'files'))) {
    throw new Error(
      `${school} holds a school's files, but "school.sqlite" is missing there: put it back from a backup.`,
    )
  }
  if (!found) return
  const rename = basename(found) === 'school' ? '' : 'rename that folder to "school", and '
  throw new Error(
    `There is a school already, in ${found}: ${rename}start with --data ${dirname(found)}. For a new school name an empty folder.`,
  )
}
