/*
 * Builds a bar from a theme sprite at the container's full size and lays a white text over it. The
 * configuration must carry its text before anything is built.
 */
import { type ContainerConfig, ContainerObject } from './ContainerObject.ts'
import { FONTS, GAME_COMPONENTS } from './GAME_COMPONENTS.ts'
import { requireConfig } from './requireConfig.ts'
import { SpriteObject } from './SpriteObject.ts'
import { TextObject } from './TextObject.ts'

export interface TextContainerConfig extends ContainerConfig {
  text: string
}

/** A title bar. */
export class TextContainer extends ContainerObject<TextContainerConfig> {
  protected override _initializeConfig(config: TextContainerConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'text')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, text } = this.config
    const { INNER_PADDING } = GAME_COMPONENTS.TEXT_CONTAINER
    this.place(new SpriteObject({ activityGame, spriteId: 'TITLE_BAR', width, height }))
    const title = this.place(new TextObject({ activityGame, text, color: FONTS.COLORS.WHITE }))
    // Wraps a long text and shrinks it to fit. The padding comes off each dimension once, so it is
    // the total for two opposite sides.
    title.fitInto(width - INNER_PADDING, height - INNER_PADDING)
  }
}
