/*
 * Measures the time played from clock readings instead of counting ticks, so a late tick adds no
 * error. `played` holds the finished stretches and `running` the start of the present one. `pause`
 * closes a stretch and may open the next, and `tick` writes the digits and books itself again.
 */
import { lang } from '#foundation/locale/lang.ts'
import { FONTS, GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { GameObject } from '../../objects/GameObject.ts'
import { OWN_SIZE, SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'

/** The time played, as m:ss. It stands until it is let run. */
export class HudTimer extends GameObject {
  /**
   * With `declare` this class initialises no fields, so nothing resets what `_create` has set.
   */
  declare private face: SpriteObject
  declare private digits: TextObject
  /** Milliseconds up to the last pause. */
  declare private played: number
  declare private running?: { since: number; cancelTick?(): void }

  protected override _create(): void {
    super._create()
    const { activityGame } = this.config
    const sprite = activityGame.getThemeController().getImageAssets().TIMER_BACKGROUND
    const size = GAME_COMPONENTS.HUD_CONTROLLER.TIMER_FONT_SIZE
    this.played = 0
    this.face = this.place(new SpriteObject({ activityGame, sprite, ...OWN_SIZE }))
    this.digits = this.place(new TextObject({ activityGame, text: '0:00', size, color: FONTS.COLORS.WHITE }))
    this.getRootSprite().setBox(this.face.getWidth(), this.face.getHeight())
    this.getRootSprite().describe('timer', lang.activity.player.hud.time)
  }

  getTimerBackgroundSprite(): SpriteObject {
    return this.face
  }

  pause(isPaused: boolean): void {
    // Must come before `running` is replaced, since the present stretch is read from it. Calling
    // `pause(false)` while the time runs loses nothing.
    this.played = this.getTime()
    // Without this the booked tick would go on beside the new one.
    this.running?.cancelTick?.()
    this.running = isPaused ? undefined : { since: this.stage.surroundings.clock.now() }
    this.tick()
  }

  private getTime(): number {
    return this.played + (this.running ? this.stage.surroundings.clock.now() - this.running.since : 0)
  }

  private tick(): void {
    const time = this.getTime()
    const seconds = Math.floor(time / 1000)
    this.digits.setText(`${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`)
    // At 65,400 ms it shows 1:05 and books the next tick in 600 ms. Rounding up keeps that tick
    // from falling just short of the full second.
    if (this.running)
      this.running.cancelTick = this.game.getTimer().addTimerEvent(Math.ceil(1000 - (time % 1000)), () => this.tick())
  }
}
