/*
 * Builds the crossword's entry panel: a heading at the top, the clue beneath it, and a text field
 * with a check button along the bottom. The game calls showClue for each newly selected word,
 * which replaces the clue between the fixed parts. Enter and the button both lead to
 * checkAnswerFunction, which hands the text to onCheck, and the game answers a wrong one with
 * refuse.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { Area } from '../../engine/buildLayout.ts'
import { type GameItem, nameOfItem } from '../../engine/GameContent.ts'
import { CluePanel } from '../../objects/CluePanel.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { GameTextInput } from '../../objects/GameTextInput.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'
import { TileButton } from '../../objects/TileButton.ts'

export interface AnswerInputConfig extends ContainerConfig, Area {
  /**
   * Gets the trimmed text, which is never empty.
   */
  onCheck(answer: string): void
}

const PADDING = 10
const HEADING_HEIGHT = 24
const FIELD = { HEIGHT: 44, PADDING: 8, FONT: 0.6 }
const BUTTON = { WIDTH: 0.32, FONT_SIZE: 14 }

/** The selected word's clue and length, with the field for its answer. */
export class CrosswordAnswerInput extends ContainerObject<AnswerInputConfig> {
  declare field: GameTextInput
  declare private heading: TextObject
  declare private cluePanel?: CluePanel

  protected override _create(): void {
    super._create()
    const { activityGame, width, height } = this.config
    const { stage } = this
    this.setXY(this.config.x, this.config.y)
    const color = activityGame.getThemeController().getSecondaryColor()
    const [inner, fieldHeight] = [width - 2 * PADDING, stage.grow(FIELD.HEIGHT)]
    // Positions count from the panel's centre. With a height of 200 and a field of 44, y is 78 -
    // 10 = 68, so the field spans 46 to 90 and ends 10 above the bottom edge at 100.
    const y = (height - fieldHeight) / 2 - PADDING
    const onClick = () => this.checkAnswerFunction()
    this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND_WHITE', width, height }))
    this.heading = new TextObject({ activityGame, text: '', color })
    this.place(this.heading, 0, PADDING + (stage.grow(HEADING_HEIGHT) - height) / 2)

    // Field and button share the inner width with a gap of half a PADDING: of 300, the button
    // takes 96 and the field 204 - 5 = 199.
    const fieldWidth = inner * (1 - BUTTON.WIDTH) - PADDING / 2
    this.field = new GameTextInput({
      activityGame,
      name: lang.activity.player.games.crossword.answer,
      width: fieldWidth - 2 * FIELD.PADDING,
      height: fieldHeight - 2 * FIELD.PADDING,
      padding: FIELD.PADDING,
      borderRadius: FIELD.PADDING,
      fontPercentage: FIELD.FONT,
      onEnter: onClick,
    })
    this.place(this.field, (fieldWidth - inner) / 2, y)
    const size = { width: inner * BUTTON.WIDTH, height: fieldHeight }
    const button = new TileButton({ activityGame, ...size, text: lang.activity.player.checkButton, onClick })
    button.getTextObject()?.setFontSizeDynamic(size.width - PADDING, size.height - PADDING, BUTTON.FONT_SIZE)
    this.place(button, (inner - size.width) / 2, y)
  }

  showClue(heading: string, clue: GameItem): void {
    const { activityGame, width, height } = this.config
    const [above, below] = [this.stage.grow(HEADING_HEIGHT), this.stage.grow(FIELD.HEIGHT)]
    this.heading.setText(heading)
    this.heading.fitInto(width - 2 * PADDING, above)
    // The panel of the word before has to go first, or the two clues would lie on each other.
    this.cluePanel?.getRootSprite().remove()
    const size = { width: width - PADDING, height: height - 2 * PADDING - above - below }
    this.cluePanel = this.place(new CluePanel({ activityGame, ...size, clue }), 0, (above - below) / 2)
    this.field.setDescription(`${heading}\n${nameOfItem(clue)}`)
  }

  /** An empty field counts nothing. */
  checkAnswerFunction(): void {
    const answer = this.field.getText().trim()
    if (answer) this.config.onCheck(answer)
    // Comes after onCheck, so typing can go on at once, even if the button was pressed or the
    // field now holds the next word's draft.
    this.field.focus()
  }

  /** The text stays, to be corrected. */
  refuse(): void {
    this.game.getTweenController().playRefusal(this.getRootSprite(), this.config.x)
  }
}
