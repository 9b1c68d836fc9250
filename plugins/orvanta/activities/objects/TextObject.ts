import { Text, type TextStyle } from '../kit/Text.ts'
import { fitFontSize } from './fitFontSize.ts'
import { FONTS } from './GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'

export interface TextConfig extends GameObjectConfig {
  text: string
  size?: number
  color?: string
}

/** A bold text, as large as its lines. */
export class TextObject extends GameObject<TextConfig> {
  declare private lines: Text

  protected override _create(): void {
    super._create()
    const { text = '', size = this.stage.grow(FONTS.SIZE.DEFAULT), color = FONTS.COLORS.DEFAULT } = this.config
    this.lines = this.getRootSprite().addChild(new Text(this.stage, { text, size, color, alignment: 'center' }))
  }

  setText(text: string): void {
    this.config.text = text
    this.lines.restyle({ text })
  }

  setFontColor(color: string): void {
    this.lines.restyle({ color })
  }

  setFontSize(size: number): void {
    this.lines.restyle({ size })
  }

  /** The largest size at which it fits the box. `limit` is meant for a stage of 800 by 600, and grows with it. */
  setFontSizeDynamic(width: number, height: number, limit: number = FONTS.SIZE.MAX): void {
    const { stage } = this
    const { text, wrapWidth } = this.lines.style
    const sizes = { min: stage.grow(FONTS.SIZE.MIN), max: stage.grow(limit) }
    this.setFontSize(fitFontSize({ text, wrapWidth, box: { width, height }, ...sizes }, stage.surroundings.measureText))
  }

  /** How high it is in lines of that width, at the smallest size that is well read. */
  getLeastHeight(wrapWidth: number): number {
    const { stage } = this
    return stage.surroundings.measureText({ text: this.config.text, size: stage.grow(FONTS.SIZE.MIN), wrapWidth })
      .height
  }

  /** At whole pixels, as texts are measured: a word that was a fraction too wide would be broken. */
  wordWrap(width: number): void {
    this.lines.restyle({ wrapWidth: Math.floor(width) })
  }

  /** Wraps it at the box's width, and gives it the largest size that fits. */
  fitInto(width: number, height: number, limit?: number): void {
    this.lines.style.wrapWidth = Math.floor(width)
    this.setFontSizeDynamic(width, height, limit)
  }

  setTextAlignment(alignment: TextStyle['alignment']): void {
    this.lines.restyle({ alignment })
  }

  useTextOutline(isOutlined: boolean): void {
    this.lines.restyle({ outlineColor: isOutlined ? FONTS.COLORS.OUTLINE : undefined })
  }

  strikeThrough(isStruck: boolean): void {
    this.lines.restyle({ isStruck })
  }

  /** As this one was configured. */
  clone(): TextObject {
    return new TextObject({ ...this.config })
  }
}
