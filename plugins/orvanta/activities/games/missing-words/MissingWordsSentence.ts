/*
 * Draws a sentence as texts and slots, and ties the bank's tiles to the slots that accept them.
 * layOutSentence chooses the font size, the common slot size and the place of each part, and the
 * loop then places a text or a drop container for it. Tiles are matched by their word and not by
 * their origin, so gaps with the same word accept each other's tiles.
 */
import { foldCase } from '#foundation/locale/foldCase.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import type { DraggableTile } from '../../objects/DraggableTile.ts'
import { DropContainer } from '../../objects/DropContainer.ts'
import { FONTS } from '../../objects/GAME_COMPONENTS.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'
import type { MissingWord } from './gaps.ts'
import { layOutSentence } from './layOutSentence.ts'

export interface SentenceConfig extends ContainerConfig {
  sentenceWords: string[]
  /** In the sentence's order. */
  missingWords: MissingWord[]
  /**
   * The bank's tiles, which have to exist before the sentence is created, since slots are assigned
   * to them there.
   */
  dragTiles: DraggableTile[]
}

/** There the sentence has a high panel to itself. */
const LARGEST_ON_PHONE = 36

/** A sentence on a white panel, with a slot for each missing word. A slot takes every tile that reads like its word. */
export class MissingWordsSentence extends ContainerObject<SentenceConfig> {
  protected override _create(): void {
    super._create()
    const { activityGame, width, height, sentenceWords, missingWords, dragTiles } = this.config
    const { stage } = this
    // Handed to the layout as a function, so that it needs no stage of its own; the tests pass a
    // plain formula instead.
    const measure = (text: string, size: number) => stage.surroundings.measureText({ text, size }).width
    const largest = stage.grow(stage.isUpright ? LARGEST_ON_PHONE : FONTS.SIZE.MAX)
    const { fontSize, slot, parts } = layOutSentence(sentenceWords, missingWords, { width, height }, largest, measure)
    this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND_WHITE', width, height }))
    for (const part of parts) {
      if ('text' in part) {
        this.place(new TextObject({ activityGame, text: part.text, size: fontSize }), part.x, part.y)
        continue
      }
      // The layout copies its parts but keeps their gap objects, so indexOf finds a gap by
      // identity. A copied gap would give -1 and be named number 0.
      const name = stringFormat(lang.activity.player.games.missingWords.gap, missingWords.indexOf(part.gap) + 1)
      const gap = this.place(new DropContainer({ activityGame, ...slot, name }), part.x, part.y)
      for (const tile of dragTiles) {
        // With the gaps "Red" and "red", both words fold alike, so both tiles are assigned to both
        // slots.
        if (foldCase(tile.getName()) === foldCase(part.gap.text)) tile.assignDropContainer(gap)
      }
    }
  }
}
