/*
 * Shows one numbered clue as a pressable row, with a highlight sprite laid over the ground and the
 * text above both. The row is sized once its text is wrapped, through the same resize that later
 * callers use. Afterwards the game switches the highlight with setSelected and closes the row for
 * good with markAsSolved.
 */
import { lang } from '#foundation/locale/lang.ts'
import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { FONTS } from '../../objects/GAME_COMPONENTS.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'

export interface CrosswordClueConfig extends ContainerConfig {
  number: number
  clue: string
  onPress(): void
}

const PADDING = 8
const FONT_SIZE = 16

/** A clue in the list: a button that is as high as its text needs, and at least as its configuration says. */
export class CrosswordClue extends ContainerObject<CrosswordClueConfig> {
  declare private text: TextObject
  declare private ground: SpriteObject
  declare private highlight: SpriteObject

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, number, clue, onPress } = this.config
    const root = this.getRootSprite()
    const text = stringFormat(lang.activity.player.games.crossword.clue, number, clue)
    this.ground = this.place(new SpriteObject({ activityGame, spriteId: 'CROSSWORD_CELL' }))
    this.highlight = this.place(new SpriteObject({ activityGame, spriteId: 'CROSSWORD_CELL_SELECTED' }))
    this.text = this.place(new TextObject({ activityGame, text, size: this.stage.grow(FONT_SIZE) }))
    this.text.setTextAlignment(FONTS.ALIGNMENT.LEFT)
    this.text.wordWrap(width - 2 * PADDING)
    // The height can only be read after wordWrap. A text 60 high in a row of at least 44 gives 68,
    // while a single short line keeps the 44.
    this.resize(width, Math.max(height, this.text.getHeight() + PADDING))
    // A release counts only while the pointer is still on the row, so sliding off cancels the
    // press.
    root.makeButton({ onRelease: (pointer) => root.covers(pointer) && onPress(), onActivate: onPress })
  }

  override resize(width: number, height: number): void {
    super.resize(width, height)
    for (const sprite of [this.ground, this.highlight]) sprite.resize(width, height)
    const side = readsFromRight(this.config.clue) ? 1 : -1
    // Moves the text from the centre to the side where reading starts: in a row 200 wide, a text
    // of 120 goes 40 - 8 = 32 aside, which leaves PADDING at the edge.
    this.text.setX(side * ((width - this.text.getWidth()) / 2 - PADDING))
  }

  setSelected(isSelected: boolean): void {
    this.highlight.setVisible(isSelected)
    this.getRootSprite().setAttribute('aria-current', isSelected ? 'true' : undefined)
  }

  markAsSolved(word: string): void {
    const { number, clue } = this.config
    this.text.strikeThrough(true)
    this.getRootSprite().inputEnabled = false
    this.getRootSprite().describe(
      'button',
      stringFormat(lang.activity.player.games.crossword.solvedClue, number, clue, word),
    )
  }
}
