/*
 * Starts a headless Firefox with a fresh profile and wraps its first tab in a Device, whose
 * operations are BiDi commands over one WebSocket. The order is fixed: the program prints its
 * address, the socket opens there, a session begins, and only then can the tab be looked up and
 * sized.
 */
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { WebSocket } from 'ws'
import { Device, PHONE, startProgram } from './Device.ts'

export const FIREFOX = '/usr/bin/firefox-esr'

interface Answer {
  id: number
  result: unknown
  error?: string
  message?: string
}

/** Firefox itself speaks WebDriver BiDi. */
export async function startFirefox(): Promise<Device> {
  const profile = await mkdtemp(join(tmpdir(), 'orvanta-firefox-'))
  // Port 0 lets the system choose a free port, which is why the address has to be read from the
  // program's output.
  const options = ['--headless', '--no-remote', '--profile', profile, '--remote-debugging-port=0']
  const program = startProgram(FIREFOX, [...options, 'about:blank'])
  const address = await readAddress(program.messages)
  // Whoever stops reading a program's messages stops the program in the end.
  program.messages.resume()
  const send = await connect(`${address}/session`)
  await send('session.new', { capabilities: {} })
  const { contexts } = await send<{ contexts: [{ context: string }] }>('browsingContext.getTree')
  const { context } = contexts[0]
  await send('browsingContext.setViewport', { context, viewport: PHONE })
  return new Device({
    open: (url) => send('browsingContext.navigate', { context, url, wait: 'complete' }),
    async read(expression) {
      const question = { expression, target: { context }, awaitPromise: true }
      const { result, exceptionDetails } = await send<{
        result?: { value: string }
        exceptionDetails?: { text: string }
      }>('script.evaluate', question)
      // An expression that throws still gets a successful answer, with the exception as data, so
      // `send` doesn't reject and the error is raised here.
      if (!result) throw new Error(exceptionDetails?.text)
      return result.value
    },
    perform: (actions) => send('input.performActions', { context, actions }),
    takePicture: async () => (await send<{ data: string }>('browsingContext.captureScreenshot', { context })).data,
    async end() {
      await program.end()
      // Comes after the program's end, since a running browser would still write to its profile.
      await rm(profile, { recursive: true, force: true, maxRetries: 10 })
    },
  })
}

async function readAddress(messages: NodeJS.ReadableStream): Promise<string> {
  const lines: string[] = []
  // Leaving the loop closes the interface, and that pauses the stream, so the caller has to resume
  // it.
  for await (const line of createInterface(messages)) {
    const [, address] = /BiDi listening on (\S+)/.exec(line) ?? []
    if (address) return address
    lines.push(line)
  }
  throw new Error(`Firefox has ended:\n${lines.join('\n')}`)
}

async function connect(address: string) {
  const socket = new WebSocket(address)
  await once(socket, 'open')
  const waiting = new Map<number, (answer: Answer) => void>()
  socket.on('message', (data) => {
    const answer: Answer = JSON.parse(String(data))
    // Events come over the same socket without a known id, so they find nobody waiting and are
    // dropped.
    waiting.get(answer.id)?.(answer)
    waiting.delete(answer.id)
  })
  let count = 0
  return async function send<Result>(method: string, params: object = {}): Promise<Result> {
    // The id pairs an answer with its question, so several commands may be under way and be
    // answered in any order.
    const id = ++count
    const { result, error, message } = await new Promise<Answer>((resolve) => {
      // Is noted before sending, so that the answer can't come before somebody waits for it.
      waiting.set(id, resolve)
      socket.send(JSON.stringify({ id, method, params }))
    })
    if (error) throw new Error(`${method}: ${message}`)
    return result as Result
  }
}
