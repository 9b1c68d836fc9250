import { type ChildProcess, spawn } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import type { Readable } from 'node:stream'
import type { XRandr, XTest } from 'x11'
import { encodePng } from '#host/main/capture/pictures.ts'
import { answer, X11Connection } from '#host/main/dressing/X11Connection.ts'
import { X11Pictures } from '#host/main/dressing/X11Pictures.ts'
import { storePicture, wantsPictures } from './pictures.ts'

type Resources = Parameters<Parameters<XRandr['GetScreenResources']>[1]>[1]

const KEY_CODES = { Control: 37, F5: 71, a: 38, r: 27, w: 25, '+': 21 }

/** Starts the display on a free number. */
export async function openDisplay({ width = 1280, height = 800 } = {}): Promise<Display> {
  // Programs would take the desktop of whoever plays the stories for theirs.
  delete process.env.WAYLAND_DISPLAY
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
  const x = await X11Connection.open(name)
  const mouse = await answer<XTest>((reply) => x.client.require('xtest', reply))
  return new Display(name, [manager, server], x, mouse)
}

/** A virtual display of its own with a window manager, and somebody who looks at it and has a mouse. */
export class Display {
  /** As programs find it in `DISPLAY`. */
  readonly name: string
  private readonly programs: ChildProcess[]
  private readonly x: X11Connection
  private readonly mouse: XTest

  constructor(name: string, programs: ChildProcess[], x: X11Connection, mouse: XTest) {
    this.name = name
    this.programs = programs
    this.x = x
    this.mouse = mouse
  }

  movePointer(x: number, y: number): void {
    this.mouse.FakeInput(this.mouse.MotionNotify, 0, 0, this.x.root, x, y)
  }

  press(): void {
    this.mouse.FakeInput(this.mouse.ButtonPress, 1, 0, this.x.root, 0, 0)
  }

  release(): void {
    this.mouse.FakeInput(this.mouse.ButtonRelease, 1, 0, this.x.root, 0, 0)
  }

  click(x: number, y: number): void {
    this.movePointer(x, y)
    this.press()
    this.release()
  }

  /** Presses these keys together, and lets them go. */
  pressKeys(...names: Array<keyof typeof KEY_CODES>): void {
    const { mouse, x } = this
    for (const name of names) mouse.FakeInput(mouse.KeyPress, KEY_CODES[name], 0, x.root, 0, 0)
    for (const name of names.toReversed()) mouse.FakeInput(mouse.KeyRelease, KEY_CODES[name], 0, x.root, 0, 0)
  }

  /** Gives the empty desktop a colour, as in "#2080ff". */
  paint(color: string): void {
    this.x.client.ChangeWindowAttributes(this.x.root, { backgroundPixel: Number.parseInt(color.slice(1), 16) })
    this.x.client.ClearArea(this.x.root, 0, 0, 0, 0, 0)
  }

  /** The colours at these points of the screen, as in "#2080ff". */
  async colors(...points: Array<[x: number, y: number]>): Promise<string[]> {
    const { width, pixels } = await new X11Pictures(this.x).screen()
    return points.map(([x, y]) => {
      const at = (y * width + x) * 4
      return `#${Buffer.from(pixels.subarray(at, at + 3)).toString('hex')}`
    })
  }

  /** Another resolution, up to the one with which it was opened. */
  async setResolution(width: number, height: number): Promise<void> {
    const { client, root } = this.x
    const randr = await answer<XRandr>((reply) => client.require('randr', reply))
    const { config_timestamp, crtcs, outputs } = await answer<Resources>((reply) =>
      randr.GetScreenResources(root, reply),
    )
    const mode = await answer<number>((reply) =>
      randr.CreateMode(root, { width, height, name: `${width}x${height} ${randomUUID()}` }, reply),
    )
    randr.AddOutputMode(outputs[0]!, mode)
    // What is lit can't become smaller.
    const light = (mode: number, lit: number[]) =>
      answer((reply) => randr.SetCrtcConfig(crtcs[0]!, 0, config_timestamp, 0, 0, mode, 1, lit, reply))
    await light(0, [])
    randr.SetScreenSize(root, width, height, Math.round(width / 4), Math.round(height / 4))
    await light(mode, outputs)
  }

  /** All that it shows, as a PNG. */
  async photograph(): Promise<Buffer> {
    return encodePng(await new X11Pictures(this.x).screen())
  }

  async keepPicture(name: string): Promise<void> {
    await storePicture(name, await this.photograph())
  }

  /** Keeps a picture where pictures are wanted. */
  async takePicture(name: string): Promise<void> {
    if (wantsPictures) await this.keepPicture(name)
  }

  readonly end = async (): Promise<void> => {
    this.x.end()
    for (const program of this.programs) await stop(program)
  }
}

async function stop(program: ChildProcess): Promise<void> {
  if (program.exitCode !== null || program.signalCode !== null) return
  const exit = once(program, 'exit')
  program.kill()
  await exit
}
