/*
 * Starts the WebDriver server on a virtual display of its own and wraps one browser session in a
 * Device, whose operations are HTTP requests below that session's path. Ending goes backwards: the
 * session, then the driver, then the display on which the browser draws.
 */
import { createServer } from 'node:net'
import { vi } from 'vitest'
import { openDisplay } from '../display.ts'
import { listen } from '../listen.ts'
import { Device, PATIENCE, PHONE, startProgram } from './Device.ts'

export const WEBKIT_DRIVER = '/usr/bin/WebKitWebDriver'

/** The engine of Safari, in the small browser that comes with its driver and needs a screen. */
export async function startWebKit(): Promise<Device> {
  const display = await openDisplay()
  const port = await findPort()
  const program = startProgram(WEBKIT_DRIVER, [`--port=${port}`], { ...process.env, DISPLAY: display.name })
  program.messages.resume()

  async function send<Result>(method: 'POST' | 'GET' | 'DELETE', path: string, body?: object): Promise<Result> {
    const answer = await fetch(`http://127.0.0.1:${port}/session${path}`, {
      method,
      body: body && JSON.stringify(body),
    })
    // A failed request has its message in `value` too, so the body is read before the status is
    // judged.
    const { value } = (await answer.json()) as { value: Result & { message: string } }
    if (!answer.ok) throw new Error(`${path}: ${value.message}`)
    return value
  }
  // The driver doesn't listen at once after its start, so the first request is repeated until it
  // succeeds or the patience ends.
  const session = await vi.waitFor(() => send<{ sessionId: string }>('POST', '', { capabilities: {} }), PATIENCE)
  const path = `/${session.sessionId}`
  await send('POST', `${path}/window/rect`, { x: 0, y: 0, ...PHONE })
  return new Device({
    open: (url) => send('POST', `${path}/url`, { url }),
    // The script is the body of a function, so without `return` the value would be lost.
    read: (expression) => send('POST', `${path}/execute/sync`, { script: `return ${expression}`, args: [] }),
    perform: (actions) => send('POST', `${path}/actions`, { actions }),
    takePicture: () => send('GET', `${path}/screenshot`),
    async end() {
      await send('DELETE', path)
      await program.end()
      await display.end()
    },
  })
}

/** A free port for a program that can't look for one itself. */
async function findPort(): Promise<number> {
  const server = createServer()
  const port = await listen(server)
  // The driver can take the port only when this server has let go of it.
  await new Promise((resolve) => server.close(resolve))
  return port
}
