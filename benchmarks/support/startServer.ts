import { spawn } from 'node:child_process'
import { createInterface } from 'node:readline'

/** Of everybody in the demo school. */
export const PASSWORD = 'marble42'

/** Runs a Node.js program in a process of its own, which tells where it listens. */
export async function startServer(program: string[]) {
  const server = spawn(process.execPath, program, {
    env: { ...process.env, DEMO_PASSWORD: PASSWORD },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  for await (const line of createInterface(server.stdout)) {
    const url = /listens at (\S+)/.exec(line)?.[1]
    if (url) return { url, stop: () => server.kill() }
  }
  throw new Error(`${program[0]} has ended before it listened`)
}
