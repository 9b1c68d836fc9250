import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Readable } from 'node:stream'

export interface Display {
  /** As programs find it in `DISPLAY`. */
  name: string
  end(): Promise<void>
}

/** A virtual display of its own with a window manager, on a free number. */
export async function openDisplay({ width = 1280, height = 800 } = {}): Promise<Display> {
  // The server looks for a free number itself and writes it to the given descriptor when it is ready.
  const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', `${width}x${height}x24`, '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const [number] = await once(server.stdio[3] as Readable, 'data')
  const name = `:${String(number).trim()}`
  const manager = spawn('openbox', ['--startup', 'echo ready'], {
    env: { ...process.env, DISPLAY: name },
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  await once(manager.stdout!, 'data')
  return {
    name,
    async end() {
      await stop(manager)
      await stop(server)
    },
  }
}

async function stop(program: ChildProcess): Promise<void> {
  if (program.exitCode !== null || program.signalCode !== null) return
  const exit = once(program, 'exit')
  program.kill()
  await exit
}
