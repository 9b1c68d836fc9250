/*
 * Adds a trophy to the prompt's panel and throws confetti shortly after it drops in. Each piece is
 * a short line with two tweens, a burst up to a peak and then a fall, after which it is removed.
 * The scatter comes from the game's own `random`.
 */
import { Easing } from '@tweenjs/tween.js'
import { THEME_COLORS } from '../../assets/THEME_COLORS.ts'
import { KitTween } from '../../kit/KitTween.ts'
import { Line } from '../../kit/Line.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { GamePrompt } from './GamePrompt.ts'

const TROPHY_SIZE = 116
const CONFETTI = { count: 70, delay: 350, burst: 700, fall: 2200 }
const CONFETTI_COLORS = Object.values(THEME_COLORS).map(({ swatch }) => swatch)

/** With a trophy on its upper edge, and a burst of confetti. */
export class GameOverPrompt extends GamePrompt {
  protected override _createPromptContent(width: number, height: number): void {
    super._createPromptContent(width, height)
    const background = this.getPromptBackground()
    const sprite = this.game.getThemeController().getImageAssets().TROPHY
    const size = this.stage.grow(TROPHY_SIZE)
    const trophy = new SpriteObject({ activityGame: this.game, sprite, width: size, height: size })
    // Places count from the panel's centre, so minus half its height is the upper edge. A trophy
    // of 116 is centred 29 above that edge, with 87 of it above and 29 below.
    background.place(trophy, 0, -background.getHeight() / 2 - size / 4)
  }

  override dropIn(): void {
    super.dropIn()
    // The panel and its trophy still appear, and just the confetti is left out.
    if (this.stage.surroundings.prefersReducedMotion()) return
    this.game.getTimer().addTimerEvent(CONFETTI.delay, () => {
      for (let count = 0; count < CONFETTI.count; count++)
        this.throwConfetti(CONFETTI_COLORS[count % CONFETTI_COLORS.length]!)
    })
  }

  private throwConfetti(color: string): void {
    const { stage } = this
    // Spreads evenly around 0: a random value of 0.75 with a spread of 40 gives 10.
    const around = (spread: number) => (this.game.random() - 0.5) * spread
    const end = { x: around(stage.grow(30)), y: around(stage.grow(30)) }
    const piece = new Line(stage, { start: { x: 0, y: 0 }, end, color, thickness: stage.grow(9) })
    // Added to the prompt's root and not to the panel, so the pieces don't follow its bouncing.
    this.getRootSprite()
      .addChild(piece)
      .setXY(0, -this.getPromptBackground().getHeight() / 2)
    const peak = { x: around(stage.width), y: around(stage.height * 0.6) - stage.height * 0.25 }
    // Counted from the piece's own peak, so each falls 0.7 stage heights. On the way it turns over
    // and fades out.
    const ground = { x: peak.x + around(stage.grow(160)), y: peak.y + stage.height * 0.7, scaleX: -1, alpha: 0 }
    const burst = new KitTween(piece, { getCourse: () => ({ to: peak }), duration: CONFETTI.burst + around(300) })
    const duration = CONFETTI.fall + around(1200)
    const fall = new KitTween(piece, { getCourse: () => ({ to: ground }), duration, easing: Easing.Quadratic.In })
    // The fall starts where the burst has ended, since its course names no start.
    burst.start().onComplete.add(() => fall.start())
    fall.onComplete.add(() => piece.remove())
  }
}
