/*
 * Draws one cell of the board: a ground, a highlight that starts hidden, and a small number if a
 * word begins there. The board switches the highlight as words are selected and calls showLetter
 * once a word through the cell is solved. Presses are only reported through onPress.
 */
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { FONTS } from '../../objects/GAME_COMPONENTS.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'

export interface CrosswordTileConfig extends ContainerConfig {
  letter: string
  /** Where a word begins. */
  number?: number
  /** The number stands in the corner at which the words begin. */
  isRightToLeft: boolean
  onPress(): void
}

const LETTER_SIZE = 0.56
const NUMBER_SIZE = { SHARE: 0.3, LEAST: 12 }

/** A cell. Its letter isn't on the stage until one of its words is solved. */
export class CrosswordTile extends ContainerObject<CrosswordTileConfig> {
  declare private highlight: SpriteObject
  /**
   * Undefined, and so false, until showLetter sets it.
   */
  declare private isSolved: boolean

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, number, isRightToLeft, onPress } = this.config
    this.place(new SpriteObject({ activityGame, spriteId: 'CROSSWORD_CELL', width, height }))
    this.highlight = this.place(new SpriteObject({ activityGame, spriteId: 'CROSSWORD_CELL_SELECTED', width, height }))
    if (number) {
      // A tile 64 high gets a number of 19, but at 27 the share would be only 8, so the least size
      // applies.
      const size = Math.max(Math.round(height * NUMBER_SIZE.SHARE), this.stage.grow(NUMBER_SIZE.LEAST))
      const text = new TextObject({ activityGame, text: String(number), size })
      const x = (width - text.getWidth()) / 2 - width * 0.06
      this.place(text, isRightToLeft ? x : -x, (text.getHeight() - height) / 2)
    }
    this.highlightTile(false)
    const root = this.getRootSprite()
    root.listen({ onRelease: (pointer) => root.covers(pointer) && onPress() })
    root.element.style.cursor = 'pointer'
  }

  highlightTile(isHighlighted = true): void {
    this.highlight.setVisible(isHighlighted)
  }

  showLetter(): void {
    // A crossing cell is asked once for each of its two words, and a second letter must not be
    // placed on the first.
    if (this.isSolved) return
    const { activityGame, width, height, letter } = this.config
    const color = activityGame.getThemeController().getSecondaryColor()
    const text = this.place(new TextObject({ activityGame, text: letter, color }), 0, height * 0.08)
    text.setFontSizeDynamic(width * 0.8, height * LETTER_SIZE * 1.3, FONTS.SIZE.OVERRIDE_MAX_PROMPTS)
    this.isSolved = true
  }
}
