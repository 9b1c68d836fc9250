import { lang } from '#foundation/locale/lang.ts'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { rowOfType } from '../document/gameTypes.ts'
import type { ActivityBlob, ActivityColumn, LearningActivityDocument } from '../document/LearningActivity.ts'
import { GAMES } from '../games/GAMES.ts'
import { captureStage } from '../kit/captureStage.ts'
import { loadFontsFor } from '../kit/measureText.ts'
import { Stage } from '../kit/Stage.ts'
import { PAGE_SURROUNDINGS, type Surroundings } from '../kit/Surroundings.ts'
import type { ActivityGame } from './ActivityGame.ts'
import { UnsupportedActivity } from './UnsupportedActivity.ts'

export interface EngineProps extends Size {
  /** With the addresses of its pictures. */
  data: LearningActivityDocument
  /** The start prompt takes the focus. For a page on which the game is all there is. */
  takesFocus?: boolean
  onPreloadComplete?(): void
  /** Each round, with the size that the game has now. */
  onCreateComplete?(size: Size): void
  /** Somebody has pressed Play. */
  onStart?(): void
  /** After every right or wrong answer. */
  onChange?(): void
  /** The game couldn't be built, and the stage stays empty. */
  onFailure?(reason: unknown): void
}

export interface EngineData {
  props: EngineProps
  playerContainer: HTMLElement
  surroundings?: Partial<Surroundings>
}

/** The most by which the proportions of two sizes differ that one game suits. */
const SAME_SHAPE = 1.1

/** Runs one activity inside an element, on a copy of its own. The game is built after the constructor has returned. */
export class ActivityEngine {
  readonly propsDataClone: EngineProps
  readonly stage: Stage
  activityGame?: ActivityGame
  destroyWasCalled = false
  private readonly playerContainer: HTMLElement
  private round = 0
  private size: Size

  constructor({ props, playerContainer, surroundings }: EngineData) {
    this.propsDataClone = deepcopy(props)
    this.playerContainer = playerContainer
    this.size = { width: props.width, height: props.height }
    this.stage = new Stage(playerContainer, props, { ...PAGE_SURROUNDINGS, ...surroundings })
    this.restart()
  }

  getBlobData(): ActivityBlob {
    return this.propsDataClone.data.blob ?? {}
  }

  getContentData(): ActivityColumn[] {
    return this.propsDataClone.data.content ?? []
  }

  reportStart(): void {
    this.propsDataClone.onStart?.()
  }

  reportChange(): void {
    this.propsDataClone.onChange?.()
  }

  /** Begins a new round, with rows that are chosen anew. The old one stands still until the new one is ready. */
  restart(): void {
    this.stage.halt()
    this.playerContainer.ariaBusy = 'true'
    this.startRound().catch((reason) => {
      if (this.destroyWasCalled) return
      this.stage.clear()
      this.propsDataClone.onFailure?.(reason)
    })
  }

  /** From the next round on. A game that nobody has begun starts anew at once, if the old shape would look lost in it. */
  resize(size: Size): void {
    this.size = size
    const change = (size.width * this.stage.height) / (size.height * this.stage.width)
    const hasBegun = this.activityGame?.getStateController().getCurrentState() !== 'START_GAME'
    if (!hasBegun && Math.max(change, 1 / change) > SAME_SHAPE) this.restart()
  }

  /** Answers with the address of a PNG; with the empty text when no game runs. */
  _createScreenShot(callback: (picture: string) => void): void {
    callback(this.activityGame && !this.destroyWasCalled ? captureStage(this.stage) : '')
  }

  destroy(): void {
    this.destroyWasCalled = true
    this.stage.destroy()
  }

  private async startRound(): Promise<void> {
    const { stage } = this
    const { data, takesFocus, onPreloadComplete, onCreateComplete } = this.propsDataClone
    const round = ++this.round
    const isOvertaken = () => this.destroyWasCalled || round !== this.round
    const game = await this._createActivityGame()
    if (isOvertaken()) return
    game.preload()
    const allTexts = JSON.stringify([data.content, data.blob, lang.activity.player])
    await Promise.all([stage.whenPicturesLoaded(), loadFontsFor(allTexts)])
    if (isOvertaken()) return
    onPreloadComplete?.()
    if (isOvertaken()) return
    stage.clear()
    stage.resize(this.size)
    if (takesFocus && round === 1) stage.element.focus({ preventScroll: true })
    this.activityGame = game
    game.create()
    game.setMaxScore()
    game.getStateController().setState('START_GAME')
    this.playerContainer.ariaBusy = null
    onCreateComplete?.(this.size)
  }

  private async _createActivityGame(): Promise<ActivityGame> {
    const { type } = this.propsDataClone.data
    const Game = await rowOfType(GAMES, type)?.load?.()
    if (!Game) throw new UnsupportedActivity(`The Game Type ${type} is unsupported.`)
    return new Game(this)
  }
}
