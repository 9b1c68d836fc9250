import type { ThemeComponent } from '../../engine/ThemeController.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { FONTS } from '../../objects/GAME_COMPONENTS.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { TextObject } from '../../objects/TextObject.ts'

export interface WordSearchTileConfig extends ContainerConfig {
  letter: string
}

/** A piece of the band behind a selection. `CAP_ONE` is its left or upper end. */
export type HighlightType = 'SINGLE' | 'CENTER' | 'CAP_ONE' | 'CAP_TWO'

const HIGHLIGHTS: Record<HighlightType, [across: ThemeComponent, down: ThemeComponent]> = {
  SINGLE: ['WORD_SEARCH_HIGHLIGHT_CENTER_SINGLE', 'WORD_SEARCH_HIGHLIGHT_CENTER_SINGLE'],
  CENTER: ['WORD_SEARCH_HIGHLIGHT_CENTER_HORIZONTAL', 'WORD_SEARCH_HIGHLIGHT_CENTER_VERTICAL'],
  CAP_ONE: ['WORD_SEARCH_HIGHLIGHT_LEFT_CAP', 'WORD_SEARCH_HIGHLIGHT_TOP_CAP'],
  CAP_TWO: ['WORD_SEARCH_HIGHLIGHT_RIGHT_CAP', 'WORD_SEARCH_HIGHLIGHT_BOTTOM_CAP'],
}
const LETTER_SIZE = 0.76
const POP_UP = 0.4

/** One letter of the grid. Until it is highlighted, nothing tells whether it belongs to a word. */
export class WordSearchTile extends ContainerObject<WordSearchTileConfig> {
  declare private letter: TextObject
  declare private highlightSprite?: SpriteObject

  protected override _initializeConfig(config: WordSearchTileConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'letter')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, letter: text } = this.config
    this.letter = this.place(new TextObject({ activityGame, text, size: Math.floor((height * LETTER_SIZE) / 1.3) }))
    // Fitting each of two hundred letters would hold up the start.
    if (this.letter.getWidth() > width) this.letter.setFontSizeDynamic(width, height * LETTER_SIZE)
  }

  /** Without a type, the highlight goes. */
  setHighlight(type?: HighlightType, isDown = false): void {
    const { activityGame, width, height } = this.config
    const spriteId = type && HIGHLIGHTS[type][isDown ? 1 : 0]
    if (spriteId === this.highlightSprite?.config.spriteId) return
    if (!this.highlightSprite) this._playPopUpTween()
    this.highlightSprite?.getRootSprite().remove()
    // A pixel more, so that no seam shows between two pieces.
    const size = { width: width + 1, height: height + 1 }
    this.highlightSprite = spriteId && this.place(new SpriteObject({ activityGame, spriteId, ...size }))
    this.letter.setFontColor(FONTS.COLORS[spriteId ? 'WHITE' : 'DEFAULT'])
    this.letter.bringToTop()
  }

  private _playPopUpTween(): void {
    const [startWidth, startHeight] = [this.letter.getWidth(), this.letter.getHeight()]
    const target = { targetWidth: startWidth * (1 + POP_UP), targetHeight: startHeight * (1 + POP_UP) }
    const popUp = { rootSprite: this.letter.getRootSprite(), startWidth, startHeight, ...target, duration: 100 }
    this.game.getTweenController().tweenPopUp(popUp).start()
  }
}
