import type { InputHandlers } from './InputHandlers.ts'
import type { Stage } from './Stage.ts'

export interface Point {
  x: number
  y: number
}

/** By its top-left corner. */
export interface Bounds extends Point {
  width: number
  height: number
}

const owners = new WeakMap<Element, DisplayObject>()

/**
 * One element of a game's scene, placed by its centre. On its own it is a group that shows only its children.
 * Setting `width` or `height` scales it with all that it holds; `setBox` changes its own size.
 */
export class DisplayObject {
  readonly stage: Stage
  readonly element = document.createElement('div')
  /** From the lowest to the topmost. */
  readonly children: DisplayObject[] = []
  parent?: DisplayObject
  handlers?: InputHandlers
  /** Given by what scrolls or pans: brings something that lies inside into view. */
  onReveal?: (inner: DisplayObject) => void
  boxWidth = 0
  boxHeight = 0
  private readonly look = { x: 0, y: 0, scaleX: 1, scaleY: 1, alpha: 1 }
  private takesInput = false
  private isButton = false
  private nextLevel = 0

  constructor(stage: Stage) {
    this.stage = stage
    this.element.className = 'ov-game-node'
    owners.set(this.element, this)
    this.draw()
  }

  /** The innermost object in which an element of the page lies. */
  static around(target: EventTarget | null): DisplayObject | undefined {
    const element = target instanceof Element && target.closest('.ov-game-node')
    return element ? owners.get(element) : undefined
  }

  get x(): number {
    return this.look.x
  }
  set x(x: number) {
    this.draw({ x })
  }

  get y(): number {
    return this.look.y
  }
  set y(y: number) {
    this.draw({ y })
  }

  get scaleX(): number {
    return this.look.scaleX
  }
  set scaleX(scaleX: number) {
    this.draw({ scaleX })
  }

  get scaleY(): number {
    return this.look.scaleY
  }
  set scaleY(scaleY: number) {
    this.draw({ scaleY })
  }

  get alpha(): number {
    return this.look.alpha
  }
  set alpha(alpha: number) {
    this.draw({ alpha })
  }

  /** Before scaling: that of its box, or without one that of its children. */
  get naturalWidth(): number {
    return this.boxWidth || this.getLocalBounds().width
  }
  get naturalHeight(): number {
    return this.boxHeight || this.getLocalBounds().height
  }

  get width(): number {
    return this.naturalWidth * this.scaleX
  }
  set width(width: number) {
    this.scaleX = width / (this.naturalWidth || 1)
  }

  get height(): number {
    return this.naturalHeight * this.scaleY
  }
  set height(height: number) {
    this.scaleY = height / (this.naturalHeight || 1)
  }

  get visible(): boolean {
    return this.element.style.display !== 'none'
  }
  set visible(isVisible: boolean) {
    if (!isVisible) this.giveUpFocus()
    this.element.style.display = isVisible ? '' : 'none'
  }

  /** It is still seen, but neither pressed, focused nor read out. */
  get inert(): boolean {
    return this.element.hasAttribute('inert')
  }
  set inert(isInert: boolean) {
    if (isInert) this.giveUpFocus()
    this.element.toggleAttribute('inert', isInert)
    this.setAttribute('aria-hidden', isInert ? 'true' : undefined)
  }

  /** Nothing shows of its children outside its box. */
  get clips(): boolean {
    return this.element.classList.contains('mod-clips')
  }
  set clips(clips: boolean) {
    this.element.classList.toggle('mod-clips', clips)
  }

  /** A button that is switched off keeps the focus that it has. */
  get inputEnabled(): boolean {
    return this.takesInput
  }
  set inputEnabled(isEnabled: boolean) {
    this.takesInput = isEnabled
    this.element.classList.toggle('mod-takes-input', isEnabled)
    if (!this.isButton) return
    this.element.tabIndex = isEnabled ? 0 : -1
    this.setAttribute('aria-disabled', isEnabled ? undefined : 'true')
  }

  /** Itself and all that it lies in, from the inside out. */
  get lineage(): DisplayObject[] {
    return [this, ...(this.parent?.lineage ?? [])]
  }

  /** It is on the stage, shown, and not inert. */
  get isReachable(): boolean {
    return this.stage.element.contains(this.element) && this.lineage.every(({ visible, inert }) => visible && !inert)
  }

  setXY(x: number, y: number): void {
    this.draw({ x, y })
  }

  setScale(scale: number): void {
    this.draw({ scaleX: scale, scaleY: scale })
  }

  /** The box lies around its centre, and is where it takes input. */
  setBox(width: number, height: number): void {
    this.boxWidth = width
    this.boxHeight = height
    const margin = `${-height / 2}px 0 0 ${-width / 2}px`
    Object.assign(this.element.style, { width: `${width}px`, height: `${height}px`, margin })
  }

  /** Has its box take the pointer. What a child must press or drag is a button instead. */
  listen(handlers: InputHandlers): void {
    this.handlers = handlers
    this.inputEnabled = true
  }

  /** Makes it a button for pointer, keyboard and screen reader. Without a name it is called by what it shows. */
  makeButton(handlers: InputHandlers, name?: string): void {
    this.isButton = true
    this.describe('button', name)
    this.listen(handlers)
  }

  /** It is scenery from now on. */
  stopListening(): void {
    this.giveUpFocus()
    this.isButton = false
    this.handlers = undefined
    this.inputEnabled = false
    for (const name of ['role', 'tabindex', 'aria-label', 'aria-disabled']) this.setAttribute(name)
  }

  describe(role: string | undefined, name?: string): void {
    this.setAttribute('role', role)
    this.setAttribute('aria-label', name)
  }

  /** Without a value, it is taken away. */
  setAttribute(name: string, value?: string): void {
    if (value === undefined) this.element.removeAttribute(name)
    else this.element.setAttribute(name, value)
  }

  /** Only while the game has the focus: it takes it from nobody else. */
  focus(): void {
    if (this.stage.hasFocus) this.element.focus({ preventScroll: true })
  }

  /** Scrolls the lists that it lies in until it can be seen. */
  reveal(): void {
    for (const outer of this.lineage.slice(1)) outer.onReveal?.(this)
  }

  /**
   * Puts a child on top of the others. Keyboard and screen reader meet children in the order in which they first came,
   * whichever lies on top; `readBefore` gives a new one another place in that order.
   */
  addChild<Child extends DisplayObject>(child: Child, readBefore?: Element | null): Child {
    const hadFocus = child.element.contains(document.activeElement) && (document.activeElement as HTMLElement)
    if (child.parent !== this) {
      child.remove()
      this.element.insertBefore(child.element, readBefore?.parentNode === this.element ? readBefore : null)
      if (hadFocus) hadFocus.focus({ preventScroll: true })
    } else {
      this.children.splice(this.children.indexOf(child), 1)
    }
    child.parent = this
    child.element.style.zIndex = String(this.nextLevel++)
    this.children.push(child)
    return child
  }

  /** Takes over a child, which stays where it is on the screen. */
  adopt(child: DisplayObject): void {
    const { x, y } = this.toLocal(child.toWorld())
    this.addChild(child).setXY(x, y)
  }

  bringToTop(): void {
    this.parent?.addChild(this)
  }

  remove(): void {
    this.giveUpFocus()
    this.parent?.children.splice(this.parent.children.indexOf(this), 1)
    this.parent = undefined
    this.element.remove()
  }

  /** Where a point of its own space, by default its centre, lies on the stage. */
  toWorld({ x, y }: Point = { x: 0, y: 0 }): Point {
    const inParent = { x: this.x + x * this.scaleX, y: this.y + y * this.scaleY }
    return this.parent ? this.parent.toWorld(inParent) : inParent
  }

  toLocal(world: Point): Point {
    const { x, y } = this.parent ? this.parent.toLocal(world) : world
    return { x: (x - this.x) / this.scaleX, y: (y - this.y) / this.scaleY }
  }

  /** Whether a point of the stage lies in its box. */
  covers(world: Point): boolean {
    const { x, y } = this.toLocal(world)
    return Math.abs(x) <= this.boxWidth / 2 && Math.abs(y) <= this.boxHeight / 2
  }

  /** Whether no list or window that it lies in cuts that point of the stage off. */
  isShownAt(world: Point): boolean {
    return this.lineage.every((outer) => !outer.clips || outer.covers(world))
  }

  /** What it and its children take up in the space of its parent. */
  getBounds(): Bounds {
    const { x, y, width, height } = this.getLocalBounds()
    const { scaleX, scaleY } = this
    return { x: this.x + x * scaleX, y: this.y + y * scaleY, width: width * scaleX, height: height * scaleY }
  }

  /** Draws its own look, around the origin, for a picture of the stage. */
  paint(_canvas: CanvasRenderingContext2D): void {}

  private getLocalBounds(): Bounds {
    const { boxWidth: width, boxHeight: height } = this
    const own = { x: -width / 2, y: -height / 2, width, height }
    if (this.clips || this.children.length === 0) return own
    const parts = [...(width ? [own] : []), ...this.children.map((child) => child.getBounds())]
    const [x, y] = [Math.min(...parts.map((part) => part.x)), Math.min(...parts.map((part) => part.y))]
    const right = Math.max(...parts.map((part) => part.x + part.width))
    const bottom = Math.max(...parts.map((part) => part.y + part.height))
    return { x, y, width: right - x, height: bottom - y }
  }

  /** The browser would hand the focus to the page, and the game's keys with it. */
  private giveUpFocus(): void {
    if (this.element.contains(document.activeElement)) this.stage.element.focus({ preventScroll: true })
  }

  private draw(change?: Partial<DisplayObject['look']>): void {
    const { x, y, scaleX, scaleY, alpha } = Object.assign(this.look, change)
    this.element.style.transform = `translate(${x}px, ${y}px) scale(${scaleX}, ${scaleY})`
    this.element.style.opacity = alpha === 1 ? '' : String(alpha)
  }
}
