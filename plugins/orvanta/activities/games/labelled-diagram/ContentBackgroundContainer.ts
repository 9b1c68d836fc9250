/*
 * Draws a background sprite at the size of the panel and lays out what is added to it along one
 * axis. Each new object is set against the far edge of the one added before it, so the order of
 * adding is the order on the panel, and an object needs its final size before it is added.
 * Positions are measured from the panel's centre.
 */
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import type { GameObject } from '../../objects/GameObject.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'

export interface ContentBackgroundConfig extends ContainerConfig {
  contentSpacingMode?: 'VERTICAL' | 'HORIZONTAL' | 'CENTER'
  contentSpacing?: number
  innerPadding?: number
}

const CONTENT_SPACING = 10
const INNER_PADDING = 16

/** A panel that puts what it is given in its centre, or one after the other. */
export class ContentBackgroundContainer extends ContainerObject<ContentBackgroundConfig> {
  protected override _create(): void {
    super._create()
    const { activityGame, width, height } = this.config
    this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND', width, height }))
  }

  override addGameObject(gameObject: GameObject): void {
    const { contentSpacingMode, width, height } = this.config
    // Read before the super call, after which the new object would itself be the last.
    const last = this.getContainerGameObjects().at(-1)
    super.addGameObject(gameObject)
    if (contentSpacingMode === 'VERTICAL') {
      // With a height of 300, a padding of 16 and a spacing of 10, a first object 40 high has its
      // centre at -114, and the next one begins at -84.
      const top = last
        ? last.getY() + last.getHeight() / 2 + this.getContentSpacing()
        : this.getInnerPadding() - height / 2
      gameObject.setY(top + gameObject.getHeight() / 2)
    } else if (contentSpacingMode === 'HORIZONTAL') {
      const left = last ? last.getX() + last.getWidth() / 2 + this.getContentSpacing() : -width / 2
      gameObject.setX(left + gameObject.getWidth() / 2)
    }
  }

  getContentAreaWidth(): number {
    return this.config.width - 2 * this.getInnerPadding()
  }

  getContentAreaHeight(): number {
    return this.config.height - 2 * this.getInnerPadding()
  }

  getContentSpacing(): number {
    return this.config.contentSpacing ?? CONTENT_SPACING
  }

  getInnerPadding(): number {
    // A configured padding is taken as it stands; only the default grows with the stage.
    return this.config.innerPadding ?? this.stage.grow(INNER_PADDING)
  }
}
