/*
 * Sets up a picture with numbered dots and the labels to be joined to them. The order in create
 * matters: the layout fills the places and gives the picture its area, the dots need the box of
 * the fitted picture, and the labels need both places and dots. From then on the index ties
 * everything together, as the k-th of the items in the game data stands at the k-th place. When a
 * label is joined, the items are put in a new order and each label moves to the place of its new
 * index.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { ActivityGame } from '../../engine/ActivityGame.ts'
import { type Area, splitArea } from '../../engine/buildLayout.ts'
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
/** Labels below the picture. */
const IN_ROW = 3
/** How far inside a label its line begins. */
const ANCHOR_PADDING = 4
/** Around the picture on an upright stage, where it has little room between the labels. */
const NARROW_PADDING = 8
/** Dots that are no further apart in height than about this share of the picture are read as one line. */
const READING_LINE = 0.05

interface LabelLayout {
  pictureArea: Area
  /** Of a label. */
  size: Size
}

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
    const points = pointsOf(this.getBlobData())
    // Points are looked up by the item's ordinal, before sorting changes the order. Each item must
    // have a point here, as its position is read without a check for null.
    const rows = this.getRows()
      .map(([item]) => ({ item: item!, point: points[item!.ordinal]! }))
      .sort((one, other) => inReadingOrder(one.point, other.point))
    const items = rows.map(({ item }) => item)

    const { pictureArea, size } = stage.isUpright ? this.layOutLabelsBelow(items) : this.layOutLabelsBeside(items)
    const picture = this.showPicture(pictureArea)
    const pictureLength = Math.max(picture.getWidth(), picture.getHeight())
    // Added after the picture and before the dots and labels, because the order of adding decides
    // what covers what.
    const lineLayer = stage.world.addChild(new DisplayObject(stage))
    const dots = rows.map(({ item, point }, index) => {
      const name = stringFormat(lang.activity.player.games.labelledDiagram.point, index + 1)
      const dot = new LabelledDiagramDot({ activityGame: this, name, look: item.look, pictureLength })
      // The box starts at its top left corner: a point at 0.25 and 0.5 on a box of 400 by 300 at
      // 100, 50 puts the dot at 200, 200.
      const { x, y, width, height } = picture.getBoundingBox()
      dot.setXY(x + point.left * width, y + point.top * height)
      return dot
    })

    // The index is the one after shuffling, so a label's place tells nothing about the number of
    // its dot. The tiles are stored in this same order, on which _swapLabels relies.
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
    // Left undefined, the padding falls back to the panel's own default.
    const innerPadding = this.getEngineGame().isUpright ? NARROW_PADDING : undefined
    const panel = new ContentBackgroundContainer({ activityGame: this, ...area, innerPadding })
    const picture = new SpriteObject({ activityGame: this, sprite: this.picture, ...OWN_SIZE })
    picture.resizeMaintainingAspectRatio(panel.getContentAreaWidth(), panel.getContentAreaHeight())
    panel.setXY(area.x, area.y)
    // No spacing mode was given, so the panel doesn't shift the picture along an axis.
    panel.addGameObject(picture)
    return picture
  }

  /** In rows below a picture that is as wide as the stage. */
  private layOutLabelsBelow(items: GameItem[]): LabelLayout {
    const stage = this.getEngineGame()
    const { contentArea } = this.getLayoutController().getLayout<'LABELLED_DIAGRAM_GAME'>().areas
    const gap = stage.grow(LABEL_SPACING.LEAST)
    const rowCount = Math.ceil(items.length / IN_ROW)
    // Three columns and the two gaps between them fill the width: 320 with a gap of 10 gives (320
    // + 10) / 3 - 10 = 100 for each label.
    const width = (contentArea.width + gap) / IN_ROW - gap
    const height = fitTileHeight(stage, items, width)
    const labelsHeight = rowCount * (height + gap)
    // The picture gets the height that the rows of labels and their gaps leave over.
    const [pictureArea, labels] = splitArea(contentArea, contentArea.height - labelsHeight - gap, gap)
    this.places = items.map((_, index) => {
      const [row, column] = [Math.floor(index / IN_ROW), index % IN_ROW]
      // A last row that isn't full is centred: with 5 items the second row holds 2, half a step to
      // the left and half a step to the right of the middle.
      const inRow = Math.min(IN_ROW, items.length - row * IN_ROW)
      const x = labels.x + (column - (inRow - 1) / 2) * (width + gap)
      const y = labels.y + (row - (rowCount - 1) / 2) * (height + gap)
      // The line leaves at the top, the side that faces the picture.
      return { x, y, anchor: { x, y: y - height / 2 + ANCHOR_PADDING } }
    })
    return { pictureArea, size: { width, height } }
  }

  /** First down the left and then down the right. Where no label stands on the right, the picture has that room too. */
  private layOutLabelsBeside(items: GameItem[]): LabelLayout {
    const stage = this.getEngineGame()
    const { areas, contentSpacing } = this.getLayoutController().getLayout<'LABELLED_DIAGRAM_GAME'>()
    const { leftLabelArea: left, gameContentArea: middle, rightLabelArea: right } = areas.contentArea
    // When no label goes to the right, the picture takes over that column and the spacing before
    // it. An area's x is its centre, so it moves by half of the gain: x 300 and width 200 with 100
    // to spare become 350 and 300, and the left edge stays at 200.
    const spare = items.length > MAX_ITEMS_PER_SECTION ? 0 : right.width + contentSpacing.width
    const pictureArea = { ...middle, x: middle.x + spare / 2, width: middle.width + spare }
    const leftCount = Math.min(items.length, MAX_ITEMS_PER_SECTION)
    // Labels have one gap fewer than their number, so one is added before dividing. For 3 labels
    // in a height of 306 the room is 312 / 3 = 104, which leaves at most 98 for each: 3 * 98 + 2 *
    // 6 = 306.
    const room = (left.height + LABEL_SPACING.LEAST) / leftCount
    const height = Math.min(fitTileHeight(stage, items, left.width), room - LABEL_SPACING.LEAST)
    // Low labels spread out, but no further than the largest spacing and the room allow.
    const pitch = Math.min(room, height + stage.grow(LABEL_SPACING.MOST))
    // With towardsPicture 1 for the left column and -1 for the right, the anchor lies just inside
    // the edge that faces the picture. A label 100 wide at x 60 on the left has it at 60 + 46 =
    // 106.
    const column = ({ x, y: middle, width }: Area, count: number, towardsPicture: number) =>
      Array.from({ length: count }, (_, index) => {
        const y = middle + (index - (count - 1) / 2) * pitch
        return { x, y, anchor: { x: x + towardsPicture * (width / 2 - ANCHOR_PADDING), y } }
      })
    this.places = [...column(left, leftCount, 1), ...column(right, items.length - leftCount, -1)]
    return { pictureArea, size: { width: left.width, height } }
  }

  private _swapLabels(): void {
    const anchors = this.places.map(({ anchor }) => anchor)
    // A label that isn't joined yet gives no end, so uncross leaves it where it is.
    const items = uncross(this.gameData.items, anchors, ({ linkDot }) => linkDot?.getRootSprite().toWorld())
    // The new order must be stored, since the next swap again takes an item's index for its place.
    this.setGameData({ items })
    for (const [index, label] of items.entries()) label.tweenMoveToTweenPoint(this.places[index]!)
  }
}

function inReadingOrder(one: DiagramPoint, other: DiagramPoint): number {
  // Rounding into bands gives a consistent order, which comparing the difference with a tolerance
  // would not. Tops of 0.41 and 0.42 both fall in band 8, so the left one comes first; 0.44 falls
  // in band 9 and comes after them.
  return Math.round(one.top / READING_LINE) - Math.round(other.top / READING_LINE) || one.left - other.left
}
