/*
 * Lays out the timeline board: a background, the axis, and for each point a leader line, a caption
 * and a drop slot. The points arrive already sorted with a ratio along the axis, and spreadSlots
 * decides whether their slots take one row or two. All heights are worked out first, then the
 * parts are placed around the centre of the container. The result is `answers`, which the game
 * reads to fill its bank.
 */
import type { GameItem } from '../../engine/GameContent.ts'
import type { Point } from '../../kit/DisplayObject.ts'
import { type ContainerConfig, ContainerObject } from '../../objects/ContainerObject.ts'
import { DropContainer } from '../../objects/DropContainer.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'
import { type Answer, shareSlots } from '../../objects/TileBank.ts'
import { TimelineDemarcationLine } from './TimelineDemarcationLine.ts'
import { TimelineDemarcationPoint } from './TimelineDemarcationPoint.ts'
import { TimelineLine } from './TimelineLine.ts'
import { spreadSlots, type TimelinePoint } from './timelinePoints.ts'

export interface TimelineConfig extends ContainerConfig {
  points: TimelinePoint<GameItem>[]
}

const SIZES = {
  PADDING: 10,
  DOT: 26,
  /** Above the line, for the labels of its ends. */
  HEADROOM: 38,
  /** Below it, where the points' lines fan out to their slots. */
  FAN: 40,
  LABEL: 40,
  LONG_LABEL: 60,
  SLOT_GAP: 14,
  LEAST_SLOT_WIDTH: 130,
  TALLEST_ROW: 160,
}
/** In characters. */
const LONG_LABEL = 24

/** The line with its points, and below it a slot for each. A label stands over its slot, so that none covers another. */
export class TimelineContainer extends ContainerObject<TimelineConfig> {
  declare answers: Answer[]

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, points } = this.config
    const size = (name: keyof typeof SIZES) => this.stage.grow(SIZES[name])
    const length = width - 2 * size('PADDING')
    const { rowCount, slotWidth, places } = spreadSlots(
      points.length,
      length,
      size('LEAST_SLOT_WIDTH'),
      size('SLOT_GAP'),
    )
    const head = size('HEADROOM') + size('DOT') / 2 + size('FAN')
    // If grow left the sizes as they are, head would be 38 + 13 + 40 = 91. A height of 500 with
    // one row leaves 399, capped at 160. The content is then 91 + 160 + 10 = 261 high and centred
    // on 0, so fanEnd is 91 - 130.5 = -39.5 and the axis lies at -79.5.
    const rowHeight = Math.min((height - size('PADDING') - head) / rowCount, size('TALLEST_ROW'))
    const fanEnd = head - (head + rowCount * rowHeight + size('PADDING')) / 2
    const axisY = fanEnd - size('FAN')
    // One long label is enough to give all the points the taller band, which takes that height
    // from each slot and keeps the slots alike.
    const labelHeight = size(points.some(({ label }) => label.length > LONG_LABEL) ? 'LONG_LABEL' : 'LABEL')
    const slotSize = { width: slotWidth, height: rowHeight - labelHeight }

    this.place(new SpriteObject({ activityGame, spriteId: 'CONTENT_BACKGROUND', width, height }))
    const axis = new TimelineLine({ activityGame, timelineLength: length, startEndDotSize: size('DOT') })
    this.place(axis, 0, axisY)
    const slots = points.map((point, index) => {
      const { x, row } = places[index]!
      // Ratio 0 gives the start dot, 0.5 the middle and 1 the end dot, as the start's x is the
      // negative of the end's.
      const onAxis = { x: axis.getStartPointX() * (1 - 2 * point.ratio), y: axisY }
      const slotTop = fanEnd + row * rowHeight + labelHeight
      // Goes by index, not ratio: several points may share the ratio 0 or 1, but just the first
      // and the last get their label up at the axis.
      const isEnd = index === 0 || index === points.length - 1
      const room = isEnd
        ? { width: length * 0.48, height: size('HEADROOM') - 2 }
        : { width: slotWidth, height: labelHeight - 8 }
      const timelineStartEndPointSize = axis.getStartPointSize()
      const caption = new TimelineDemarcationPoint({
        activityGame,
        demarcationData: point,
        timelineStartEndPointSize,
        room,
      })
      const label = caption.getLabel()
      const labelTop = slotTop - (isEnd ? 0 : label.getHeight() + 6)
      // A line to the lower row goes down between two slots of the upper one.
      const bends = row > 0 ? [{ x, y: fanEnd }] : []
      // An end's leader runs down to its slot. Others stop 6 above their label.
      this.drawLeader([onAxis, ...bends, { x, y: labelTop }])
      if (isEnd) this.place(caption, (Math.sign(onAxis.x) * (length - label.getWidth())) / 2, axisY)
      else this.place(caption, x, slotTop - label.getHeight() / 2 - label.getY())
      const slot = new DropContainer({ activityGame, ...slotSize, name: point.label })
      return { ...point, slot: this.place(slot, x, slotTop + slotSize.height / 2) }
    })
    this.answers = shareSlots(slots)
  }

  /** With a dot at each of its corners. */
  private drawLeader(corners: Point[]): void {
    // The first corner has none before it and becomes a leg of no length, which leaves its dot: A,
    // B gives A to A and A to B.
    const legs = corners.map((end, index) => ({ start: corners[index - 1] ?? end, end }))
    for (const { start, end } of legs.toReversed()) {
      // Each leg is placed before its end is set, since setEndPointXY subtracts the leg's own
      // position.
      const leg = this.place(new TimelineDemarcationLine({ activityGame: this.game }), start.x, start.y)
      leg.setEndPointXY(end.x, end.y)
    }
  }
}
