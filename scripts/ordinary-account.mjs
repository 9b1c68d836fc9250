import { chownSync, mkdirSync, mkdtempSync, readdirSync, readFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findBrowser } from './find-browser.mjs'
import { root } from './folders.mjs'
import { ProgramFailure, run } from './programs.mjs'

/** What a story reads and writes, by whole paths: from within a closed folder, short ones lead on. */
const check = `
  const { accessSync, constants, mkdtempSync, rmdirSync } = require('node:fs')
  const { tmpdir } = require('node:os')
  for (const path of ['vitest.config.ts', 'node_modules/vitest/package.json', 'build/main-process/main.js'])
    accessSync(${JSON.stringify(root)} + path, constants.R_OK)
  rmdirSync(mkdtempSync(tmpdir() + '/orvanta-check-'))`

/**
 * Teachers aren't root, and root hides what the browser and the system put in their way. So where the tests run as root,
 * the stories of the desktop get an ordinary account, which this finds and tries.
 * @param {import('vitest/node').TestProject} project */
export default async function prepareOrdinaryAccount(project) {
  if (process.platform !== 'linux' || process.getuid?.() !== 0) return
  const home = mkdtempSync(join(tmpdir(), 'orvanta-home-'))
  // What a browser writes there while it ends is no fault of the stories.
  const end = () => rm(home, { recursive: true, force: true, maxRetries: 10 }).catch(() => {})
  try {
    const { uid, gid } = findNobody()
    chownSync(home, uid, gid)
    const env = { ...process.env }
    moveIn(home, env)
    const options = { uid, gid, env, timeout: 60_000 }
    await run(process.execPath, ['-e', check], options)
    const profile = `--user-data-dir=${join(home, 'check')}`
    await run(findBrowser() ?? '', ['--headless=new', '--disable-gpu', profile, '--dump-dom', 'about:blank'], options)
    const pictures = join(root, 'screenshots')
    mkdirSync(pictures, { recursive: true })
    for (const path of [pictures, ...listAll(pictures)]) chownSync(path, uid, gid)
    project.provide('ordinaryAccount', { uid, gid, home })
  } catch (error) {
    const reason = /Error: .*/.exec(error instanceof ProgramFailure ? error.output : '')?.[0] ?? error
    console.log(`  The desktop's stories are played as root, as an ordinary account can't play them here: ${reason}`)
  }
  return end
}

/** The account that every Linux has for what shall own nothing. */
function findNobody() {
  const [, uid, gid] = /^nobody:[^:]*:(\d+):(\d+):/m.exec(readFileSync('/etc/passwd', 'utf8')) ?? []
  if (!uid || !gid) throw new Error('there is no account "nobody"')
  return { uid: Number(uid), gid: Number(gid) }
}

/** @param {string} folder */
const listAll = (folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((name) => join(folder, name))

/** Leads programs to this home, and to nothing of root's session.
 * @param {string} home
 * @param {NodeJS.ProcessEnv} env */
export function moveIn(home, env) {
  for (const name of Object.keys(env)) if (/^(XDG_|DBUS_|XAUTHORITY$)/.test(name)) delete env[name]
  Object.assign(env, { HOME: home, USER: 'nobody', LOGNAME: 'nobody' })
}
