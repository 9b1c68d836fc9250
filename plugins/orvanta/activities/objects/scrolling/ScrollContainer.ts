/*
 * Draws a clipped panel around a ScrollBarTrack and feeds it the input that scrolls it. The track
 * owns the items and the scroll amount; the container works out how much room they get and where
 * the bar stands. Wheel, keys and drags go through listen, while a tile held over one of the two
 * end bands scrolls the list frame by frame through autoScroll. The bands are in world coordinates
 * and are worked out anew while a foreign tile is dragged.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import type { ThemeComponent } from '../../engine/ThemeController.ts'
import { DraggableTile } from '../DraggableTile.ts'
import { GAME_COMPONENTS, type ScrollMode } from '../GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from '../GameObject.ts'
import { GameRectangle } from '../geometry/GameRectangle.ts'
import { SpriteObject } from '../SpriteObject.ts'
import { getScrollAxis } from './ScrollAxis.ts'
import { ScrollBarTrack, type ScrollItem } from './ScrollBarTrack.ts'

export interface ScrollConfig extends GameObjectConfig, Partial<Size> {
  spriteId?: ThemeComponent
  scrollMode?: ScrollMode
}

const { INNER_PADDING, AUTO_SCROLL } = GAME_COMPONENTS.SCROLL_CONTAINER
const { THICKNESS, PADDING, CONTENT_SPACING } = GAME_COMPONENTS.SCROLL_BAR_TRACK
/**
 * Positive steps lead towards the end. All four arrows work in either scroll mode.
 */
const KEY_STEPS: Record<string, number> = { ArrowDown: 60, ArrowRight: 60, ArrowUp: -60, ArrowLeft: -60 }

/** A list on a panel. It scrolls by its thumb, a finger, the wheel, arrow keys, the focus, and under a dragged tile. */
export class ScrollContainer<Config extends ScrollConfig = ScrollConfig> extends GameObject<Config> {
  declare config: Config & Size & { scrollMode: ScrollMode }
  /** The bands across the list's start and end, in the world. */
  declare autoScrollHitboxes: [GameRectangle, GameRectangle]
  declare private scrollBarTrack: ScrollBarTrack

  protected override _initializeConfig(config: Config): void {
    super._initializeConfig(config)
    config.spriteId ??= 'CONTENT_BACKGROUND'
    config.width ??= 200
    config.height ??= 200
    config.scrollMode ??= 'VERTICAL'
  }

  protected override _create(): void {
    super._create()
    const { activityGame, spriteId, width, height, scrollMode } = this.config
    const root = this.getRootSprite()
    root.setBox(width, height)
    // Also hides the bar while it stands beyond the edge.
    root.clips = true
    this.place(new SpriteObject({ activityGame, spriteId, width, height }))
    this.scrollBarTrack = this.place(
      new ScrollBarTrack({ activityGame, width, height, scrollMode, scrollContainer: this }),
    )
    // Only now, as it calls back into autoHideScrollBarTrack, which needs the scrollBarTrack field
    // to be set.
    this.scrollBarTrack.updateGameObjects()
    this._positionAutoScrollHitboxes()
    this.listen()
    activityGame.addGameUpdateMethod((elapsed) => this.autoScroll(elapsed))
  }

  addGameObject(item: ScrollItem): void {
    this.scrollBarTrack.addGameObject(item)
  }

  getScrollBarTrack(): ScrollBarTrack {
    return this.scrollBarTrack
  }

  getContentAreaWidth(): number {
    // The bar takes breadth only: a vertical one narrows the area, a horizontal one lowers it.
    return this.config.width - 2 * PADDING - this.getBarRoom('VERTICAL')
  }

  getContentAreaHeight(): number {
    return this.config.height - 2 * PADDING - this.getBarRoom('HORIZONTAL')
  }

  /** The breadth that its items have once there are enough of them to scroll. */
  getRoomBesideBar(): number {
    // Counts the bar whether or not it shows, so sizes chosen by it don't depend on the present
    // number of items.
    const { width, height, scrollMode } = this.config
    return (scrollMode === 'VERTICAL' ? width : height) - 2 * PADDING - THICKNESS - INNER_PADDING
  }

  /** How long each of so many items may be for all of them to be in sight. */
  getLengthOfEach(count: number): number {
    const { width, height, scrollMode } = this.config
    const length = (scrollMode === 'VERTICAL' ? height : width) - 2 * PADDING
    // One gap is added because n items have n - 1 gaps. For a length of 300, gaps of 10 and 4
    // items: 310 / 4 is rounded down to 77, less 10 is 67, and 4 * 67 + 30 = 298 fits. A count of
    // 0 gives Infinity.
    return Math.floor((length + CONTENT_SPACING) / count) - CONTENT_SPACING
  }

  /** A bar that isn't needed stands just beyond the edge. */
  autoHideScrollBarTrack(): void {
    const { width, height, scrollMode } = this.config
    const { pair } = getScrollAxis(scrollMode)
    const [, breadth] = pair(width, height)
    // Without bar room the track's inner side lies right on the panel's edge. With it, the track
    // moves in by its thickness and INNER_PADDING, which leaves that padding between bar and edge.
    this.scrollBarTrack.setXY(...pair(0, breadth / 2 + THICKNESS / 2 - this.getBarRoom(scrollMode)))
  }

  /** For a list whose centre is at this point of the world. */
  setAutoScrollHitboxesXY(x: number, y: number): void {
    const { width, height, scrollMode } = this.config
    const { pair } = getScrollAxis(scrollMode)
    const { VERTICAL, HORIZONTAL } = AUTO_SCROLL.HIT_BOXES.SIZE
    const [length, breadth] = pair(width, height)
    const [boxWidth, boxHeight] = pair(
      length * (scrollMode === 'VERTICAL' ? VERTICAL.HEIGHT : HORIZONTAL.WIDTH),
      breadth,
    )
    // Centred on the edge, so half of a band lies outside the list and a tile held a little beyond
    // it still scrolls.
    const onEdge = (side: number) => {
      const [right, down] = pair((side * length) / 2, 0)
      return new GameRectangle(x + right - boxWidth / 2, y + down - boxHeight / 2, boxWidth, boxHeight)
    }
    this.autoScrollHitboxes = [onEdge(-1), onEdge(1)]
  }

  _positionAutoScrollHitboxes(): void {
    this.setAutoScrollHitboxesXY(this.getWorldX(), this.getWorldY())
  }

  private getBarRoom(mode: ScrollMode): number {
    return mode === this.config.scrollMode && this.scrollBarTrack.overflows ? THICKNESS + INNER_PADDING : 0
  }

  private listen(): void {
    const track = this.scrollBarTrack
    const { along } = getScrollAxis(this.config.scrollMode)
    // True only if the list overflows and a distance was given. A key without a step gives
    // undefined, which scrolls nothing and returns false.
    const scrollBy = (distance?: number) => {
      if (distance) track.scrollBy(distance)
      return track.overflows && distance !== undefined
    }
    let grip = 0
    this.getRootSprite().onReveal = (inner) => track.scrollTo(inner)
    this.getRootSprite().listen({
      onPress: (pointer) => {
        grip = along(pointer)
      },
      onDrag: (pointer) => {
        // Content follows the finger: from 100 to 80 scrolls 20 towards the end. The grip is
        // renewed after each move, so only the new part counts next time.
        scrollBy(grip - along(pointer))
        grip = along(pointer)
      },
      onWheel: scrollBy,
      onKey: ({ key }) => scrollBy(KEY_STEPS[key]),
    })
  }

  private autoScroll(elapsed: number): void {
    // A tile lifted from this list still counts as its own, so it doesn't set the list moving.
    const own = this.scrollBarTrack.getScrollBarItemsMap()
    const pointers = [...DraggableTile.getDraggedTiles(this.game)]
      .filter((tile) => !own[tile.getObjectId()])
      .map(({ pointer }) => pointer)
    if (pointers.length === 0) return
    // Whatever holds the list may have moved it.
    this._positionAutoScrollHitboxes()
    // Where the bands overlap in a short list, the start wins.
    const [isAtStart, isAtEnd] = this.autoScrollHitboxes.map((box) =>
      pointers.some(({ x, y }) => box.containsPoint(x, y)),
    )
    if (isAtStart) this.scrollBarTrack.moveContentAutoScrollHitbox1(elapsed)
    else if (isAtEnd) this.scrollBarTrack.moveContentAutoScrollHitbox2(elapsed)
  }
}
