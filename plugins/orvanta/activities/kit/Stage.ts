import type { Size } from '#foundation/utils/geometry.ts'
import { DisplayObject } from './DisplayObject.ts'
import { FrameLoop } from './FrameLoop.ts'
import { SoundBoard } from './SoundBoard.ts'
import { StageInput } from './StageInput.ts'
import type { Surroundings } from './Surroundings.ts'
import './kit.css'

const TOUCH = 44

/** Where one game is shown: its display tree, input, time, pictures and sounds. It stands left to right in every language. */
export class Stage {
  width = 0
  height = 0
  readonly surroundings: Surroundings
  readonly element = document.createElement('div')
  readonly input: StageInput
  readonly loop: FrameLoop
  readonly sounds = new SoundBoard(this.element)
  readonly background: DisplayObject
  /** Where every new game object stands at first. */
  readonly world: DisplayObject
  readonly hud: DisplayObject
  /** For what is being dragged. */
  readonly air: DisplayObject
  readonly prompts: DisplayObject
  /** From the lowest to the topmost. */
  readonly layers: DisplayObject[]
  /** They run in every frame, and are told the milliseconds since the one before. */
  readonly steps: ((elapsed: number) => void)[] = []
  private readonly pictures = new Map<string, Promise<HTMLImageElement | undefined>>()
  private readonly liveRegion = document.createElement('div')
  private isAnnouncing = false
  private readonly listening = new AbortController()

  constructor(parent: HTMLElement, size: Size, surroundings: Surroundings) {
    this.surroundings = surroundings
    this.background = new DisplayObject(this)
    this.world = new DisplayObject(this)
    this.hud = new DisplayObject(this)
    this.air = new DisplayObject(this)
    this.prompts = new DisplayObject(this)
    this.layers = [this.background, this.world, this.hud, this.air, this.prompts]
    this.input = new StageInput(this, this.listening.signal)
    this.loop = new FrameLoop(
      surroundings.clock,
      (elapsed) => this.step(elapsed),
      () => this.input.isPressed,
    )
    Object.assign(this.element, { className: 'ov-game-stage', dir: 'ltr', tabIndex: -1 })
    this.resize(size)
    this.liveRegion.className = 'ov-hidden-label'
    this.liveRegion.setAttribute('role', 'status')
    this.element.append(...this.layers.map(({ element }) => element), this.liveRegion)
    parent.append(this.element)
  }

  /** What stands on it stays where it is. */
  resize({ width, height }: Size): void {
    Object.assign(this, { width, height })
    Object.assign(this.element.style, { width: `${width}px`, height: `${height}px` })
  }

  get hasFocus(): boolean {
    return this.element.contains(document.activeElement)
  }

  get isUpright(): boolean {
    return this.height > this.width
  }

  /** The least height of what a finger is to hit. */
  get touchSize(): number {
    return this.isUpright ? 2 * TOUCH : TOUCH
  }

  /** A length that suits a stage of 800 by 600, for this one. */
  grow(length: number): number {
    const { width, height } = this
    // An upright stage is a phone's, which shows it at half its size.
    const factor = Math.min(Math.sqrt((width * height) / (800 * 600)), height / 600, width / 500)
    return Math.round(length * Math.max(1, factor))
  }

  /** Each address is fetched once, but what has failed again in the next round. */
  loadPicture(address: string): Promise<HTMLImageElement | undefined> {
    const loading = this.pictures.get(address) ?? this.surroundings.loadPicture(address)
    this.pictures.set(address, loading)
    void loading.then((picture) => picture ?? this.pictures.delete(address))
    return loading
  }

  async whenPicturesLoaded(): Promise<void> {
    await Promise.all(this.pictures.values())
  }

  /** Tells it to screen readers, also when it was said last. What comes of one press is said in one go. */
  announce(text: string): void {
    if (!this.isAnnouncing) this.liveRegion.replaceChildren()
    this.isAnnouncing = true
    queueMicrotask(() => {
      this.isAnnouncing = false
    })
    this.liveRegion.append(Object.assign(document.createElement('p'), { textContent: text }))
  }

  /** Puts the focus, if the game has it, on the first thing in the scene that can be used. */
  focusScene(): void {
    const stops = [...this.world.element.querySelectorAll<HTMLElement>('[tabindex="0"], input')]
    const first = stops.find((stop) => DisplayObject.around(stop)?.isReachable)
    if (this.hasFocus) first?.focus({ preventScroll: true })
  }

  /** The same, where what had the focus has gone. */
  recoverFocus(): void {
    if (document.activeElement === this.element) this.focusScene()
  }

  /** Freezes the stage as it is. */
  halt(): void {
    this.input.cancel()
    this.loop.halt()
    this.steps.length = 0
    for (const layer of this.layers) layer.inert = true
  }

  clear(): void {
    this.halt()
    for (const layer of this.layers) {
      for (const child of [...layer.children]) child.remove()
      layer.inert = false
    }
  }

  destroy(): void {
    this.halt()
    this.sounds.stop()
    this.listening.abort()
    this.element.remove()
  }

  private step(elapsed: number): void {
    for (const step of this.steps) step(elapsed)
    // A page that waits beside the stage is out of the keyboard's reach too.
    for (const child of this.world.children) {
      const { x, y, width, height } = child.getBounds()
      const isAway = x > this.width || y > this.height || x + width < 0 || y + height < 0
      if (isAway !== child.inert) child.inert = isAway
    }
  }
}
