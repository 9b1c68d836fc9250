import { type Random, shuffleArray } from '#foundation/utils/shuffleArray.ts'
import type { ActivityBlob, ActivityColumn } from '../document/LearningActivity.ts'
import { spellingOf } from '../document/letters.ts'
import type { FrameLoop } from '../kit/FrameLoop.ts'
import type { Stage } from '../kit/Stage.ts'
import type { DropContainer } from '../objects/DropContainer.ts'
import type { GameObject } from '../objects/GameObject.ts'
import { OWN_SIZE, SpriteObject } from '../objects/SpriteObject.ts'
import type { ActivityEngine, EngineProps } from './ActivityEngine.ts'
import { type GameItem, preloadContent } from './GameContent.ts'
import { HudController } from './hud/HudController.ts'
import { LayoutController } from './LayoutController.ts'
import { PromptController } from './prompts/PromptController.ts'
import { ScoreController } from './ScoreController.ts'
import { SoundController } from './SoundController.ts'
import { StateController } from './StateController.ts'
import { selectRows } from './selectRows.ts'
import { ThemeController } from './ThemeController.ts'
import { TweenController } from './TweenController.ts'

/**
 * The base of every game. The engine calls `preload`, then `create`, then `setMaxScore`, and shows the start prompt.
 * An object serves for one round: a restart makes a new one. Unlike a game object, a game may initialise its fields.
 */
export class ActivityGame<GameData = unknown> {
  readonly activityEngine: ActivityEngine
  /** Every place for a tile, in the order in which they were made. */
  readonly dropContainers: DropContainer[] = []
  protected gameData!: GameData
  private readonly stateController = new StateController()
  private readonly tweenController = new TweenController()
  private readonly themeController: ThemeController
  private readonly layoutController: LayoutController
  private readonly soundController: SoundController
  private readonly scoreController = new ScoreController(this)
  private hudController!: HudController
  private readonly gameObjects: GameObject[] = []
  private createContent!: () => ActivityColumn<GameItem>[]
  private content: ActivityColumn<GameItem>[] = []
  private title = ''
  private instructions = ''

  constructor(activityEngine: ActivityEngine) {
    this.activityEngine = activityEngine
    this.themeController = new ThemeController(this)
    this.layoutController = new LayoutController(this)
    this.soundController = new SoundController(this)
    const states = this.stateController
    states.addOnExitStartGameMethod(() => this.onExitStartGame())
    states.addOnEnterStartGameMethod(() => this.onEnterStartGame())
    states.addOnRestartGameMethod(() => this.restart())
    states.addOnPlayingGameMethod(() => this.setSceneInput(true))
    states.addOnEnterPauseGameMethod(() => this.setSceneInput(false))
    states.addOnGameOverMethod(() => this.setSceneInput(false))
  }

  /** An override calls this first. */
  preload(): void {
    this.themeController.preload()
    this.soundController.preload()
    const played = selectRows(this.activityEngine.getContentData(), this.getBlobData(), this.random)
    this.createContent = preloadContent(this, played)
  }

  /** An override calls this first, and then builds its scene. */
  create(): void {
    this.setSceneInput(false)
    this.layoutController.create()
    this._createBackground()
    this.content = this.createContent()
    this.initializeGameInformation()
    this.initializeGameData()
    this.soundController.create()
    this.hudController = new HudController(this)
    new PromptController(this)
  }

  /** Sets the title and the instructions. */
  protected initializeGameInformation(): void {}

  /** Builds the game's data from its content. */
  protected initializeGameData(): void {}

  /** Tells the score controller how many points end the game. */
  setMaxScore(): void {}

  protected onEnterStartGame(): void {
    for (const { config } of this.gameObjects) config.onEnterStartGameCallback?.()
  }

  /** An override calls this first. */
  protected onExitStartGame(): void {
    this.activityEngine.reportStart()
  }

  /** Shows the previous page. */
  pageForward(): void {}

  /** Shows the next page. */
  pageBackward(): void {}

  restart(): void {
    this.activityEngine.restart()
  }

  triggerOnChangeFunction(): void {
    this.activityEngine.reportChange()
  }

  registerGameObject(gameObject: GameObject): void {
    this.gameObjects.push(gameObject)
  }

  /** Frames are drawn while something moves or a pointer is down. */
  addGameUpdateMethod(update: (elapsed: number) => void): void {
    this.getEngineGame().steps.push(update)
  }

  get random(): Random {
    return this.getEngineGame().surroundings.random
  }

  /** A copy in another order. */
  shuffle<Item>(items: readonly Item[]): Item[] {
    return shuffleArray(items, this.random)
  }

  /** The columns that are played. */
  getContentData(): ActivityColumn<GameItem>[] {
    return this.content
  }

  /** The same by rows, each with an item or nothing for every column. */
  getRows(): (GameItem | undefined)[][] {
    const rows = new Map<number, (GameItem | undefined)[]>()
    this.content.forEach(({ items }, column) => {
      for (const item of items) {
        const row = rows.get(item.ordinal) ?? this.content.map(() => undefined)
        rows.set(item.ordinal, row.with(column, item))
      }
    })
    return [...rows].sort(([one], [other]) => one - other).map(([, row]) => row)
  }

  /** By whose rules the words of a column get their capitals. */
  getSpelling(column: number): string {
    const items = this.activityEngine.getContentData()[column]?.items ?? []
    return spellingOf(
      items.map(({ text }) => text ?? ''),
      this.getBlobData().writtenIn,
    )
  }

  getBlobData(): ActivityBlob {
    return this.activityEngine.getBlobData()
  }

  getPropsData(): EngineProps {
    return this.activityEngine.propsDataClone
  }

  getTheme(): string {
    return this.getPropsData().data.theme || 'BLUE'
  }

  getGameType(): string | undefined {
    return this.getPropsData().data.type
  }

  getEngineGame(): Stage {
    return this.activityEngine.stage
  }

  /** Its events end with the round. */
  getTimer(): Pick<FrameLoop, 'addTimerEvent'> {
    return this.getEngineGame().loop
  }

  getStateController(): StateController {
    return this.stateController
  }

  getTweenController(): TweenController {
    return this.tweenController
  }

  getThemeController(): ThemeController {
    return this.themeController
  }

  getLayoutController(): LayoutController {
    return this.layoutController
  }

  getSoundController(): SoundController {
    return this.soundController
  }

  getHudController(): HudController {
    return this.hudController
  }

  getScoreController(): ScoreController {
    return this.scoreController
  }

  getGameTitle(): string {
    return this.title
  }

  setGameTitle(title: string): void {
    this.title = title
  }

  getGameInstructions(): string {
    return this.instructions
  }

  setGameInstructions(instructions: string): void {
    this.instructions = instructions
  }

  protected setGameInformation({ title, instructions }: { title: string; instructions: string }): void {
    this.setGameTitle(title)
    this.setGameInstructions(instructions)
  }

  getGameData(): GameData {
    return this.gameData
  }

  setGameData(gameData: GameData): void {
    this.gameData = gameData
  }

  private setSceneInput(takesInput: boolean): void {
    const stage = this.getEngineGame()
    if (!takesInput) stage.input.cancel()
    stage.world.inert = !takesInput
    stage.air.inert = !takesInput
    if (takesInput) stage.focusScene()
  }

  /** It covers the stage and keeps its proportions. */
  private _createBackground(): void {
    const { width, height, background } = this.getEngineGame()
    const picture = new SpriteObject({ activityGame: this, spriteId: 'BACKGROUND', ...OWN_SIZE })
    const scale = Math.max(width / picture.getWidth(), height / picture.getHeight())
    picture.resize(Math.ceil(picture.getWidth() * scale), Math.ceil(picture.getHeight() * scale))
    background.addChild(picture.getRootSprite()).setXY(width / 2, height / 2)
  }
}
