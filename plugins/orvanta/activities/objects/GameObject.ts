import type { ActivityGame } from '../engine/ActivityGame.ts'
import type { DisplayObject } from '../kit/DisplayObject.ts'
import type { Stage } from '../kit/Stage.ts'
import { GamePoint } from './geometry/GamePoint.ts'
import { GameRectangle } from './geometry/GameRectangle.ts'
import { RootSprite } from './RootSprite.ts'
import { requireConfig } from './requireConfig.ts'

export interface GameObjectConfig {
  activityGame: ActivityGame
  /** Called for an object that is registered with the game. */
  onEnterStartGameCallback?: () => void
}

let objectCount = 0

/**
 * The base of all that a game shows. Everything is placed by its centre, and stands in the world at first.
 * The three steps of building run inside this constructor, before a subclass's field initialisers, which would undo them:
 * a subclass writes `declare field: Type`, and sets the field in one of the steps.
 */
export class GameObject<Config extends GameObjectConfig = GameObjectConfig> {
  declare config: Config
  private readonly rootSprite: RootSprite
  private readonly objectId = ++objectCount
  private readonly boundingBoxOffset = new GamePoint()
  private boundingBox?: GameRectangle

  constructor(config: Config) {
    this._initializeConfig(config)
    this.rootSprite = new RootSprite(this.stage, this)
    this._initializeObjectProperties()
    this._create()
  }

  protected get game(): ActivityGame {
    return this.config.activityGame
  }

  protected get stage(): Stage {
    return this.game.getEngineGame()
  }

  /** Checks the configuration and fills in its defaults. */
  protected _initializeConfig(config: Config): void {
    requireConfig<GameObjectConfig>(config, 'activityGame')
    this.config = config
  }

  protected _initializeObjectProperties(): void {}

  protected _create(): void {
    this.stage.world.addChild(this.rootSprite)
  }

  getObjectId(): number {
    return this.objectId
  }

  getRootSprite(): RootSprite {
    return this.rootSprite
  }

  /** The root of the game object that holds this one; nothing while it stands in the world. */
  getRootSpriteParent(): RootSprite | undefined {
    return this.rootSprite.lineage.slice(1).find((outer) => outer instanceof RootSprite)
  }

  addRootSpriteChild(child: DisplayObject): void {
    this.rootSprite.addChild(child)
  }

  /** Puts another object on top of what this one holds. */
  place<Child extends GameObject>(child: Child, x = 0, y = 0): Child {
    this.rootSprite.addChild(child.rootSprite).setXY(x, y)
    return child
  }

  setInstanceName(name: string): void {
    this.rootSprite.instanceName = name
  }

  getX(): number {
    return this.rootSprite.x
  }

  getY(): number {
    return this.rootSprite.y
  }

  getWorldX(): number {
    return this.rootSprite.toWorld().x
  }

  getWorldY(): number {
    return this.rootSprite.toWorld().y
  }

  setXY(x: number, y: number): void {
    this.rootSprite.setXY(x, y)
  }

  setX(x: number): void {
    this.setXY(x, this.getY())
  }

  setY(y: number): void {
    this.setXY(this.getX(), y)
  }

  moveX(distance: number): void {
    this.setX(this.getX() + distance)
  }

  moveY(distance: number): void {
    this.setY(this.getY() + distance)
  }

  /** Whatever a tween has scaled it to. */
  getWidth(): number {
    return this.rootSprite.naturalWidth
  }

  getHeight(): number {
    return this.rootSprite.naturalHeight
  }

  setVisible(isVisible: boolean): void {
    this.rootSprite.visible = isVisible
  }

  bringToTop(): void {
    this.rootSprite.bringToTop()
  }

  /** It keeps its place on the screen. */
  addToWorld(): void {
    this.stage.world.adopt(this.rootSprite)
  }

  setBoundingBox(rectangle: GameRectangle): void {
    this.boundingBox = rectangle
  }

  resizeBoundingBox(width: number, height: number): void {
    this.boundingBox ??= new GameRectangle()
    this.boundingBox.setWidthHeight(width, height)
  }

  setBoundingBoxOffsetXY(x: number, y: number): void {
    this.boundingBoxOffset.setXY(x, y)
  }

  /** Where it is in the world at this moment. Without a box of its own it is as large as it looks. */
  getBoundingBox(): GameRectangle {
    const { width = this.getWidth(), height = this.getHeight() } = this.boundingBox ?? {}
    const { x, y } = this.boundingBoxOffset
    const start = this.rootSprite.toWorld({ x: x - width / 2, y: y - height / 2 })
    const end = this.rootSprite.toWorld({ x: x + width / 2, y: y + height / 2 })
    return new GameRectangle(start.x, start.y, end.x - start.x, end.y - start.y)
  }
}
