/*
 * Runs the deck: rows become cards, which are shuffled and wait covered in the left pile until the
 * start prompt is gone. The current card reports Next, whereupon it flies to the right pile while
 * its successor comes in. After the last one the same cards are shuffled again, return to the
 * left, and the round begins anew.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ActivityGame } from '../../engine/ActivityGame.ts'
import { ContainerObject } from '../../objects/ContainerObject.ts'
import { FLASH_CARD } from './FLASH_CARD.ts'
import { Flashcard, type FlashcardSides } from './Flashcard.ts'

const { SIZE, TWEENS } = FLASH_CARD

/** A deck that is gone through card by card, again and again, without a score. */
export class FlashcardsGame extends ActivityGame<FlashcardSides[]> {
  /** In the order of play. */
  private deck: Flashcard[] = []
  private currentFlashcardIndex = 0

  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.flashcards)
  }

  protected override initializeGameData(): void {
    this.setGameData(this.getRows().map(([frontSideData, backSideData]) => ({ frontSideData, backSideData })))
  }

  override create(): void {
    super.create()
    this.getHudController().hideScore()
    const area = this.getLayoutController().getLayout<'GAME_CENTER_ITEMS_CENTER'>().areas.contentArea.gameContentArea
    const table = new ContainerObject({ activityGame: this, width: area.width, height: area.height })
    table.setXY(area.x, area.y)
    this.registerGameObject(table)

    const { WIDTH, HEIGHT } = this.getEngineGame().isUpright ? SIZE.UPRIGHT : SIZE.ACTIVE
    const card = {
      activityGame: this,
      width: area.width * WIDTH,
      height: area.height * HEIGHT,
      onNext: () => this.showNext(),
    }
    this.deck = this.shuffle(this.gameData).map((flashcard) => table.place(new Flashcard({ ...card, flashcard })))
    for (const flashcard of this.deck) flashcard.positionLeftSideInactive(0)
  }

  /** Not earlier: it would look out around the start prompt. */
  protected override onExitStartGame(): void {
    super.onExitStartGame()
    this.showCard(0)
  }

  private showCard(index: number): void {
    this.currentFlashcardIndex = index
    this.deck[index]?.positionActive()
  }

  private showNext(): void {
    const index = this.currentFlashcardIndex
    // The flight has begun by now; only the last card is waited for, as the deck must not return
    // before it has landed.
    const leaving = this.deck[index]!.positionRightSideInactive()
    if (index + 1 < this.deck.length) this.showCard(index + 1)
    else leaving.onComplete.add(() => this._resetFlashcards())
  }

  private _resetFlashcards(): void {
    this.deck = this.shuffle(this.deck)
    // Up to 16 cards leave 90 ms apart; from 17 on the gap shrinks, with 30 cards to 1500 / 30 =
    // 50 ms.
    const delay = Math.min(TWEENS.DELAY, TWEENS.LONGEST_RETURN / this.deck.length)
    const flights = this.deck.map((flashcard, index) => flashcard.positionLeftSideInactive(index * delay))
    // The last card has the longest delay, so its arrival ends the return. An empty deck has no
    // flight to wait for.
    flights.at(-1)?.onComplete.add(() => this.showCard(0))
  }
}
