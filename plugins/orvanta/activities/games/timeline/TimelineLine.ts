/*
 * Draws the timeline's axis as two lines on top of each other with a dot at either end. The
 * container also asks it for the start position and the dot size, to place the points and their
 * labels along the same line.
 */
import { GAME_COMPONENTS } from '../../objects/GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from '../../objects/GameObject.ts'
import { GameLine, toLineColor } from '../../objects/geometry/GameLine.ts'
import { GamePoint } from '../../objects/geometry/GamePoint.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { SpriteObject } from '../../objects/SpriteObject.ts'

export interface TimelineLineConfig extends GameObjectConfig {
  timelineLength: number
  startEndDotSize: number
}

/** A white line between two dots, which lie inside its length. */
export class TimelineLine extends GameObject<TimelineLineConfig> {
  protected override _initializeConfig(config: TimelineLineConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'timelineLength', 'startEndDotSize')
  }

  protected override _create(): void {
    super._create()
    const { activityGame, timelineLength, startEndDotSize: size } = this.config
    const root = this.getRootSprite()
    const start = this.getStartPointX()
    const ends = { activityGame, startPoint: new GamePoint(start), endPoint: new GamePoint(-start) }
    root.setBox(timelineLength, size)
    // On its own, white wouldn't show on the pale panel.
    const rim = toLineColor(activityGame.getThemeController().getSecondaryColor())
    // The rim goes first and the white line over it. At a dot size of 26 they are 11.7 and 4.68
    // thick, which leaves about 3.5 of rim on each side.
    new GameLine({ ...ends, color: rim, thickness: size * 0.45 }).draw(root)
    new GameLine({ ...ends, color: GAME_COMPONENTS.LINE.COLORS.WHITE, thickness: size * 0.18 }).draw(root)
    for (const x of [start, -start]) {
      this.place(new SpriteObject({ activityGame, spriteId: 'TIMELINE_START_END_DOT', width: size, height: size }), x)
    }
  }

  /** Of the start dot's centre. The end dot's is its mirror. */
  getStartPointX(): number {
    // Half a dot inside the left edge, measured from the middle: a length of 700 and a dot of 26
    // give -337, so the dot's outer side touches -350.
    return (this.config.startEndDotSize - this.config.timelineLength) / 2
  }

  getStartPointSize(): number {
    return this.config.startEndDotSize
  }
}
