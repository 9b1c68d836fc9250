/*
 * Lets a tile be moved to a drop container by pointer or keyboard. Lifting by pointer notes the
 * tile's home and moves it to the stage's air layer; a keyboard lift leaves it at home until a
 * place is chosen. Both then meet in _checkDropContainers(), which either settles the tile in a
 * container or sends it home. The noted home is needed for both outcomes, so leaveHome() must have
 * run before them.
 */
import type { ActivityGame } from '../engine/ActivityGame.ts'
import type { DisplayObject, Point } from '../kit/DisplayObject.ts'
import { carryByKeyboard } from './carryByKeyboard.ts'
import type { DropContainer } from './DropContainer.ts'
import { GAME_COMPONENTS } from './GAME_COMPONENTS.ts'
import { GameTile, type TileConfig } from './GameTile.ts'
import type { ScrollBarTrack } from './scrolling/ScrollBarTrack.ts'

/** Where a lifted tile came from. */
interface Home {
  parent: DisplayObject
  position: Point
  /** What the keyboard met after it there. */
  follower: Element | null
  list?: ScrollBarTrack
}

const { PICKED_UP } = GAME_COMPONENTS.GAME_TILE.SIZE.TWEENS
const PICK_UP_DURATION = 50
const SETTLE_DURATION = 140
const RETURN_DURATION = 300

/**
 * Held weakly by game, so that the set can go when the game does.
 */
const draggedTiles = new WeakMap<ActivityGame, Set<DraggableTile>>()

/** A tile that is dragged, or carried by keyboard, to one of the places that it is assigned. */
export class DraggableTile<Config extends TileConfig = TileConfig> extends GameTile<Config> {
  /** In the order in which they are tried. */
  declare assignedDropContainers: DropContainer[]
  /**
   * True from a press that was accepted until its release or cancel; moves and releases outside
   * that time do nothing to the tile.
   */
  declare startedDrag: boolean
  /** Where the pointer stands that drags it, or last stood. */
  declare pointer: Point
  declare protected pointerDeltaX: number
  declare protected pointerDeltaY: number
  declare private home: Home

  /** Each by a hand of its own. */
  static getDraggedTiles(game: ActivityGame): Set<DraggableTile> {
    const tiles = draggedTiles.get(game) ?? new Set()
    draggedTiles.set(game, tiles)
    return tiles
  }

  protected override _initializeObjectProperties(): void {
    super._initializeObjectProperties()
    this.assignedDropContainers = []
    this.startedDrag = false
    this.pointerDeltaX = 0
    this.pointerDeltaY = 0
  }

  protected override _create(): void {
    super._create()
    this.getRootSprite().makeButton(
      {
        onPress: (pointer) => this._onDragStart(pointer),
        onDrag: (pointer) => this._onDragUpdate(pointer),
        onRelease: (pointer) => this._onDragStop(pointer),
        onCancel: () => this._onDragCancel(),
        onActivate: () => this._onKeyboardLift(),
        onKey: (event) => this._onKey(event),
      },
      this.getName(),
    )
  }

  assignDropContainer(dropContainer: DropContainer): void {
    this.assignedDropContainers.push(dropContainer)
  }

  enabled(isEnabled: boolean): void {
    this.getRootSprite().inputEnabled = isEnabled
  }

  increaseCorrectScore(): void {
    this.game.getScoreController().onCorrectAnswer()
  }

  increaseIncorrectScore(): void {
    this.game.getScoreController().onIncorrectAnswer()
  }

  protected _onDragStart(pointer: Point): void {
    // A press where the tile isn't shown leaves startedDrag false, so the drag and release that
    // follow it are ignored.
    if (!this.getRootSprite().isShownAt(pointer)) return
    this.startedDrag = true
    this.pointer = pointer
    DraggableTile.getDraggedTiles(this.game).add(this)
    this.pickUp()
    this.leaveHome()
    // Taken after leaveHome(), since the tile has a new parent by then and will be moved within
    // that. With the tile at x = 300 and the pointer at 310 this is -10, so a pointer at 400 puts
    // the tile at 390 and it doesn't jump to the pointer.
    this.pointerDeltaX = this.getX() - pointer.x
    this.pointerDeltaY = this.getY() - pointer.y
  }

  protected _onDragUpdate(pointer: Point): void {
    this.pointer = pointer
    if (this.startedDrag) this.setXY(pointer.x + this.pointerDeltaX, pointer.y + this.pointerDeltaY)
  }

  protected _onDragStop(pointer: Point): void {
    // The check makes a drag end once, and keeps a press that was refused from reaching code that
    // needs `home`.
    if (this.endDrag()) this._checkDropContainers(pointer)
  }

  protected _onDragCancel(): void {
    if (this.endDrag()) this.returnHome()
  }

  /** Every free place is offered, not only the right ones. */
  protected _onKeyboardLift(): void {
    const root = this.getRootSprite()
    const targets = this.game.dropContainers.filter((one) => !one.getIsFilled() && one.getRootSprite().isReachable)
    // With nowhere to go the tile isn't lifted at all.
    if (targets.length === 0) return
    // Ends a carrying that is still under way before this one begins.
    this.stage.input.onInterrupt?.()
    this.pickUp()
    carryByKeyboard(root, this.getName(), targets, {
      onDrop: (target) => {
        const dropPoint = target.getRootSprite().toWorld()
        // The tile leaves home only now, so putting it back needs no way home, just its old size.
        this.leaveHome()
        this.setXY(dropPoint.x, dropPoint.y)
        // The same check as after a drag, so a wrong place chosen by keyboard has the same result
        // as one hit by pointer.
        this._checkDropContainers(dropPoint)
        this.stage.recoverFocus()
      },
      onPutBack: () => this.growBy(0, 0),
    })
  }

  /** For a tile with keys of its own: true when it has taken this one. */
  protected _onKey(_event: KeyboardEvent): boolean {
    return false
  }

  protected _checkDropContainers(dropPoint: Point): void {
    // The place must be free as well as hit; where several fit, the first one assigned takes the
    // tile.
    const taker = this.assignedDropContainers.find((one) => !one.getIsFilled() && one.isHitAt(dropPoint))
    if (taker) this._onDropContainerSuccess(taker)
    else if (this.assignedDropContainers.length > 0) this._onDropContainerFailure(dropPoint)
    else this.returnHome()
  }

  protected _onDropContainerSuccess(dropContainer: DropContainer): void {
    const rootSprite = this.getRootSprite()
    rootSprite.stopListening()
    this.home.list?.removeGameObject(this)
    dropContainer.fill(this)
    dropContainer.getRootSprite().reveal()
    this.growBy(0, 0)
    this.game
      .getTweenController()
      .tweenBasicMove({ rootSprite, targetX: 0, targetY: 0, duration: SETTLE_DURATION })
      .start()
    // Counted at once, while the tile is still settling; a wrong answer is counted after the tile
    // has come home.
    this.increaseCorrectScore()
  }

  protected _onDropContainerFailure(dropPoint: Point): void {
    this.returnHome(() => this._onFailureTweenComplete(dropPoint))
  }

  /** Dropping a tile back on its own list costs nothing. */
  protected _onFailureTweenComplete({ x, y }: Point): void {
    // The point is that of the drop, handed on through the tween, since the tile itself is home by
    // now. A tile that came from no list always counts as wrong here.
    if (!this.home.list?.getScrollContainer().getBoundingBox().containsPoint(x, y)) this.increaseIncorrectScore()
  }

  protected pickUp(): void {
    this.game.getSoundController().playMouseClick()
    this.growBy(PICKED_UP.WIDTH, PICKED_UP.HEIGHT)
  }

  private leaveHome(): void {
    const root = this.getRootSprite()
    const holder = this.getRootSpriteParent()
    // ScrollBarTrack is imported as a type only, so a list is known by its instance name, and the
    // cast below rests on that.
    const isListed = holder?.getInstanceName() === GAME_COMPONENTS.SCROLL_BAR_TRACK.INSTANCE_NAME
    const list = isListed ? (holder.getInstance() as ScrollBarTrack) : undefined
    // Noted before adopt(), which changes the parent and with it the position and the neighbours.
    this.home = {
      parent: root.parent!,
      position: { x: root.x, y: root.y },
      follower: root.element.nextElementSibling,
      list,
    }
    list?.enabled(false)
    this.stage.air.adopt(root)
  }

  private endDrag(): boolean {
    const wasDragged = this.startedDrag
    this.startedDrag = false
    DraggableTile.getDraggedTiles(this.game).delete(this)
    return wasDragged
  }

  private returnHome(onArrival?: () => void): void {
    const { parent, position, follower, list } = this.home
    const rootSprite = this.getRootSprite()
    // The tile flies in the air layer, so its old position is turned from its parent's terms into
    // the world's. In an unscaled parent at x = 200, a home at 30 gives 230.
    const { x: targetX, y: targetY } = parent.toWorld(position)
    // Out of reach during the flight: lifting it now would note a point in mid-air as its home.
    this.enabled(false)
    this.growBy(0, 0)
    const way = this.game
      .getTweenController()
      .tweenBasicMove({ rootSprite, targetX, targetY, duration: RETURN_DURATION })
    way.start().onComplete.add(() => {
      // Back from world terms to those of the parent that it joins in the next step.
      rootSprite.setXY(position.x, position.y)
      // A list is asked who follows now, as its order may have changed; elsewhere the follower
      // noted at the start keeps the keyboard's order.
      parent.addChild(rootSprite, list?.getElementAfter(this) ?? follower)
      // The list may have closed up or scrolled meanwhile.
      list?.updateGameObjects()
      this.enabled(true)
      onArrival?.()
    })
  }

  /**
   * Shares to add to the tile's own size: 0.1 makes it a tenth larger, and 0 for both brings it
   * back.
   */
  protected growBy(wider: number, higher: number): void {
    this.game.getTweenController().tweenGrowShrink({
      rootSprite: this.getRootSprite(),
      targetWidth: this.getWidth() * (1 + wider),
      targetHeight: this.getHeight() * (1 + higher),
      duration: PICK_UP_DURATION,
      autoStart: true,
    })
  }
}
