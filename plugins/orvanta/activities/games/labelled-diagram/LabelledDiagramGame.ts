import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { ActivityGame } from '../../engine/ActivityGame.ts'
import type { Area } from '../../engine/buildLayout.ts'
import type { GameItem } from '../../engine/GameContent.ts'
import { DisplayObject } from '../../kit/DisplayObject.ts'
import { ImageAsset } from '../../objects/ImageAsset.ts'
import { OWN_SIZE, SpriteObject } from '../../objects/SpriteObject.ts'
import { shuffleUnsolved } from '../../objects/shuffleUnsolved.ts'
import { fitTileHeight } from '../../objects/tileSizes.ts'
import { ContentBackgroundContainer } from './ContentBackgroundContainer.ts'
import { type DiagramPoint, pictureOf, pointsOf } from './diagramData.ts'
import { LabelledDiagramDot } from './LabelledDiagramDot.ts'
import { LabelledDiagramTile, type LabelPlace } from './LabelledDiagramTile.ts'
import { uncross } from './uncross.ts'

const { MAX_ITEMS_PER_SECTION } = ACTIVITY_CONSTANTS.GAMES.LABELLED_DIAGRAM.SECTIONS
const LABEL_SPACING = { LEAST: 6, MOST: 24 }
/** How far inside a label its line begins. */
const ANCHOR_PADDING = 4
/** Around the picture on an upright stage, where it has little room between the labels. */
const NARROW_PADDING = 8
/** Dots that are no further apart in height than about this share of the picture are read as one line. */
const READING_LINE = 0.05

/** Each label is joined to its dot on a picture. The labels change places so that no lines cross. */
export class LabelledDiagramGame extends ActivityGame<{ items: LabelledDiagramTile[] }> {
  private picture!: ImageAsset
  /** The k-th is where the k-th of the items stands. */
  private places: LabelPlace[] = []

  override preload(): void {
    super.preload()
    const fileLocation = pictureOf(this.getBlobData()) ?? ''
    const name = lang.activity.player.games.labelledDiagram.picture
    this.picture = new ImageAsset({ engineGame: this.getEngineGame(), id: 'diagram', fileLocation, name }).preload()
  }

  protected override initializeGameInformation(): void {
    this.setGameInformation(lang.activity.player.games.labelledDiagram)
  }

  override create(): void {
    super.create()
    const stage = this.getEngineGame()
    const { areas, contentSpacing } = this.getLayoutController().getLayout<'LABELLED_DIAGRAM_GAME'>()
    const { leftLabelArea: left, gameContentArea: middle, rightLabelArea: right } = areas.contentArea
    const points = pointsOf(this.getBlobData())
    const rows = this.getRows()
      .map(([item]) => ({ item: item!, point: points[item!.ordinal]! }))
      .sort((one, other) => inReadingOrder(one.point, other.point))
    const items = rows.map(({ item }) => item)

    // Where no label stands on the right, the picture has that room too.
    const spare = items.length > MAX_ITEMS_PER_SECTION ? 0 : right.width + contentSpacing.width
    const picture = this.showPicture({ ...middle, x: middle.x + spare / 2, width: middle.width + spare })
    const pictureLength = Math.max(picture.getWidth(), picture.getHeight())
    const lineLayer = stage.world.addChild(new DisplayObject(stage))
    const dots = rows.map(({ item, point }, index) => {
      const name = stringFormat(lang.activity.player.games.labelledDiagram.point, index + 1)
      const dot = new LabelledDiagramDot({ activityGame: this, name, look: item.look, pictureLength })
      const { x, y, width, height } = picture.getBoundingBox()
      dot.setXY(x + point.left * width, y + point.top * height)
      return dot
    })

    const size = { width: left.width, height: this.layOutLabels(items, left, right) }
    const labels = shuffleUnsolved(items, ({ look }) => look, this.random).map(({ text, image, look }, index) => {
      const label = { textObject: text, spriteObject: image, look, place: this.places[index]! }
      const onLinked = () => this._swapLabels()
      return new LabelledDiagramTile({ activityGame: this, ...size, ...label, dots, lineLayer, onLinked })
    })
    this.setGameData({ items: labels })
  }

  override setMaxScore(): void {
    this.getScoreController().setMaxScore(this.gameData.items.length)
  }

  private showPicture(area: Area): SpriteObject {
    const innerPadding = this.getEngineGame().isUpright ? NARROW_PADDING : undefined
    const panel = new ContentBackgroundContainer({ activityGame: this, ...area, innerPadding })
    const picture = new SpriteObject({ activityGame: this, sprite: this.picture, ...OWN_SIZE })
    picture.resizeMaintainingAspectRatio(panel.getContentAreaWidth(), panel.getContentAreaHeight())
    panel.setXY(area.x, area.y)
    panel.addGameObject(picture)
    return picture
  }

  /** Makes the places, first down the left and then down the right, and answers with a label's height. */
  private layOutLabels(items: GameItem[], left: Area, right: Area): number {
    const stage = this.getEngineGame()
    const leftCount = Math.min(items.length, MAX_ITEMS_PER_SECTION)
    const room = (left.height + LABEL_SPACING.LEAST) / leftCount
    const height = Math.min(fitTileHeight(stage, items, left.width), room - LABEL_SPACING.LEAST)
    const pitch = Math.min(room, height + stage.grow(LABEL_SPACING.MOST))
    const column = ({ x, y: middle, width }: Area, count: number, towardsPicture: number) =>
      Array.from({ length: count }, (_, index) => {
        const y = middle + (index - (count - 1) / 2) * pitch
        return { x, y, anchor: { x: x + towardsPicture * (width / 2 - ANCHOR_PADDING), y } }
      })
    this.places = [...column(left, leftCount, 1), ...column(right, items.length - leftCount, -1)]
    return height
  }

  private _swapLabels(): void {
    const anchors = this.places.map(({ anchor }) => anchor)
    const items = uncross(this.gameData.items, anchors, ({ linkDot }) => linkDot?.getRootSprite().toWorld())
    this.setGameData({ items })
    for (const [index, label] of items.entries()) label.tweenMoveToTweenPoint(this.places[index]!)
  }
}

function inReadingOrder(one: DiagramPoint, other: DiagramPoint): number {
  return Math.round(one.top / READING_LINE) - Math.round(other.top / READING_LINE) || one.left - other.left
}
