/*
 * Keeps the scroll position of a list and moves both its items and its thumb to match. Adding or
 * removing an item leads to updateGameObjects, which measures the content, shows or hides the bar
 * and then places the items. Drags of the thumb, reveals and automatic scrolling all end in
 * scrollBy, which clamps the amount. The track and its ScrollContainer call each other: the
 * container gives the content area, whose breadth depends on whether the track overflows.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import type { DisplayObject } from '../../kit/DisplayObject.ts'
import { GAME_COMPONENTS, type ScrollMode } from '../GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from '../GameObject.ts'
import { requireConfig } from '../requireConfig.ts'
import { SpriteObject } from '../SpriteObject.ts'
import { getScrollAxis, type ScrollAxis } from './ScrollAxis.ts'
import { ScrollBarThumb } from './ScrollBarThumb.ts'
import type { ScrollContainer } from './ScrollContainer.ts'

export interface ScrollItem extends GameObject {
  resize(width: number, height: number): void
}

export interface TrackConfig extends GameObjectConfig, Partial<Size> {
  scrollMode?: ScrollMode
  scrollContainer: ScrollContainer
}

const { INSTANCE_NAME, THICKNESS, PADDING, CONTENT_SPACING } = GAME_COMPONENTS.SCROLL_BAR_TRACK
const { SPEED } = GAME_COMPONENTS.SCROLL_CONTAINER.AUTO_SCROLL

/** The moving part of a list. It holds the items, lays them out beside itself, and shows only while they don't all fit. */
export class ScrollBarTrack extends GameObject<TrackConfig> {
  declare config: TrackConfig & Size & { scrollMode: ScrollMode }
  /**
   * Their order is the order of the layout.
   */
  declare scrollBarItems: ScrollItem[]
  /** How far the content is scrolled past its start. */
  declare currentScrollAmount: number
  /** 0 while the content fits. */
  declare private contentLength: number
  declare private trackLength: number
  declare private axis: ScrollAxis
  declare private track: SpriteObject
  declare private thumb: ScrollBarThumb

  protected override _initializeConfig(config: TrackConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'scrollContainer')
    config.width ??= 100
    config.height ??= 100
    config.scrollMode ??= 'VERTICAL'
  }

  /**
   * Has to run before _create, which already reads the axis and the track's length.
   */
  protected override _initializeObjectProperties(): void {
    this.setInstanceName(INSTANCE_NAME)
    this.scrollBarItems = []
    this.currentScrollAmount = 0
    this.contentLength = 0
    this.axis = getScrollAxis(this.config.scrollMode)
    // A vertical list of 200 by 300 gives the pair 300, 200, so its length is 300 less the padding
    // at both ends.
    this.trackLength = this.axis.pair(this.config.width, this.config.height)[0] - 2 * PADDING
  }

  protected override _create(): void {
    super._create()
    const { activityGame, scrollMode } = this.config
    const [width, height] = this.axis.pair(this.trackLength, THICKNESS)
    this.track = this.place(new SpriteObject({ activityGame, spriteId: 'SCROLL_BAR_TRACK', width, height }))
    const dragUpdateCallback = () => this.followThumb()
    this.thumb = this.place(new ScrollBarThumb({ activityGame, scrollMode, dragUpdateCallback }))
    this.getRootSprite().setBox(width, height)
  }

  /** The content is longer than the track. */
  get overflows(): boolean {
    return this.contentLength > 0
  }

  getScrollMode(): ScrollMode {
    return this.config.scrollMode
  }

  getScrollContainer(): ScrollContainer {
    return this.config.scrollContainer
  }

  /** By their object ids. A tile that is being dragged is still among them. */
  getScrollBarItemsMap(): Record<number, true> {
    return Object.fromEntries(this.scrollBarItems.map((item) => [item.getObjectId(), true]))
  }

  enabled(isEnabled: boolean): void {
    this.thumb.enabled(isEnabled)
  }

  isEnabled(): boolean {
    return this.thumb.isEnabled()
  }

  addGameObject(item: ScrollItem): void {
    this.scrollBarItems.push(item)
    this.getRootSprite().addChild(item.getRootSprite(), this.thumb.getRootSprite().element)
    this.thumb.bringToTop()
    this.updateGameObjects()
  }

  /** The others close up. */
  removeGameObject(item: GameObject): void {
    // Taken only out of the layout; its sprite is left where it is.
    this.scrollBarItems = this.scrollBarItems.filter((other) => other !== item)
    this.updateGameObjects()
  }

  /** What the keyboard meets next after an item that comes back: others may still be lifted. */
  getElementAfter(item: ScrollItem): Element {
    const later = this.scrollBarItems.slice(this.scrollBarItems.indexOf(item) + 1)
    // An item that isn't held is skipped, and after the last one the thumb comes next.
    return (later.find((other) => this.holds(other)) ?? this.thumb).getRootSprite().element
  }

  resizeScrollBarItems(): void {
    this.updateGameObjects()
  }

  /** Stretches the items across the list and puts them one after the other. */
  updateGameObjects(): void {
    const { pair } = this.axis
    const container = this.getScrollContainer()
    // Starting one gap below zero leaves gaps only between items: three of 50 with gaps of 10 make
    // 170. An empty list gives a negative total, which counts as fitting.
    const total = this.scrollBarItems.reduce(
      (sum, item) => sum + this.lengthOf(item) + CONTENT_SPACING,
      -CONTENT_SPACING,
    )
    // Must come before the breadth is read: a bar that appears or goes changes the content area.
    // It also clamps the scroll amount that the start below is counted from.
    this._updateContentLength(total)
    const [, breadth] = pair(container.getContentAreaWidth(), container.getContentAreaHeight())
    // Positions count from the track's centre. With a track of 300 scrolled by 40 the content
    // starts at -190, and a first item of 50 has its centre at -165.
    let start = -this.trackLength / 2 - this.currentScrollAmount
    for (const item of this.scrollBarItems) {
      const length = this.lengthOf(item)
      const [width, height] = pair(length, breadth)
      if (width !== item.getWidth() || height !== item.getHeight()) item.resize(width, height)
      // The items hang beside the track, on its negative side, so they move along when the
      // container shifts the track.
      if (this.holds(item)) item.setXY(...pair(start + length / 2, -THICKNESS / 2 - PADDING - breadth / 2))
      start += length + CONTENT_SPACING
    }
  }

  /** `elapsed` is the frame's length in milliseconds. */
  moveContentAutoScrollHitbox1(elapsed: number): void {
    this.scrollBy((-this.stage.grow(SPEED) * elapsed) / 1000)
  }

  moveContentAutoScrollHitbox2(elapsed: number): void {
    this.scrollBy((this.stage.grow(SPEED) * elapsed) / 1000)
  }

  /** Towards the end, as far as it goes. */
  scrollBy(distance: number): void {
    const { pair } = this.axis
    // Content of 500 on a track of 300 has a range of 200, so 100 more from 150 stops at 200. The
    // items then move by the 50 really gained, not by the 100 asked for.
    const amount = Math.max(0, Math.min(this.currentScrollAmount + distance, this.getRange()))
    const [right, down] = pair(this.currentScrollAmount - amount, 0)
    this.currentScrollAmount = amount
    for (const item of this.scrollBarItems) {
      if (this.holds(item)) item.setXY(item.getX() + right, item.getY() + down)
    }
    // Puts the thumb at the same share of its travel: 50 of 200, with a travel of 240, gives (0.25
    // - 0.5) * 240 = -60. The 1 avoids 0 / 0 when nothing can scroll.
    this.thumb.setXY(...pair((amount / (this.getRange() || 1) - 0.5) * this.getThumbTravel(), 0))
  }

  /** Scrolls just so far that something inside is seen whole. */
  scrollTo(inner: DisplayObject): void {
    const centre = this.axis.along(this.getRootSprite().toLocal(inner.toWorld()))
    const [length] = this.axis.pair(inner.width, inner.height)
    // How far its centre may be from the track's centre. On a track of 300, an object of 60 has
    // 120 to either side, so one at 150 scrolls by 30. One longer than the track has no room and
    // is centred.
    const room = Math.max(0, this.trackLength - length) / 2
    if (Math.abs(centre) > room) this.scrollBy(centre - Math.sign(centre) * room)
  }

  private _updateContentLength(length: number): void {
    // Content exactly as long as the track still fits. This is set first, since everything below
    // depends on it.
    this.contentLength = length > this.trackLength ? length : 0
    this.enabled(this.overflows)
    this.thumb.setVisible(this.overflows)
    this.track.setVisible(this.overflows)
    // Moves nothing in a list that kept its length, but pulls the amount back into range when the
    // content got shorter.
    this.scrollBy(0)
    this.getScrollContainer().autoHideScrollBarTrack()
  }

  private followThumb(): void {
    const travel = this.getThumbTravel()
    // The reverse of what scrollBy does: -60 of a travel of 240 is a share of 0.25, or 50 of a
    // range of 200. A thumb dragged past the end gives a share above 1, and scrollBy clamps it and
    // puts the thumb back.
    const share = travel > 0 ? this.axis.along(this.thumb.getRootSprite()) / travel + 0.5 : 0
    this.scrollBy(share * this.getRange() - this.currentScrollAmount)
  }

  private getRange(): number {
    return Math.max(0, this.contentLength - this.trackLength)
  }

  private getThumbTravel(): number {
    return Math.max(0, this.trackLength - this.lengthOf(this.thumb))
  }

  private lengthOf(object: GameObject): number {
    return this.axis.pair(object.getWidth(), object.getHeight())[0]
  }

  /** A lifted tile keeps its gap, but is not moved with the others. */
  private holds(item: GameObject): boolean {
    return item.getRootSprite().parent === this.getRootSprite()
  }
}
