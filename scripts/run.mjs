import { spawn } from 'node:child_process'
import { root } from './folders.mjs'

/** A program that ended with a failure, and what it had printed. */
export class ProgramFailure extends Error {
  /** @param {string} message @param {string} output */
  constructor(message, output) {
    super(message)
    this.output = output
  }
}

/** Runs a program in the project's folder to its end and gives what it printed.
 * @param {string} program
 * @param {string[]} args
 * @param {import('node:child_process').SpawnOptions} [options]
 * @returns {Promise<string>} */
export function run(program, args, options) {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'], ...options })
    let output = ''
    for (const stream of [child.stdout, child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text) => {
        output += text
      })
    }
    child.once('error', reject)
    child.once('close', (code, signal) => {
      if (code === 0) resolve(output)
      else reject(new ProgramFailure(`${[program, ...args].join(' ')} ended with ${signal ?? code}`, output))
    })
  })
}

/** Runs a script of the project or of one of its packages.
 * @param {string} script
 * @param {string[]} [args] */
export function runTool(script, args = []) {
  return run(process.execPath, [script, ...args])
}

/** Runs a script like `runTool`, with its output shown while it works.
 * @param {string} script
 * @param {string[]} [args]
 * @returns {Promise<number>} its exit code */
export function showTool(script, args = []) {
  return new Promise((resolve, reject) => {
    const child = spawn(process.execPath, [script, ...args], { cwd: root, stdio: ['ignore', 'inherit', 'inherit'] })
    child.once('error', reject)
    child.once('exit', (code) => resolve(code ?? 1))
  })
}
