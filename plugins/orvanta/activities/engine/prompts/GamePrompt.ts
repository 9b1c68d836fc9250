/*
 * Builds a panel with its backdrop once, hidden, in the middle of the stage. `dropIn` shows it,
 * locks the hud and lets it fall into place, and `dismiss` hides it and frees the hud again.
 * Nothing here calls `dismiss`: the button is given the config's `onClick`, and the owner of the
 * prompt has to close it. Subclasses add to `_createPromptContent`, which runs when the panel
 * already exists.
 */
import { FONTS, GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from '../../objects/GameObject.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'
import { TileButton } from '../../objects/TileButton.ts'

export interface PromptConfig extends GameObjectConfig {
  title: string
  body: string
  buttonText: string
  onClick(): void
}

const { SIZE, MIN_WIDTH, INNER_PADDING, HEIGHTS } = GAME_COMPONENTS.PROMPT
/** On an upright stage the panel would be a tower. */
const TALLEST = 0.85

/** A panel over the whole game, with a title, a text and one button. It is hidden until it drops in. */
export class GamePrompt extends GameObject<PromptConfig> {
  declare private backdrop: SpriteObject
  declare private background: SpriteObject
  declare private button: TileButton

  protected override _create(): void {
    const { stage, game: activityGame } = this
    const { title, body, buttonText } = this.config
    const width = Math.max(stage.width * SIZE.WIDTH, stage.grow(MIN_WIDTH))
    // A width of 400 allows a height of 340 at most, however tall the stage is.
    const height = Math.min(stage.height * SIZE.HEIGHT, width * TALLEST)
    const whole = { width: stage.width, height: stage.height }
    // The root's origin is the stage's centre, so all parts are placed by their distance from it.
    stage.prompts.addChild(this.getRootSprite()).setXY(stage.width / 2, stage.height / 2)
    this.backdrop = this.place(new SpriteObject({ activityGame, spriteId: 'PROMPT_BACKDROP', ...whole }))
    this.backdrop.getRootSprite().listen({})
    this.background = this.place(
      new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND_SOLID_WHITE', width, height }),
    )
    this.background.getRootSprite().element.classList.add('mod-raised')
    // With an empty title the button's text names the dialog.
    this.background.getRootSprite().describe('dialog', title || buttonText)
    this.background.getRootSprite().setAttribute('aria-description', body)
    // The content gets the room inside the padding, which is taken off on both sides.
    this._createPromptContent(width - 2 * stage.grow(INNER_PADDING), height - 2 * stage.grow(INNER_PADDING))
    this.setVisible(false)
  }

  getPromptBackdrop(): SpriteObject {
    return this.backdrop
  }

  getPromptBackground(): SpriteObject {
    return this.background
  }

  /** Nothing else in the game can be used until it goes. */
  dropIn(): void {
    const rootSprite = this.background.getRootSprite()
    this.stage.hud.inert = true
    this.setVisible(true)
    this.bringToTop()
    // Comes after `setVisible`, because a browser gives no focus to a hidden element.
    this.button.getRootSprite().focus()
    // A tween with FROM ends where the sprite stands, so the panel is put at its resting place
    // first. The -1000 below is then where the fall begins.
    this.background.setXY(0, 0)
    const fall = { rootSprite, targetX: 0, targetY: -1000, duration: 1000, autoStart: true }
    this.game.getTweenController().tweenBounce({ ...fall, tweenMethod: 'FROM' })
  }

  dismiss(): void {
    // The panel is hidden and not removed, so it can drop in again.
    this.setVisible(false)
    this.stage.hud.inert = false
  }

  protected _createPromptContent(width: number, height: number): void {
    const { activityGame, title, body, buttonText, onClick } = this.config
    const color = activityGame.getThemeController().getPrimaryColor()
    const heading = new TextObject({ activityGame, text: title, color })
    // Fitted before it is placed, since its place depends on its final height.
    heading.fitInto(width, height * HEIGHTS.TITLE, FONTS.SIZE.OVERRIDE_MAX_PROMPTS)
    // Puts the heading at the upper end: a height of 300 and a heading of 40 give -130, so it
    // reaches from -150 to -110.
    this.background.place(heading, 0, (heading.getHeight() - height) / 2)
    this.background.place(new TextObject({ activityGame, text: body })).fitInto(width, height * HEIGHTS.BODY)
    this.button = new TileButton({ activityGame, width, height: height * HEIGHTS.BUTTON, text: buttonText, onClick })
    // The same sum for the lower end: a button of 60 in a height of 300 is centred at 120 and
    // reaches down to 150.
    this.background.place(this.button, 0, (height - this.button.getHeight()) / 2)
  }
}
