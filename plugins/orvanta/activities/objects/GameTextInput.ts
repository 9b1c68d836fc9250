import { lang } from '#foundation/locale/lang.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { Input } from '../kit/Input.ts'
import { FONTS } from './GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'

export interface TextInputConfig extends GameObjectConfig, Partial<Size> {
  name: string
  placeHolderText?: string
  borderColor?: string
  cursorColor?: string
  borderRadius?: number
  padding?: number
  fontWeight?: string
  fontSize?: number
  /** The font's size as a share of the height. It wins over `fontSize`. */
  fontPercentage?: number
  onEnter?(): void
}

/** A field for one line. Its padding lies around its size. */
export class GameTextInput extends GameObject<TextInputConfig> {
  declare private input: Input

  protected override _create(): void {
    super._create()
    const { name, placeHolderText = lang.activity.player.textInputPlaceholder, onEnter } = this.config
    const { width = 160, height = 18, padding = 5, borderRadius = 5, fontWeight = 'normal' } = this.config
    const { borderColor = '#5b656e', cursorColor = '#000000', fontSize = FONTS.SIZE.MIN, fontPercentage } = this.config
    this.input = new Input(this.stage, {
      name,
      placeholder: placeHolderText,
      width: width + 2 * padding,
      height: height + 2 * padding,
      fontSize: fontPercentage ? Math.min(height * fontPercentage, this.stage.grow(FONTS.SIZE.MAX)) : fontSize,
      style: {
        borderColor,
        caretColor: cursorColor,
        borderRadius: `${borderRadius}px`,
        padding: `0 ${padding}px`,
        fontWeight,
      },
    })
    this.getRootSprite().setBox(width, height)
    this.getRootSprite()
      .addChild(this.input)
      .listen({
        onKey: ({ key, repeat }) => {
          if (key === 'Enter' && !repeat) onEnter?.()
          return key === 'Enter'
        },
      })
  }

  getText(): string {
    return this.input.field.value
  }

  /** The empty text brings the placeholder back. */
  setText(text: string): void {
    this.input.field.value = text
  }

  /** What screen readers say after its name, and at once to whoever is writing in it. */
  setDescription(description: string): void {
    const { field } = this.input
    field.setAttribute('aria-description', description)
    if (document.activeElement === field) this.stage.announce(description)
  }

  focus(): void {
    this.input.focus()
  }
}
