import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { parseArgs } from 'node:util'
import ensureBuild from './ensure-build.mjs'
import { ended, launch } from './programs.mjs'
import { setUp } from './set-up.mjs'
import { command } from './steps.mjs'

const help = `npm start -- [options]
  --no-shell      the school's server alone, for browsers
  --port N        the port of the school's server (4100)
  --data FOLDER   where the school and the desktop keep their data (the user's own data folder)`

await command(async () => {
  const { values } = parseArgs({
    options: {
      'no-shell': { type: 'boolean' },
      port: { type: 'string', default: '4100' },
      data: { type: 'string', default: userFolder() },
      help: { type: 'boolean' },
    },
  })
  if (values.help) {
    console.log(help)
    return
  }
  const data = resolve(process.env.INIT_CWD ?? '', values.data)

  await setUp()
  await ensureBuild()

  const school = await startService(
    ['build/tenant-server/main.js', '--port', values.port, '--data', join(data, 'school'), '--seed-demo'],
    /listens at (\S+)/,
  )
  /** @type {Promise<void>[]} */
  const ends = [school.ended.then((code) => fail(`The school's server has ended (code ${code})`))]
  if (!values['no-shell'] && hasDisplay()) {
    const env = { ORVANTA_TENANT: school.told, ORVANTA_DATA: data }
    const shell = await startService(['build/main-process/main.js'], /desktop shell has started/, env)
    // Whoever closes the wheel is done with all of it.
    ends.push(shell.ended.then((code) => void (code && fail(`The desktop shell has ended (code ${code})`))))
  } else if (!values['no-shell']) {
    console.log('There is no display here, so the desktop shell stays closed.')
  }

  console.log(`Orvanta is ready at ${school.told}/orvanta/`)
  process.exitCode = 0
  await Promise.race(ends)
})

function userFolder() {
  const { APPDATA, XDG_CONFIG_HOME } = process.env
  if (process.platform === 'win32') return join(APPDATA || join(homedir(), 'AppData/Roaming'), 'OrvantaDesktopData')
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support/OrvantaDesktopData')
  return join(XDG_CONFIG_HOME || join(homedir(), '.config'), 'OrvantaDesktopData')
}

function hasDisplay() {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY)
}

/** Starts a program that stays, and waits for the line that tells that it is up.
 * @param {string[]} args
 * @param {RegExp} upLine
 * @param {NodeJS.ProcessEnv} [env]
 * @returns {Promise<{ told: string, ended: Promise<number> }>} what the line told in the pattern's group */
function startService(args, upLine, env) {
  const program = launch(process.execPath, ['--enable-source-maps', ...args], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, ...env },
  })
  const end = ended(program)
  return new Promise((resolve, reject) => {
    end.then((code) => reject(new Error(`${args[0]} has ended before it was up (code ${code})`)), reject)
    if (!program.stdout) return
    createInterface(program.stdout).on('line', (line) => {
      const up = upLine.exec(line)
      if (up) resolve({ told: up[1] ?? '', ended: end })
      else console.log(line)
    })
  })
}

/** @param {string} message @returns {never} */
function fail(message) {
  throw new Error(message)
}
