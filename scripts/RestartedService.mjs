import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { buildFolder } from './folders.mjs'
import { endProgram } from './programs.mjs'

/** A service that starts anew whenever its built files have changed. */
export class RestartedService {
  version = ''
  /** @type {import('./services.mjs').Service | undefined} */
  service

  /** @param {string[]} folders its folders in the built application
   * @param {() => Promise<import('./services.mjs').Service | undefined>} start */
  constructor(folders, start) {
    this.folders = folders
    this.start = start
  }

  async refresh() {
    const version = contentsOf(this.folders)
    if (version === this.version) return
    this.version = version
    if (this.service) await endProgram(this.service.child)
    this.service = undefined
    this.service = await this.start()
  }
}

/** @param {string[]} folders */
function contentsOf(folders) {
  const hash = createHash('sha256')
  for (const folder of folders.map((name) => join(buildFolder, name)).filter(existsSync)) {
    for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
      const path = join(folder, name)
      if (statSync(path).isFile()) hash.update(readFileSync(path))
    }
  }
  return hash.digest('hex')
}
