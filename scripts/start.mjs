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

  const school = await startSchool(values.port, join(data, 'school'))
  const programs = [school.ended]
  if (!values['no-shell']) {
    if (hasDisplay()) programs.push(startShell(school.address, data))
    else console.log('There is no display here, so the desktop shell stays closed.')
  }

  console.log(`Orvanta is ready at ${school.address}/orvanta/`)
  process.exitCode = 0
  await Promise.race(programs)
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

/** Starts the school's server and waits until it listens.
 * @param {string} port
 * @param {string} data
 * @returns {Promise<{ address: string, ended: Promise<void> }>} */
function startSchool(port, data) {
  const program = launch(
    process.execPath,
    ['--enable-source-maps', 'build/tenant-server/main.js', '--port', port, '--data', data, '--seed-demo'],
    { stdio: ['ignore', 'pipe', 'inherit'] },
  )
  const end = ended(program).then((code) => {
    throw new Error(`The school's server has ended by itself (code ${code})`)
  })
  return new Promise((resolve, reject) => {
    end.catch(reject)
    if (!program.stdout) return
    createInterface(program.stdout).on('line', (line) => {
      const address = /listens at (\S+)/.exec(line)?.[1]
      if (address) resolve({ address, ended: end })
      else console.log(line)
    })
  })
}

/** Starts the desktop shell; whoever closes it ends all.
 * @param {string} school
 * @param {string} data */
async function startShell(school, data) {
  const env = { ...process.env, ORVANTA_TENANT: school, ORVANTA_DATA: data }
  const code = await ended(launch(process.execPath, ['--enable-source-maps', 'build/main-process/main.js'], { env }))
  if (code) throw new Error(`The desktop shell has ended by itself (code ${code})`)
}
