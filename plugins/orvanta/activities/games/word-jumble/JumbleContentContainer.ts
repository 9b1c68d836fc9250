/*
 * Puts the clue on a white panel in the item bank area and the word's letters, with their check
 * button, in the area above the bar. When the word is solved, the letter container calls back and
 * the page completes itself.
 */
import type { GameItem } from '../../engine/GameContent.ts'
import { CluePanel } from '../../objects/CluePanel.ts'
import { type PageConfig, SlidingPage } from '../../objects/SlidingPage.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { JumbleWordContainer } from './JumbleWordContainer.ts'

export interface JumblePageConfig extends PageConfig {
  clue: GameItem
  correctLetters: string[]
}

/** One page: the clue, and its word below. */
export class JumbleContentContainer extends SlidingPage<JumblePageConfig> {
  protected override _create(): void {
    super._create()
    const { activityGame, itemBankArea: top, clue, correctLetters } = this.config
    const area = this.getAreaAboveBar()
    this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND_WHITE', ...top }), top.x, top.y)
    this.place(new CluePanel({ activityGame, ...top, clue }), top.x, top.y)
    const onSolved = () => this.complete()
    // The container knows nothing of pages: onSolved is its one way back, and it is called once
    // the letters spell the word.
    this.place(new JumbleWordContainer({ activityGame, ...area, correctLetters, onSolved }), area.x, area.y)
    this.addPaginationBar()
  }
}
