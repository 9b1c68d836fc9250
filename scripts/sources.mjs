import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { buildFolder, root } from './folders.mjs'

export const sourceFolders = [
  'assets',
  'common',
  'host',
  'main-process',
  'nls',
  'plugins',
  'renderer-process',
  'scripts',
  'tenant-server',
]
const record = '.sources'

/** Names, sizes and times of everything that the build reads, in one short text: quicker than reading it all. */
export function fingerprint() {
  const hash = createHash('sha256')
  for (const path of ['package-lock.json', 'package.json', ...sourceFolders.flatMap(filesIn)]) {
    const stats = statSync(join(root, path))
    if (stats.isFile()) hash.update(`${path}\0${stats.size}\0${stats.mtimeMs}\n`)
  }
  return hash.digest('hex')
}

/** @param {string} folder */
function filesIn(folder) {
  if (!existsSync(join(root, folder))) return []
  const names = readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
  return names.filter((name) => !/\.test\.tsx?$/.test(name)).map((name) => join(folder, name))
}

/** Tells whether the application was built from the sources as they are. */
export function isBuilt() {
  const path = join(buildFolder, record)
  return existsSync(path) && readFileSync(path, 'utf8') === fingerprint()
}

/** @param {string} folder the build's
 * @param {string} sources their fingerprint when the build began */
export function recordBuild(folder, sources) {
  writeFileSync(join(folder, record), sources)
}
