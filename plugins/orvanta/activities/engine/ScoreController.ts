/*
 * Keeps the tally of a round and turns an answer into feedback. Both answer methods raise their
 * count first, then play a sound, announce a verdict and shake an icon, and run the added hooks
 * after that, so a hook already reads the new count. The controllers for sound, hud, tweens and
 * state are fetched from the game at each answer and not held here.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Signal } from '../kit/Signal.ts'
import type { GameObject } from '../objects/GameObject.ts'
import type { ActivityGame } from './ActivityGame.ts'

/** Counts right and wrong answers, answers each at once, and ends the game with the last point. */
export class ScoreController {
  private currentScore = 0
  private incorrectAttempts = 0
  private maxScore?: number
  private readonly correctAnswerEvents = new Signal()
  private readonly incorrectAnswerEvents = new Signal()
  /**
   * Icons whose shake is under way. The right and the wrong icon are separate entries, so one
   * doesn't hold up the other.
   */
  private readonly shaking = new Set<GameObject>()
  private readonly game: ActivityGame

  constructor(game: ActivityGame) {
    this.game = game
  }

  addOnCorrectAnswerEvent(hook: () => void): void {
    this.correctAnswerEvents.add(hook)
  }

  addOnIncorrectAnswerEvent(hook: () => void): void {
    this.incorrectAnswerEvents.add(hook)
  }

  /** Without one, the game has no end. */
  setMaxScore(count: number): void {
    this.maxScore = count
  }

  getMaxScore(): number | undefined {
    return this.maxScore
  }

  getCurrentScore(): number {
    return this.currentScore
  }

  getIncorrectAttempts(): number {
    return this.incorrectAttempts
  }

  onCorrectAnswer(): void {
    const { game } = this
    this.currentScore++
    game.getSoundController().playCorrectAnswer()
    const verdict = stringFormat(lang.activity.player.verdicts.correct, this.currentScore, this.maxScore)
    this.report(verdict, game.getHudController().getCorrectAnswerIcon())
    this.correctAnswerEvents.dispatch()
    // Comes after the hooks, so they run before those of the game's end. With a maximum of 5 the
    // fifth right answer ends the game and a sixth doesn't end it again.
    if (this.currentScore === this.maxScore) game.getStateController().setState('GAME_OVER')
  }

  onIncorrectAnswer(): void {
    const { game } = this
    this.incorrectAttempts++
    game.getSoundController().playIncorrectAnswer()
    this.report(lang.activity.player.verdicts.incorrect, game.getHudController().getIncorrectAnswerIcon())
    this.incorrectAnswerEvents.dispatch()
  }

  private report(verdict: string, icon: GameObject): void {
    this.game.getEngineGame().announce(verdict)
    this.game.triggerOnChangeFunction()
    // The shake takes the icon's present place as its resting place. One begun in mid-swing would
    // leave the icon shifted, so it is skipped, while the verdict has already been announced.
    if (this.shaking.has(icon)) return
    this.shaking.add(icon)
    const shake = { rootSprite: icon.getRootSprite(), duration: 50, shakeX: 0, shakeY: 10, playCount: 2 }
    this.game
      .getTweenController()
      .tweenShake({ ...shake, onShakeComplete: () => this.shaking.delete(icon) })
      .start()
  }
}
