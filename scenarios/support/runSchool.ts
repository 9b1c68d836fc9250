import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { onTestFinished } from 'vitest'
import { buildFolder } from '../../scripts/folders.mjs'

/** Starts the server as `npm start` does, and reads what it says until it listens or ends. */
export async function runSchool(folder: string, ...options: string[]) {
  const program = [join(buildFolder, 'tenant-server/main.js'), '--data', folder, '--seed-demo', ...options]
  const child = spawn(process.execPath, program)
  const ended = once(child, 'close')
  let told = ''
  const complaints: string[] = []
  child.stderr.on('data', (text) => complaints.push(String(text)))
  const stop = async () => {
    child.kill()
    await ended
    return told + complaints.join('')
  }
  onTestFinished(async () => void (await stop()))
  for await (const line of createInterface(child.stdout)) {
    told += `${line}\n`
    if (line.includes('listens at')) break
  }
  child.stdout.on('data', (text) => complaints.push(String(text))).resume()
  return {
    url: /listens at (\S+)/.exec(told)?.[1],
    /** Where the first administrator chooses a password. */
    link: /\S+reset-password\S+/.exec(told)?.[0],
    /** What it has logged since it listens, or since this was last asked. */
    takeComplaints: () => complaints.splice(0),
    stop,
  }
}
