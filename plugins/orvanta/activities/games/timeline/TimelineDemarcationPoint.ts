/*
 * Shows the label of one timeline point, shrunk to the room it is given and shifted off the
 * object's origin by half its height plus half a dot. The container places the object and asks for
 * the label again to line it up with a slot.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import { FONTS } from '../../objects/GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from '../../objects/GameObject.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { TextObject } from '../../objects/TextObject.ts'
import type { DemarcationData } from './timelinePoints.ts'

export interface DemarcationPointConfig extends GameObjectConfig {
  demarcationData: DemarcationData
  timelineStartEndPointSize: number
  /** A long label is fitted into it. */
  room: Size
}

const FONT_SIZE = 22

/** The label of a point: above the point at the line's two ends, else below it. */
export class TimelineDemarcationPoint extends GameObject<DemarcationPointConfig> {
  declare private label: TextObject

  protected override _initializeConfig(config: DemarcationPointConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'demarcationData', 'timelineStartEndPointSize')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, demarcationData, timelineStartEndPointSize, room } = this.config
    this.label = new TextObject({ activityGame, text: demarcationData.label, color: FONTS.COLORS.WHITE })
    // Has to come before the placing below, which uses the fitted height.
    this.label.fitInto(room.width, room.height, FONT_SIZE)
    this.label.useTextOutline(true)
    // Comparing exactly is fine here: the earliest time gives 0 / span and the latest span / span.
    // A label 30 high with a dot of 26 moves by 28, so its near edge clears the dot's radius of
    // 13.
    const side = this.getRatio() === 0 || this.getRatio() === 1 ? -1 : 1
    this.place(this.label, 0, (side * (this.label.getHeight() + timelineStartEndPointSize)) / 2)
  }

  getRatio(): number {
    return this.config.demarcationData.ratio
  }

  getLabel(): TextObject {
    return this.label
  }
}
