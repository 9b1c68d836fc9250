/*
 * Runs the crossword: it lays the words out, builds the entry panel, the clue list and the board,
 * and keeps one word selected. Presses on clues and cells both end in selectAmong, which picks an
 * open word and passes it to showWordHintInformation, the one place where the selection changes.
 * Typed text goes to check, which either refuses it or marks the word as solved and moves on to
 * the next open one. The entries tie each placed word to its clue, list row, draft and state, so
 * createList must have filled them before a word can be selected or the maximum score set.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { isSameWord } from '#foundation/locale/sameWords.ts'
import { closeUp, gridLettersOf } from '../../document/letters.ts'
import { ActivityGame } from '../../engine/ActivityGame.ts'
import { type Area, splitArea } from '../../engine/buildLayout.ts'
import { type GameItem, nameOfItem, textOf } from '../../engine/GameContent.ts'
import { ScrollContainer } from '../../objects/scrolling/ScrollContainer.ts'
import { TextObject } from '../../objects/TextObject.ts'
import { TextObjectContainer } from '../../objects/TextObjectContainer.ts'
import { CrosswordAnswerInput } from './CrosswordAnswerInput.ts'
import { CrosswordBoard } from './CrosswordBoard.ts'
import { CrosswordClue } from './CrosswordClue.ts'
import { generateCrossword, numberWords } from './generateCrossword.ts'
import type { PlacedWord } from './generatePuzzle.ts'

/** A word on the board. */
interface Entry extends PlacedWord {
  number: number
  clue: GameItem
  answer: string
  listItem: CrosswordClue
  /** What has been typed for it so far. */
  draft: string
  isSolved: boolean
}

const ENTRY_HEIGHT = 200
const LIST = { TITLE_HEIGHT: 26, CLUE_HEIGHT: 44 }

/** A word is chosen by its clue or a cell, and typed. */
export class CrosswordGame extends ActivityGame {
  /** In the order of the list. */
  private entries: Entry[] = []
  /**
   * Unset only until the first word is shown. After the last word is solved it stays on that word.
   */
  private selected?: Entry
  private board!: CrosswordBoard
  private answerInput!: CrosswordAnswerInput

  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.crossword)
  }

  override create(): void {
    super.create()
    const rows = this.getRows().map(([clue, word]) => ({ clue: clue!, answer: textOf(word) }))
    const { board, entry, list } = this.getAreas()
    const spelling = this.getSpelling(1)
    const words = rows.map(({ answer }) => gridLettersOf(answer, spelling))
    // The last argument is the window's width in heights: 600 by 400 gives 1.5.
    const puzzle = generateCrossword(words, this.random, board.width / board.height)
    const numbers = numberWords(puzzle)
    this.answerInput = new CrosswordAnswerInput({ activityGame: this, ...entry, onCheck: (text) => this.check(text) })
    this.createList(
      list,
      puzzle.words.map((word) => ({ ...word, ...rows[word.wordId]!, number: numbers.get(word.wordId)! })),
    )
    const onCellPress = (wordIds: number[]) => this.selectAmong(wordIds)
    this.board = new CrosswordBoard({ activityGame: this, ...board, crosswordPuzzleInfo: puzzle, numbers, onCellPress })
    this.board.setXY(board.x, board.y)
    // Has to be the last step, as it uses the panel, the board and the entries. It starts with the
    // puzzle's first word, which need not be the first in the list.
    this.showWordHintInformation(this.entries.find(({ wordId }) => wordId === puzzle.words[0]?.wordId))
  }

  override setMaxScore(): void {
    this.getScoreController().setMaxScore(this.entries.length)
  }

  /** Upright, the field is at the top, where an on-screen keyboard doesn't cover it. */
  private getAreas(): Record<'board' | 'entry' | 'list', Area> {
    const stage = this.getEngineGame()
    const { contentArea } = this.getLayoutController().getLayout<'GAME_LEFT_ITEMS_RIGHT'>().areas
    const gap = stage.grow(10)
    const column = stage.isUpright ? contentArea : contentArea.itemBankArea
    const [entry, rest] = splitArea(column, stage.grow(stage.isUpright ? ENTRY_HEIGHT * 0.8 : ENTRY_HEIGHT), gap)
    if (!stage.isUpright) return { board: contentArea.gameContentArea, entry, list: rest }
    // Of a remaining height of 500, the board asks for 330, and the list goes below it.
    const [board, list] = splitArea(rest, rest.height * 0.66, gap)
    return { board, entry, list }
  }

  private createList(area: Area, words: Omit<Entry, 'listItem' | 'draft' | 'isSolved'>[]): void {
    const stage = this.getEngineGame()
    const list = new ScrollContainer({ activityGame: this, spriteId: 'CONTENT_BACKGROUND_WHITE', ...area })
    const row = (height: number) => ({ activityGame: this, width: list.getRoomBesideBar(), height: stage.grow(height) })
    list.setXY(area.x, area.y)
    // The order made here, across before down and each by number, is also the order in which check
    // looks for the next open word.
    for (const direction of ['across', 'down'] as const) {
      const listed = words
        .filter((word) => word.direction === direction)
        .sort((one, other) => one.number - other.number)
      if (listed.length === 0) continue
      const textObject = new TextObject({ activityGame: this, text: lang.activity.player.games.crossword[direction] })
      list.addGameObject(new TextObjectContainer({ ...row(LIST.TITLE_HEIGHT), textObject }))
      for (const word of listed) {
        const clue = {
          number: word.number,
          clue: nameOfItem(word.clue),
          onPress: () => this.selectAmong([word.wordId]),
        }
        const listItem = new CrosswordClue({ ...row(LIST.CLUE_HEIGHT), ...clue })
        list.addGameObject(listItem)
        this.entries.push({ ...word, listItem, draft: '', isSolved: false })
      }
    }
  }

  /** Of two open words, the one that isn't selected yet. */
  private selectAmong(wordIds: number[]): void {
    // Solved words drop out, so a cell whose words are all solved does nothing when pressed.
    const open = this.entries.filter(({ wordId, isSolved }) => wordIds.includes(wordId) && !isSolved)
    if (open.length === 0) return
    this.getSoundController().playMouseClick()
    // Repeated presses on a crossing switch between its words: with 3 and 5 open and 3 selected,
    // the first press gives 5 and the next one 3. A word that is alone is simply selected again.
    this.showWordHintInformation(open.find((entry) => entry !== this.selected) ?? open[0])
    this.answerInput.field.focus()
  }

  private showWordHintInformation(entry?: Entry): void {
    if (!entry) return
    const { field } = this.answerInput
    // At the start the list stays at its top, wherever the starting word's clue stands.
    if (this.selected) {
      // Has to happen before setText below overwrites the field. If the same word is chosen again,
      // its text is saved and put back unchanged.
      this.selected.draft = field.getText()
      entry.listItem.getRootSprite().reveal()
    }
    this.selected = entry
    field.setText(entry.draft)
    const heading = lang.activity.player.games.crossword[`${entry.direction}Heading`]
    this.answerInput.showClue(stringFormat(heading, entry.number, entry.word.length), entry.clue)
    this.board.selectWord(entry)
    for (const { listItem } of this.entries) listItem.setSelected(listItem === entry.listItem)
  }

  private check(text: string): void {
    const entry = this.selected
    // Once everything is solved, the last word is still selected, and this keeps it from scoring
    // twice.
    if (!entry || entry.isSolved) return
    if (!isSameWord(closeUp(text), closeUp(entry.answer))) {
      this.answerInput.refuse()
      this.getScoreController().onIncorrectAnswer()
      return
    }
    // Set before the search below, which starts at this very entry and would otherwise find it
    // again.
    entry.isSolved = true
    entry.listItem.markAsSolved(entry.answer)
    this.board.showWord(entry)
    this.getScoreController().onCorrectAnswer()
    const index = this.entries.indexOf(entry)
    // Goes round the list from the solved word: of five entries with index 3 solved, the order is
    // 3, 4, 0, 1, 2. If none is open, find gives undefined and the selection stays.
    const following = [...this.entries.slice(index), ...this.entries.slice(0, index)]
    this.showWordHintInformation(following.find(({ isSolved }) => !isSolved))
  }
}
