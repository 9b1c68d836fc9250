/*
 * Keeps the order of one word's letters and checks it on demand. The places are fixed points,
 * worked out once, and the letters are dealt out to them anew whenever one is moved. Dragging and
 * arrow keys both end in moveLetter, which updates the order, the glides, the page's element order
 * and the announcement together. Checking compares the spelling with the right one, then either
 * refuses and leaves the letters movable, or locks them and reports the word as solved.
 */
import { lang } from '#foundation/locale/lang.ts'
import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import type { Point } from '../../kit/DisplayObject.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { createTick } from '../../objects/createTick.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { shuffleUnsolved } from '../../objects/shuffleUnsolved.ts'
import { TextObject } from '../../objects/TextObject.ts'
import { TileButton } from '../../objects/TileButton.ts'
import { JumbleLetter } from './JumbleLetter.ts'

export interface JumbleWordConfig extends ContainerConfig {
  /** The word's letters in capitals. */
  correctLetters: string[]
  onSolved(): void
}

const LETTER = { SMALLEST: 44, LARGEST: 84, SPACING: 4, PROPORTION: 1.2, FONT_SIZE: 48 }
const PADDING = 12
const BUTTON = { WIDTH: 200, HEIGHT: 56, DISTANCE: 32 }
const MAKING_WAY = 200

/** The letters of one word, shuffled, and the button that checks them. */
export class JumbleWordContainer extends ContainerObject<JumbleWordConfig> {
  /** As they stand. */
  declare private letters: JumbleLetter[]
  /**
   * In reading order, as points relative to the middle of the rack. A letter's startingPosition is
   * one of these very objects, so moveLetter can compare by identity.
   */
  declare private places: Point[]
  declare private rack: ContainerObject
  declare private checkButton: TileButton

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, correctLetters } = this.config
    const { stage } = this
    const letters = shuffleUnsolved(correctLetters, String, activityGame.random)
    const room = width - 2 * PADDING
    // First the fewest rows that hold letters of the smallest size, then the letters spread evenly
    // over them. If grow changes nothing, a width of 424 leaves a room of 400, which takes 8
    // letters in a row. Ten letters need 2 rows of 5, each letter gets min(80, 84) = 80 across and
    // 96 down, and its tile is 76 by 92.
    const rowCount = Math.ceil(letters.length / Math.floor(room / (stage.grow(LETTER.SMALLEST) + LETTER.SPACING)))
    const perRow = Math.ceil(letters.length / rowCount)
    const across = Math.min(room / perRow, stage.grow(LETTER.LARGEST))
    const down = across * LETTER.PROPORTION
    const size = { width: across - LETTER.SPACING, height: down - LETTER.SPACING }
    // Columns are centred: 5 in a row stand at -2 to 2 times the width. The factor is -1 for a
    // word read from the right, which puts its first letter at the right end.
    this.places = letters.map((_, index) => ({
      x: ((index % perRow) - (perRow - 1) / 2) * across * this.getStepOfKey('ArrowRight'),
      y: (Math.floor(index / perRow) - (rowCount - 1) / 2) * down,
    }))

    const button = { width: stage.grow(BUTTON.WIDTH), height: stage.grow(BUTTON.HEIGHT) }
    const distance = stage.grow(BUTTON.DISTANCE)
    this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND', width, height }))
    const rack = new ContainerObject({ activityGame, width: room, height: rowCount * down })
    // Rack and button are centred as a pair, each shifted by half of what the other takes up. With
    // a rack of 192, a button of 56 and a distance of 32, the rack goes up by 44 and the button
    // down by 112.
    this.rack = this.place(rack, 0, -(button.height + distance) / 2)
    this.letters = letters.map((letter, index) => {
      const textObject = new TextObject({ activityGame, text: letter })
      textObject.setFontSizeDynamic(size.width - 8, size.height - 12, LETTER.FONT_SIZE)
      const look = { ...size, textObject, useDynamicFontSize: false, useWordWrap: false }
      const tile = new JumbleLetter({ activityGame, ...look, letter, wordContainer: this })
      tile.startingPosition = this.places[index]!
      return rack.place(tile, tile.startingPosition.x, tile.startingPosition.y)
    })
    const text = lang.activity.player.checkButton
    this.checkButton = new TileButton({ activityGame, ...button, text, onClick: () => this.checkForCorrectWord() })
    this.place(this.checkButton, 0, (rack.getHeight() + distance) / 2)
    // The button was placed later, so a letter dragged downwards would pass beneath it.
    rack.bringToTop()
  }

  indexOf(letter: JumbleLetter): number {
    return this.letters.indexOf(letter)
  }

  /** 1 for the arrow that points towards the word's end, -1 for the other, 0 for any other key. */
  getStepOfKey(key: string): number {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[key] ?? 0
    // For other keys this can be -0, which is falsy and equal to 0, so the tests in JumbleLetter
    // hold.
    return readsFromRight(this.config.correctLetters.join('')) ? -step : step
  }

  focusLetter(index: number): void {
    this.letters[index]?.getRootSprite().focus()
  }

  /** It takes the place that it is nearest to. */
  onDragLetter(letter: JumbleLetter): void {
    // Between two places equally near, the earlier one wins.
    const distances = this.places.map(({ x, y }) => Math.hypot(x - letter.getX(), y - letter.getY()))
    this.moveLetter(letter, distances.indexOf(Math.min(...distances)))
  }

  /** The others make way. */
  moveLetter(letter: JumbleLetter, index: number): void {
    // An index before the first or after the last place changes nothing, so callers may step past
    // the ends.
    if (!this.places[index] || this.letters[index] === letter) return
    // The letter is taken out before it is put in, so it ends up exactly at the index: in A B C D,
    // moving A to 2 gives B C A D.
    this.letters = this.letters.filter((other) => other !== letter).toSpliced(index, 0, letter)
    this.letters.forEach((one, place) => {
      if (one.startingPosition === this.places[place]) return
      one.startingPosition = this.places[place]!
      if (!one.startedDrag) one.move(one.startingPosition, MAKING_WAY)
    })
    // The keyboard meets them as they stand. The one that has the focus would lose it by being moved in the page.
    const elements = this.letters.map((one) => one.getRootSprite().element)
    elements[index]!.before(...elements.slice(0, index))
    elements[index]!.after(...elements.slice(index + 1))
    this.stage.announce(this.letters.map((one) => one.getName()).join(' '))
  }

  /** By what they spell: equal letters may have changed places. */
  private checkForCorrectWord(): void {
    const { correctLetters, onSolved } = this.config
    this.stage.input.cancel()
    if (this.letters.map(({ config }) => config.letter).join('') !== correctLetters.join('')) {
      this.game.getTweenController().playRefusal(this.rack.getRootSprite(), 0)
      this.game.getScoreController().onIncorrectAnswer()
      return
    }
    // From here on the order must stay as it was judged.
    for (const letter of this.letters) letter.getRootSprite().stopListening()
    this.checkButton.setVisible(false)
    this.place(createTick(this.game, BUTTON.HEIGHT), 0, this.checkButton.getY())
    onSolved()
  }
}
