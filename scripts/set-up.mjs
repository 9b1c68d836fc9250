import { existsSync } from 'node:fs'
import { access, constants, cp, mkdtemp, readFile, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { findBrowser, findHeadlessShell } from './find-browser.mjs'
import { root } from './folders.mjs'
import { ProgramFailure, run } from './programs.mjs'
import { step } from './steps.mjs'

/** Makes a fresh checkout ready to build and run: Node.js, the packages, the browser. */
export async function setUp() {
  await checkNode()
  await installPackages()
  await installBrowser()
}

/** What stories need beyond the application: a screen of their own with its window manager, and the quicker browser. */
export async function installStoryTools() {
  await installSystemPackages({
    xvfb: () => existsSync('/usr/bin/Xvfb'),
    openbox: () => existsSync('/usr/bin/openbox'),
  })
  await installSystemPackages({ 'chromium-headless-shell': findHeadlessShell }).catch(() =>
    console.log('  This system has no headless shell: stories are played in the full browser.'),
  )
}

async function checkNode() {
  const { engines } = JSON.parse(await readFile(join(root, 'package.json'), 'utf8'))
  const wanted = engines.node.replace('>=', '')
  if (process.versions.node.localeCompare(wanted, 'en', { numeric: true }) < 0) {
    throw new Error(
      `Orvanta needs Node.js ${wanted} or later, and this is ${process.versions.node}: get it at https://nodejs.org`,
    )
  }
}

const noNetwork = /code (EAI_AGAIN|ENOTFOUND|ENETUNREACH|ECONNREFUSED|ETIMEDOUT)/

/** Packages are installed again when the lock file names others, or another Node.js is to run what is compiled for one. */
async function installPackages() {
  const isCurrent = await hasPackages()
  if (isCurrent && (await opensDatabase())) return

  await step('Install packages', async () => {
    // npm itself tries for minutes without a word.
    npm('ping', '--fetch-retries=0').catch(({ output }) => {
      if (noNetwork.test(output)) console.log("  The internet doesn't answer; trying for a few minutes …")
    })
    try {
      await access(root, constants.W_OK)
      await replacePackages()
    } catch (error) {
      const isOffline = error instanceof ProgramFailure && noNetwork.test(error.output)
      const mayNotWrite = error instanceof Error && 'code' in error && /EACCES|EROFS/.test(`${error.code}`)
      if (isOffline || mayNotWrite) {
        throw new Error(
          isCurrent
            ? `The packages were made for another Node.js than this ${process.versions.node}. To exchange them, start once with the internet, as somebody who may write into ${root}. Or start with the former Node.js.`
            : `No packages came: the first start and some updates need the internet, and somebody who may write into ${root}.`,
        )
      }
      if (!(error instanceof ProgramFailure)) throw error
      // Any other failure would only come again.
      if (!error.output.includes('code EUSAGE')) {
        const hint = 'The packages could not be installed. The top of the README tells what they need.'
        throw new ProgramFailure(hint, error.output)
      }
      console.log('  The lock file was refused; trying without it …')
      await npm('install')
    }
  })
}

/** Whether the one package that is compiled fits this Node.js. Tried elsewhere, as Windows can't exchange what is loaded. */
async function opensDatabase() {
  const script = "new (require('better-sqlite3'))(':memory:')"
  return run(process.execPath, ['--eval', script]).then(
    () => true,
    () => false,
  )
}

/**
 * npm takes the old packages away before it fetches any. So new ones are installed beside those that running schools and
 * wheels still load from, and that stay where none come.
 */
async function replacePackages() {
  const packages = join(root, 'node_modules')
  if (!existsSync(packages)) return npm('ci')
  const folder = await mkdtemp(join(root, '.packages-'))
  try {
    for (const name of ['package.json', 'package-lock.json', '.npmrc']) {
      if (existsSync(join(root, name))) await cp(join(root, name), join(folder, name))
    }
    await npm('ci', '--prefix', folder)
    await rename(packages, join(folder, 'former'))
    await rename(join(folder, 'node_modules'), packages)
  } finally {
    await rm(folder, { recursive: true, force: true, maxRetries: 10 })
  }
}

/** Whether npm has put there what the lock file names, but for other systems' packages. */
async function hasPackages() {
  /** @param {string} file */
  const packagesIn = async (file) => JSON.parse(await readFile(join(root, file), 'utf8')).packages
  const there = await packagesIn('node_modules/.package-lock.json').catch(() => ({}))
  return Object.entries(await packagesIn('package-lock.json')).every(
    ([path, { integrity, optional, devOptional }]) =>
      !path || (there[path] ? there[path].integrity === integrity : optional || devOptional),
  )
}

/** @param {string[]} args */
function npm(...args) {
  const client = process.env.npm_execpath
  if (client?.endsWith('npm-cli.js')) return run(process.execPath, [client, ...args])
  return run('npm', args, { shell: process.platform === 'win32' })
}

async function installBrowser() {
  if (findBrowser()) return
  await installSystemPackages({ chromium: findBrowser, 'chromium-sandbox': findBrowser })
  if (findBrowser()) return
  throw new Error(
    'No browser found: install Chromium, Chrome or Edge, or name the program in the environment variable CHROMIUM_PATH',
  )
}

/** @type {Promise<string> | undefined} */
let listsUpdated

/** Installs what is missing where this can be done without asking: on Debian and Ubuntu, as root.
 * @param {Record<string, () => unknown>} packages a test of its presence for each package */
export async function installSystemPackages(packages) {
  const missing = Object.keys(packages).filter((name) => !packages[name]?.())
  if (!missing.length || !existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) return
  const options = { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  await step(`Install ${missing.join(', ')}`, async () => {
    listsUpdated ??= run('apt-get', ['update'], options)
    await listsUpdated
    await run('apt-get', ['install', '--yes', '--no-install-recommends', ...missing], options)
  })
}
