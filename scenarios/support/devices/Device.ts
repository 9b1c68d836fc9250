import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { vi } from 'vitest'
import { storePicture, wantsPictures } from '../pictures.ts'

/** What a protocol for steering browsers has to do. Actions are those of WebDriver. */
export interface Line {
  open(address: string): Promise<unknown>
  /** The text that an expression promises. */
  read(expression: string): Promise<string>
  perform(actions: object[]): Promise<unknown>
  /** A PNG in base 64. */
  takePicture(): Promise<string>
  end(): Promise<unknown>
}

export const PHONE = { width: 450, height: 840 }
export const PATIENCE = { timeout: 30_000 }

/** A browser other than Chromium, as far as a student's lesson needs it. */
export class Device {
  private readonly line: Line

  constructor(line: Line) {
    this.line = line
  }

  async open(address: string): Promise<void> {
    await this.line.open(address)
  }

  /** What a function gives in the page. */
  async ask<Given extends unknown[], Answer>(question: (...given: Given) => Answer, ...given: Given): Promise<Answer> {
    const call = `(${question})(...${JSON.stringify(given)})`
    return JSON.parse(await this.line.read(`Promise.resolve(JSON.stringify([${call}]))`))[0]
  }

  /** Waits until the page has a text. */
  async reads(text: string): Promise<void> {
    await vi.waitFor(async () => {
      const shown = await this.ask(() => document.querySelector('#root')?.textContent)
      if (!shown?.includes(text)) throw new Error(`The page has no "${text}", but: ${shown}`)
    }, PATIENCE)
  }

  /** Presses what has that name, as soon as it is there. */
  async press(name: string): Promise<void> {
    const place = await vi.waitFor(async () => {
      const found = await this.ask(findByName, name)
      if (!found) throw new Error(`Nothing on the page is named "${name}".`)
      return found
    }, PATIENCE)
    const actions = [
      { type: 'pointerMove', ...place },
      { type: 'pointerDown', button: 0 },
      { type: 'pointerUp', button: 0 },
    ]
    await this.line.perform([{ type: 'pointer', id: 'mouse', actions }])
  }

  async type(text: string): Promise<void> {
    const actions = Array.from(text).flatMap((value) => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ])
    await this.line.perform([{ type: 'key', id: 'keyboard', actions }])
  }

  /** Keeps a picture of the page where pictures are wanted. */
  async takePicture(name: string): Promise<void> {
    if (wantsPictures) await storePicture(name, Buffer.from(await this.line.takePicture(), 'base64'))
  }

  readonly end = async (): Promise<void> => {
    await this.line.end()
  }
}

/** The middle of a button, link or field with that label. It runs in the page. */
function findByName(name: string): { x: number; y: number } | undefined {
  for (const element of document.querySelectorAll<HTMLElement>('button, a, input, [role]')) {
    const label = element instanceof HTMLInputElement ? element.labels?.[0] : element
    const { x, y, width, height } = element.getBoundingClientRect()
    if (width && [element.ariaLabel, label?.textContent?.trim()].includes(name))
      return { x: Math.round(x + width / 2), y: Math.round(y + height / 2) }
  }
  return undefined
}

/** Starts a program, and gives it with a function that ends it. */
export function startProgram(path: string, args: string[], env = process.env) {
  const program: ChildProcess = spawn(path, args, { env, stdio: ['ignore', 'ignore', 'pipe'] })
  const exit = once(program, 'exit')
  const end = async () => {
    program.kill()
    await exit
  }
  return { messages: program.stderr!, end }
}
