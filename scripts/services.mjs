import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { parseArgs } from 'node:util'
import { defaultDataFolder, refuseMisplacedSchool } from './data-folder.mjs'
import { ended, launch } from './programs.mjs'

/** @typedef {{ child: import('node:child_process').ChildProcess, ended: Promise<number>, told: string }} Service */

const help = `Options, after "--":
  --school NAME   begins a school of your own in an empty data folder, in the place of the demo
  --reset-password USER
                  prints a link by which a user, such as the administrator, chooses a new password
  --no-shell      the school's server alone, for browsers
  --network       lets students' devices in this computer's network join (not with "npm run dev")
  --public-url U  the address under which others reach the school's server, where that isn't this computer's own
  --trust-proxy A the address of a proxy in front of the school's server; can be repeated
  --private-host H
                  a host in the school's own network that users' links may lead the server to; can be repeated
  --office P      LibreOffice's program soffice, where it isn't on the path
  --flipchart-converter P
                  the program that turns flipcharts into lessons
  --registration WHO
                  who may sign up by themselves: teacher, student, or both with a comma between
  --recaptcha FILE
                  the school's keys for reCAPTCHA, as JSON; without it teachers who sign up retype a picture
  --sign-in-providers FILE, --drive-sources FILE
                  providers and drives that the operator sets up, as JSON
  --payments FILE, --download-links FILE
                  the school's account for the marketplace's payments, and where the download pages lead, as JSON
  --parent-app U  where parents get their app, if the school has one
  --class-video U the embed address of a video that introduces the class page
  --port N        the port of the school's server (4100)
  --data FOLDER   where the school and the desktop keep their data (the user's own data folder)`

/** The options that are the server's own, and those among them that name a file. */
const FILE_OPTIONS = ['sign-in-providers', 'drive-sources', 'payments', 'download-links', 'recaptcha']
const SERVER_OPTIONS = [
  'school',
  'reset-password',
  'public-url',
  'trust-proxy',
  'private-host',
  'office',
  'flipchart-converter',
  'registration',
  'parent-app',
  'class-video',
  ...FILE_OPTIONS,
]

/** What the person typed after the command; `undefined` when only help was wanted. */
export function readOptions() {
  const { values, tokens } = parseArgs({
    tokens: true,
    options: {
      'no-shell': { type: 'boolean' },
      network: { type: 'boolean' },
      ...Object.fromEntries(SERVER_OPTIONS.map((name) => [name, /** @type {const} */ ({ type: 'string' })])),
      port: { type: 'string', default: '4100' },
      data: { type: 'string', default: defaultDataFolder() },
      help: { type: 'boolean' },
    },
  })
  if (values.help) {
    console.log(help)
    return undefined
  }
  /** @param {string} path */
  const asTyped = (path) => resolve(process.env.INIT_CWD ?? '', path)
  const handedOn = tokens.flatMap((token) => {
    if (token.kind !== 'option' || !SERVER_OPTIONS.includes(token.name)) return []
    const value = token.value ?? ''
    return [`--${token.name}=${FILE_OPTIONS.includes(token.name) ? asTyped(value) : value}`]
  })
  return { port: values.port, data: asTyped(values.data), shell: wantsShell(values), network: values.network, handedOn }
}

/** @param {{ 'no-shell'?: boolean }} values */
function wantsShell(values) {
  if (values['no-shell']) return false
  const hasDisplay = process.platform !== 'linux' || Boolean(process.env.DISPLAY)
  if (!hasDisplay) console.log('There is no display here, so the desktop shell stays closed.')
  return hasDisplay
}

/** The school's server; `told` is its address.
 * @param {{ port: string, data: string, network?: boolean, handedOn?: string[] }} options
 * @param {string[]} [more] further options of the server */
export async function startSchool({ port, data, network, handedOn = [] }, more = []) {
  refuseMisplacedSchool(data)
  const args = ['--port', port, '--data', join(data, 'school'), '--seed-demo', ...handedOn, ...more]
  if (network) args.push('--host', '0.0.0.0')
  return startService(['build/tenant-server/main.js', ...args], /listens at (\S+)/)
}

/** The desktop shell, which first offers this school; nothing where no window can open.
 * @param {string} school
 * @param {string} data
 * @param {NodeJS.ProcessEnv} [env] */
export async function startShell(school, data, env) {
  const settings = { ...env, ORVANTA_TENANT: school, ORVANTA_DATA: data }
  try {
    return await startService(['build/main-process/main.js'], /desktop shell has started/, settings)
  } catch (error) {
    const code = error instanceof EarlyEnd ? error.code : undefined
    if (code === 0) throw new Error('The desktop shell runs already. End it first, or name another folder with --data.')
    if (code !== 2) throw error
    console.log('The desktop shell stays closed.')
    return undefined
  }
}

/** A service that ended before it was up. */
class EarlyEnd extends Error {
  /** @param {string | undefined} program @param {number} code */
  constructor(program, code) {
    super(`${program} has ended before it was up (code ${code})`)
    this.code = code
  }
}

/** Starts a program that stays, and waits for the line that tells that it is up.
 * @param {string[]} args
 * @param {RegExp} upLine
 * @param {NodeJS.ProcessEnv} [env]
 * @returns {Promise<Service>} `told` is what the line told in the pattern's group */
function startService(args, upLine, env) {
  const child = launch(process.execPath, ['--enable-source-maps', ...args], {
    // When this line to it breaks, it ends in order: on Windows at our wish, and anywhere when we were killed.
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
    env: { ...process.env, ...env },
  })
  const end = ended(child)
  return new Promise((resolve, reject) => {
    end.then((code) => reject(new EarlyEnd(args[0], code)), reject)
    if (!child.stdout) return
    createInterface(child.stdout).on('line', (line) => {
      const up = upLine.exec(line)
      if (up) resolve({ child, ended: end, told: up[1] ?? '' })
      else console.log(line)
    })
  })
}
