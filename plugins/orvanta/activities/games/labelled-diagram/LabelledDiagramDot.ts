import { GameObject, type GameObjectConfig } from '../../objects/GameObject.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'

export interface DotConfig extends GameObjectConfig {
  name: string
  /** That of the label which belongs to it. */
  look: string
  /** The longer side of the picture on which it lies. */
  pictureLength: number
}

const SIZE = 28
/** The most of the picture's length that it covers. */
const SHARE = 0.08
/** A line that ends so near is meant for the dot. */
const REACH = 22
const POP_UP = 0.5

export class LabelledDiagramDot extends GameObject<DotConfig> {
  declare isSelected: boolean
  declare private unselectedDot: SpriteObject

  protected override _create(): void {
    super._create()
    this.isSelected = false
    this.unselectedDot = this.addSprite('LABEL_DIAGRAM_DOT')
    this.getRootSprite().setBox(2 * this.getReach(), 2 * this.getReach())
    this.getRootSprite().describe('group', this.config.name)
  }

  getReach(): number {
    return this.stage.grow(REACH)
  }

  /** Its label has been joined to it. */
  selected(): void {
    this.isSelected = true
    this.unselectedDot.setVisible(false)
    this.addSprite('LABEL_DIAGRAM_DOT_SELECTED')
    this.bringToTop()
    const [startWidth, startHeight] = [this.getWidth(), this.getHeight()]
    const target = { targetWidth: startWidth * (1 + POP_UP), targetHeight: startHeight * (1 + POP_UP) }
    const popUp = { rootSprite: this.getRootSprite(), startWidth, startHeight, ...target, duration: 200 }
    this.game.getTweenController().tweenPopUp(popUp).start()
  }

  private addSprite(spriteId: 'LABEL_DIAGRAM_DOT' | 'LABEL_DIAGRAM_DOT_SELECTED'): SpriteObject {
    const size = Math.min(this.stage.grow(SIZE), this.config.pictureLength * SHARE)
    return this.place(new SpriteObject({ activityGame: this.game, spriteId, width: size, height: size }))
  }
}
