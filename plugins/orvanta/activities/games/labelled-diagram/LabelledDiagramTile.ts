/*
 * Lets a label be joined to a dot by a drawn line and judges the choice. Pointer and keyboard both
 * end in a point in world coordinates, which findDotAt turns into a dot and answer accepts or
 * refuses. A right answer sets linkDot, and from then on the line is redrawn to that dot as the
 * label moves. The owner hears of it through onLinked and may then send the label to another
 * place.
 */
import type { DisplayObject, Point } from '../../kit/DisplayObject.ts'
import { carryByKeyboard } from '../../objects/carryByKeyboard.ts'
import { GameTile, type TileConfig } from '../../objects/GameTile.ts'
import { GameLine, toLineColor } from '../../objects/geometry/GameLine.ts'
import type { LabelledDiagramDot } from './LabelledDiagramDot.ts'

/** Where a label stands, and where its line leaves it. */
export interface LabelPlace extends Point {
  anchor: Point
}

export interface LabelConfig extends TileConfig {
  look: string
  place: LabelPlace
  /** In reading order. */
  dots: LabelledDiagramDot[]
  /** Holds the lines, above the picture and below labels and dots. */
  lineLayer: DisplayObject
  onLinked(): void
}

const LINE_THICKNESS = 4
/** Of two dots that lie this near each other, nobody can aim at one. */
const SAME_SPOT = 6

/** A label, from which a line is drawn to a dot. Once that is its dot, it stays joined to it wherever it moves. */
export class LabelledDiagramTile extends GameTile<LabelConfig> {
  declare linkDot?: LabelledDiagramDot
  declare private lineForGraphic: GameLine
  declare private isPlayingIncorrectShake: boolean

  protected override _create(): void {
    super._create()
    const { activityGame, place } = this.config
    const color = toLineColor(activityGame.getThemeController().getPrimaryColor())
    // The same line serves for the drag and, later, for the lasting link.
    this.lineForGraphic = new GameLine({ activityGame, color, thickness: this.stage.grow(LINE_THICKNESS) })
    this.setXY(place.x, place.y)
    this.getRootSprite().makeButton(
      {
        onPress: () => activityGame.getSoundController().playMouseClick(),
        onDrag: (pointer) => this.drawLineTo(pointer),
        onRelease: (pointer) => this.answer(this.findDotAt(pointer)),
        onCancel: () => this.lineForGraphic.erase(),
        onActivate: () => this.chooseByKeyboard(),
      },
      this.getName(),
    )
  }

  tweenMoveToTweenPoint(place: LabelPlace): void {
    // Compared by identity, so callers must pass the place objects they gave before, not copies.
    if (place === this.config.place) return
    // Set before the move starts, because drawLineTo takes the anchor's offset from it at each
    // step.
    this.config.place = place
    this.bringToTop()
    const move = { rootSprite: this.getRootSprite(), targetX: place.x, targetY: place.y }
    this.game
      .getTweenController()
      .tweenBasicMove(move)
      .onUpdateCallback(() => this.drawLink())
      .start()
  }

  private chooseByKeyboard(): void {
    const free = this.config.dots.filter(({ isSelected }) => !isSelected)
    carryByKeyboard(this.getRootSprite(), this.getName(), free, {
      onDrop: (dot) => {
        // The chosen dot is looked up again by its position, so dots on the same spot are treated
        // as they are for the pointer.
        this.answer(this.findDotAt(dot.getRootSprite().toWorld()))
        this.stage.recoverFocus()
      },
    })
  }

  /** The nearest within reach. */
  private findDotAt({ x, y }: Point): LabelledDiagramDot | undefined {
    const distanceTo = (dot: LabelledDiagramDot) => Math.hypot(dot.getWorldX() - x, dot.getWorldY() - y)
    const near = this.config.dots
      .filter((dot) => distanceTo(dot) <= dot.getReach())
      .sort((one, other) => distanceTo(one) - distanceTo(other))
    // A fitting dot wins over a slightly nearer one: with a wrong dot at 3 and the right one at 8,
    // 8 <= 3 + 6 holds and the right one is taken, but at 10 the wrong one is the answer. With
    // nothing in reach the result is undefined.
    return near.find((dot) => this.belongsTo(dot) && distanceTo(dot) <= distanceTo(near[0]!) + SAME_SPOT) ?? near[0]
  }

  private belongsTo(dot: LabelledDiagramDot): boolean {
    // Looks are compared, not rows, so labels that look the same may go to each other's dots. A
    // dot that is already joined takes no second label.
    return !dot.isSelected && dot.config.look === this.config.look
  }

  /** Empty ground costs nothing. */
  private answer(dot?: LabelledDiagramDot): void {
    // Cleared whatever the answer is; linkTo draws it afresh, to the centre of the dot and not to
    // the pointer.
    this.lineForGraphic.erase()
    if (dot && this.belongsTo(dot)) this.linkTo(dot)
    else if (dot) this._answeredIncorrect()
  }

  private linkTo(dot: LabelledDiagramDot): void {
    // Must come first, since drawLink reads it here and the owner reads it in onLinked.
    this.linkDot = dot
    this.getRootSprite().stopListening()
    this.drawLink()
    dot.selected()
    this.config.onLinked()
    this.game.getScoreController().onCorrectAnswer()
  }

  private _answeredIncorrect(): void {
    this.game.getScoreController().onIncorrectAnswer()
    // The wrong answer has been counted by now. Only a second shake is held back, as it would take
    // a displaced x for the label's own.
    if (this.isPlayingIncorrectShake) return
    this.isPlayingIncorrectShake = true
    this.game.getTweenController().playRefusal(this.getRootSprite(), this.getX(), () => {
      this.isPlayingIncorrectShake = false
    })
  }

  private drawLink(): void {
    if (this.linkDot) this.drawLineTo(this.linkDot.getRootSprite().toWorld())
  }

  private drawLineTo({ x, y }: Point): void {
    const { place, lineLayer } = this.config
    // The anchor's offset from its place is applied to where the label is now, so the line stays
    // attached during a move: with an anchor 46 to the right, a label passing x 200 starts its
    // line at 246.
    this.lineForGraphic.setStartPointXY(this.getX() + place.anchor.x - place.x, this.getY() + place.anchor.y - place.y)
    this.lineForGraphic.setEndPointXY(x, y)
    this.lineForGraphic.draw(lineLayer)
  }
}
