import { GameObject } from '../../objects/GameObject.ts'
import { GameLine, toLineColor } from '../../objects/geometry/GameLine.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'

const THICKNESS = 3
const DOT_SIZE = 14

/** A line in the theme's colour, from where the object stands to a dot. */
export class TimelineDemarcationLine extends GameObject {
  declare private line: GameLine
  declare private lineEndDot: SpriteObject

  protected override _create(): void {
    super._create()
    const { activityGame } = this.config
    const color = toLineColor(activityGame.getThemeController().getPrimaryColor())
    const size = { width: this.stage.grow(DOT_SIZE), height: this.stage.grow(DOT_SIZE) }
    this.line = new GameLine({ activityGame, color, thickness: this.stage.grow(THICKNESS) })
    this.lineEndDot = this.place(new SpriteObject({ activityGame, spriteId: 'TIMELINE_DEMARCATION_DOT', ...size }))
  }

  /** In the space of its parent. The end moves along when the object does. */
  setEndPointXY(x: number, y: number): void {
    this.lineEndDot.setXY(x - this.getX(), y - this.getY())
    this.line.setEndPointXY(this.lineEndDot.getX(), this.lineEndDot.getY())
    this.line.draw(this.getRootSprite())
    this.lineEndDot.bringToTop()
  }
}
