/*
 * Gives a game object a box whose size comes from its config instead of from its content. The root
 * sprite's box and the bounding box are set together, at creation and at each resize, so that they
 * agree. Objects added are placed in it and listed in the order of adding.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'
import { requireConfig } from './requireConfig.ts'

export interface ContainerConfig extends GameObjectConfig, Size {}

/** An unseen box of a fixed size that holds other objects. */
export class ContainerObject<Config extends ContainerConfig = ContainerConfig> extends GameObject<Config> {
  declare private gameObjects: GameObject[]

  protected override _initializeConfig(config: Config): void {
    super._initializeConfig(config)
    requireConfig<Size>(config, 'width', 'height')
  }

  protected override _create(): void {
    super._create()
    this.gameObjects = []
    // A subclass's `resize` lays out children that aren't there yet.
    this.setOwnSize(this.config.width, this.config.height)
  }

  addGameObject(gameObject: GameObject): void {
    this.gameObjects.push(this.place(gameObject))
  }

  getContainerGameObjects(): GameObject[] {
    // The list itself, not a copy: an object pushed onto it from outside would not be placed on
    // the stage.
    return this.gameObjects
  }

  /**
   * Changes the box alone; what it holds is neither moved nor scaled.
   */
  resize(width: number, height: number): void {
    this.setOwnSize(width, height)
  }

  private setOwnSize(width: number, height: number): void {
    this.getRootSprite().setBox(width, height)
    this.resizeBoundingBox(width, height)
  }
}
