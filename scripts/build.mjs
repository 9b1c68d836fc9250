import { rmSync } from 'node:fs'
import { join, relative } from 'node:path'
import { build } from 'vite'
import { exchangeBuild, openBuild, takeTurn } from './build-store.mjs'
import { bridges, programs, shellPages, webApp } from './builds.mjs'
import { checkBundleSize } from './bundle-size.mjs'
import { buildFolder } from './folders.mjs'
import { fingerprint, isBuilt, recordBuild } from './sources.mjs'

process.once('uncaughtException', (error) => {
  const { code, path } = /** @type {NodeJS.ErrnoException} */ (error)
  const isOthers = code === 'EACCES' || code === 'EPERM'
  console.error(
    isOthers ? `This account can't write to ${path}. Give it the project's folder, or build as its owner.` : error,
  )
  process.exit(1)
})

const endTurn = takeTurn()
// Whoever has built meanwhile may have done it for this process too.
if (!process.argv.includes('--if-needed') || !isBuilt()) await buildAll()
endTurn()

async function buildAll() {
  // A test run or a developer's shell may have set another one, and libraries would come with their checks.
  process.env.NODE_ENV = 'production'
  const sources = fingerprint()
  const folder = openBuild()
  /** @param {import('vite').InlineConfig} config */
  const buildThere = (config) => {
    const outDir = join(folder, relative(buildFolder, config.build?.outDir ?? ''))
    return build({ logLevel: 'warn', ...config, build: { ...config.build, outDir } })
  }
  try {
    const [web] = await Promise.all([webApp(), shellPages(), programs(), ...bridges()].map(buildThere))
    checkBundleSize(/** @type {import('vite').Rolldown.RolldownOutput} */ (web).output)
    recordBuild(folder, sources)
  } catch (error) {
    rmSync(folder, { recursive: true, force: true })
    throw error
  }
  exchangeBuild(folder)
}
