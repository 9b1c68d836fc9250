import { spawn } from 'node:child_process'
import { setTimeout as wait } from 'node:timers/promises'
import { root } from './folders.mjs'

/** @typedef {import('node:child_process').ChildProcess} ChildProcess */

const ownGroup = process.platform !== 'win32'
const patience = 10_000

/** @type {Set<ChildProcess>} */
const running = new Set()

// A library may end this process by itself, such as the bundler's server at a signal.
process.once('exit', () => running.forEach(killGroup))

/** A program that ended with a failure, and what it had printed. */
export class ProgramFailure extends Error {
  /** @param {string} message @param {string} output */
  constructor(message, output) {
    super(message)
    this.output = output
  }
}

/** Starts a program in the project's folder. It leads a process group, so that whatever it starts ends with it.
 * @param {string} program
 * @param {string[]} args
 * @param {import('node:child_process').SpawnOptions} [options] */
export function launch(program, args, options) {
  const child = spawn(program, args, {
    cwd: root,
    // Windows knows no signals: a program of ours ends there when this line to it is cut.
    stdio: ownGroup ? ['ignore', 'inherit', 'inherit'] : ['ignore', 'inherit', 'inherit', 'ipc'],
    detached: ownGroup,
    ...options,
  })
  running.add(child)
  child.once('exit', () => {
    running.delete(child)
    killGroup(child)
  })
  return child
}

/** Resolves with a program's exit code; one that a signal ended counts as failed.
 * @param {ChildProcess} child
 * @param {'exit' | 'close'} [event] `close` waits for the last of its output
 * @returns {Promise<number>} */
export function ended(child, event = 'exit') {
  return new Promise((resolve, reject) => {
    child.once('error', reject)
    child.once(event, (code) => resolve(code ?? 1))
  })
}

/** Runs a program to its end and gives what it printed.
 * @param {string} program
 * @param {string[]} args
 * @param {import('node:child_process').SpawnOptions} [options] */
export async function run(program, args, options) {
  const child = launch(program, args, { stdio: ['ignore', 'pipe', 'pipe'], ...options })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) {
    stream?.setEncoding('utf8').on('data', (text) => {
      output += text
    })
  }
  const code = await ended(child, 'close')
  if (code) throw new ProgramFailure(`${[program, ...args].join(' ')} ended with ${code}`, output)
  return output
}

/** Runs a script of the project or of one of its packages.
 * @param {string} script
 * @param {string[]} [args] */
export function runScript(script, args = []) {
  return run(process.execPath, [script, ...args])
}

/** Ends all programs, the last started one first. */
export async function endPrograms() {
  for (const child of [...running].reverse()) await endProgram(child)
}

/** Asks a program to end in order, and ends whatever is left of it when it takes too long.
 * @param {ChildProcess} child */
export async function endProgram(child) {
  if (!running.has(child)) return
  const gone = ended(child)
  // A signal also ends a program that is still starting.
  if (child.connected && !ownGroup) child.disconnect()
  else child.kill('SIGTERM')
  await Promise.race([gone, wait(patience, undefined, { ref: false })])
  killGroup(child)
}

/** @param {ChildProcess} child */
function killGroup({ pid, exitCode, signalCode }) {
  if (!pid) return
  if (!ownGroup) {
    // The number of a program that has ended may be another's by now.
    if (exitCode === null && signalCode === null) spawn('taskkill', ['/pid', `${pid}`, '/T', '/F'])
    return
  }
  try {
    process.kill(-pid, 'SIGKILL')
  } catch {
    // Nobody is left in the group.
  }
}
