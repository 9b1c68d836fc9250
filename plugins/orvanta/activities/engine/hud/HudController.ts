/*
 * Builds the strip once, in the constructor, and then lives by hooks. The score background comes
 * first, the buttons are measured against it, and the timer and counters go to the centre that the
 * buttons leave. Leaving the start slides the strip into place and lets the time run, a pause or
 * the game's end stops it, and an answer rewrites the counters. The layout, theme, state and score
 * controllers must be ready before it.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ContainerObject } from '../../objects/ContainerObject.ts'
import { GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { OWN_SIZE, SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'
import type { ActivityGame } from '../ActivityGame.ts'
import type { ImageAssetKey } from '../ThemeController.ts'
import { HudTimer } from './HudTimer.ts'
import { PauseGameButton, RestartGameButton, SoundControlButton } from './hudButtons.ts'

interface Counter {
  disc: SpriteObject
  icon: SpriteObject
  text: TextObject
}

const { HUD_CENTER, COUNTER_FONT_SIZE } = GAME_COMPONENTS.HUD_CONTROLLER
/** The least room for all its parts. In a larger area it is scaled up as a whole. */
const OWN_ROOM = { width: 660, height: 64 }
const EDGE_PADDING = 20
const SPACING = 10
/** What a finger hits on a phone, which shows its upright stage at half its size. */
const UPRIGHT_BUTTON = 90
/** How far below its place it waits for the start, in stage heights. */
const LOWERED = 0.25

/** The strip along the bottom of a game: score, time, and the buttons for restart, sound and pause. */
export class HudController {
  private readonly game: ActivityGame
  private readonly container: ContainerObject
  private readonly scoreBackground: SpriteObject
  /** Where the score and the time are centred. */
  private readonly middle: number
  private readonly timer: HudTimer
  private readonly correct: Counter
  private readonly incorrect: Counter
  /**
   * Keeps the time from running again when a pause is left after the end.
   */
  private isOver = false

  constructor(activityGame: ActivityGame) {
    this.game = activityGame
    const stage = activityGame.getEngineGame()
    const area = activityGame.getLayoutController().getLayout().areas.hudArea
    // The smaller ratio, so that `OWN_ROOM` fits both ways. An area of 1320 by 96 gives 2 and 1.5,
    // hence 1.5.
    const scale = Math.min(area.width / OWN_ROOM.width, area.height / OWN_ROOM.height)
    // Divided by the scale because the root sprite is scaled up by it. With 1.5, an area of 1320
    // by 96 holds a container of 880 by 64, and all places inside are in these units.
    this.container = new ContainerObject({ activityGame, width: area.width / scale, height: area.height / scale })
    const rootSprite = stage.hud.addChild(this.container.getRootSprite())
    rootSprite.setScale(scale)
    rootSprite.setXY(area.x, area.y + LOWERED * stage.height)

    this.scoreBackground = this.createSprite('SCORE_HUD_BACKGROUND')
    // Needs the score background's width, and comes before everything that is placed at `middle`.
    // The button size is divided by the scale for the same reason as the container: 90 at a scale
    // of 1.5 asks for 60.
    this.middle = this.createButtons(stage.isUpright ? UPRIGHT_BUTTON / scale : 0)
    this.container.place(this.scoreBackground, this.middle)
    // Placed before the counters, which measure the timer's background.
    this.timer = this.container.place(new HudTimer({ activityGame }), this.middle)
    this.correct = this.createCounter(-1, 'SCORE_HUD_CORRECT_SCORE_BACKGROUND', 'CORRECT_ANSWER_ICON')
    this.incorrect = this.createCounter(1, 'SCORE_HUD_INCORRECT_SCORE_BACKGROUND', 'INCORRECT_ANSWER_ICON')
    this.updateScores()

    const states = activityGame.getStateController()
    states.addOnExitStartGameMethod(() => {
      activityGame.getTweenController().tweenBasicMove({ rootSprite, targetX: area.x, targetY: area.y }).start()
      this.timer.pause(false)
      // The maximum may have been set since the constructor wrote the texts.
      this.updateScores()
    })
    // Exit hooks run before enter hooks, so a game that ends out of a pause starts the time here
    // and stops it again at once in the hook for the end.
    states.addOnExitPauseGameMethod(() => this.timer.pause(this.isOver))
    states.addOnEnterPauseGameMethod(() => this.timer.pause(true))
    states.addOnGameOverMethod(() => {
      this.isOver = true
      this.timer.pause(true)
    })
    activityGame.getScoreController().addOnCorrectAnswerEvent(() => this.updateScores())
    activityGame.getScoreController().addOnIncorrectAnswerEvent(() => this.updateScores())
  }

  getTimer(): HudTimer {
    return this.timer
  }

  getCorrectAnswerIcon(): SpriteObject {
    return this.correct.icon
  }

  getIncorrectAnswerIcon(): SpriteObject {
    return this.incorrect.icon
  }

  updateScores(): void {
    const scores = this.game.getScoreController()
    const [score, max, attempts] = [scores.getCurrentScore(), scores.getMaxScore() ?? 0, scores.getIncorrectAttempts()]
    const texts = lang.activity.player.hud
    this.correct.text.setText(`${score}/${max}`)
    // Text and description are renewed together, so both carry the same numbers.
    this.correct.text.getRootSprite().describe('img', stringFormat(texts.score, score, max))
    this.incorrect.text.setText(String(attempts))
    this.incorrect.text.getRootSprite().describe('img', stringFormat(texts.attempts, attempts))
  }

  hideScore(): void {
    const { scoreBackground, correct, incorrect } = this
    for (const part of [scoreBackground, correct.disc, correct.text, incorrect.disc, incorrect.text])
      part.setVisible(false)
    // With the score gone, the timer moves from `middle` to the centre of the strip.
    this.timer.setX(0)
  }

  /** `side` is -1 for the left of the timer, 1 for its right. */
  private createCounter(side: number, discKey: ImageAssetKey, iconKey: ImageAssetKey): Counter {
    const [whole, timerWidth] = [this.scoreBackground.getWidth(), this.timer.getTimerBackgroundSprite().getWidth()]
    const disc = this.createSprite(discKey)
    const text = new TextObject({ activityGame: this.game, text: '', size: COUNTER_FONT_SIZE })
    const { container, middle } = this
    // The disc sits at the outer end of the background. With a background of 300, a padding of 5
    // and a disc of 40, it is 125 from the middle.
    container.place(disc, middle + side * (whole / 2 - HUD_CENTER.INNER_PADDING - disc.getWidth() / 2))
    // The text is centred between the timer's edge and the disc, leaving the padding aside. With a
    // background of 300, a timer of 80 and a disc of 40, the free strip runs from 40 to 110 and
    // its centre is 75.
    container.place(text, middle + side * ((whole + timerWidth) / 4 - disc.getWidth() / 2))
    return { disc, icon: disc.place(this.createSprite(iconKey)), text }
  }

  /** At least that large, if there is room. The rest moves aside for them: answers with its new centre. */
  private createButtons(leastSize: number): number {
    const { container, game: activityGame } = this
    const [sound, pause] = [new SoundControlButton({ activityGame }), new PauseGameButton({ activityGame })]
    const restart = new RestartGameButton({ activityGame })
    const [width, taken, ownSize] = [container.getWidth(), this.scoreBackground.getWidth(), restart.getWidth()]
    // One button stands on the left and two on the right, so a third of the width beside the score
    // is what one may take, less its spacing.
    const room = Math.min(container.getHeight(), (width - taken) / 3 - SPACING)
    // The buttons' own size is the lower limit, even where the room is smaller.
    const size = Math.max(ownSize, Math.min(leastSize, room))
    // A grown button first uses up the padding at the edge. In a width of 660, growing from 50 to
    // 60 cuts the padding from 20 to 10, and the centre lies at 290.
    const outermost = width / 2 - Math.max(0, EDGE_PADDING + ownSize - size) - size / 2
    container.place(restart, -outermost)
    container.place(sound, outermost - size - SPACING)
    container.place(pause, outermost)
    for (const button of [restart, sound, pause]) button.getRootSprite().setScale(size / ownSize)
    // The score stays centred unless the sound button's left edge, less a spacing, pushes it left.
    // With buttons of 60 at 290, a score background of 300 could reach 30 and stays at 0, while
    // one of 380 moves to -10.
    return Math.min(0, outermost - 1.5 * size - 2 * SPACING - taken / 2)
  }

  private createSprite(key: ImageAssetKey): SpriteObject {
    const sprite = this.game.getThemeController().getImageAssets()[key]
    return new SpriteObject({ activityGame: this.game, sprite, ...OWN_SIZE })
  }
}
