import type { Size } from '#foundation/utils/geometry.ts'
import type { ThemeComponent } from '../engine/ThemeController.ts'
import type { DisplayObject } from '../kit/DisplayObject.ts'
import type { Picture } from '../kit/Picture.ts'
import { GAME_COMPONENTS } from './GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'

export interface SpriteMaker {
  create(): Picture
}

export interface SpriteConfig extends GameObjectConfig, Partial<Size> {
  /** A component of the theme. It wins over `sprite`. */
  spriteId?: ThemeComponent
  sprite?: SpriteMaker
}

const { DEFAULT_SIZE, DEFAULT_SPRITE_SIZE } = GAME_COMPONENTS.SPRITE.SIZE

/** Spread into a configuration for a picture at the size of its file. */
export const OWN_SIZE: Size = { width: DEFAULT_SPRITE_SIZE, height: DEFAULT_SPRITE_SIZE }

export class SpriteObject<Config extends SpriteConfig = SpriteConfig> extends GameObject<Config> {
  declare config: Config & Size
  declare private picture: Picture

  protected override _initializeConfig(config: Config): void {
    super._initializeConfig(config)
    if (!config.spriteId && !config.sprite) {
      throw new Error(
        'Config object is missing the property spriteId or sprite. One of these values is required. The property spriteId takes priority',
      )
    }
    config.width ??= DEFAULT_SIZE
    config.height ??= DEFAULT_SIZE
  }

  protected override _create(): void {
    super._create()
    const config: SpriteConfig & Size = this.config
    const maker = config.spriteId
      ? this.game.getThemeController().getThemeComponents()[config.spriteId]
      : config.sprite!
    this.picture = this.getRootSprite().addChild(maker.create())
    if (config.width === DEFAULT_SPRITE_SIZE) config.width = this.picture.source.width
    if (config.height === DEFAULT_SPRITE_SIZE) config.height = this.picture.source.height
    this.resize(config.width, config.height)
  }

  resize(width: number, height: number): void {
    this.getRootSprite().setBox(width, height)
    this.picture.resize(width, height)
  }

  /** Grows or shrinks it until it just fits the box. */
  resizeMaintainingAspectRatio(width: number, height: number): void {
    const scale = Math.min(width / this.getWidth(), height / this.getHeight())
    this.resize(this.getWidth() * scale, this.getHeight() * scale)
  }

  resizeByHeight(height: number, maximumWidth: number): void {
    this.resizeMaintainingAspectRatio(maximumWidth, height)
  }

  /** It moves and is tweened with the picture. */
  addChild(child: DisplayObject): void {
    this.addRootSpriteChild(child)
  }

  /** What screen readers call it. */
  getName(): string {
    return this.picture.element.getAttribute('aria-label') ?? ''
  }

  /** At the size at which this one was created. */
  clone(): SpriteObject {
    const { activityGame, spriteId, sprite, width, height } = this.config
    return new SpriteObject({ activityGame, spriteId, sprite, width, height })
  }
}
