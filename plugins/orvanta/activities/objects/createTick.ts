/*
 * Lays an icon at 0.6 of the disc's side over the disc, both scaled with the stage, and returns
 * the disc, which carries the icon along when it is moved.
 */
import type { ActivityGame } from '../engine/ActivityGame.ts'
import { SpriteObject } from './SpriteObject.ts'

/** The mark of something solved: a white tick on a green disc. */
export function createTick(activityGame: ActivityGame, size = 28): SpriteObject {
  const assets = activityGame.getThemeController().getImageAssets()
  const square = (share: number) => {
    const side = activityGame.getEngineGame().grow(size * share)
    return { activityGame, width: side, height: side }
  }
  const disc = new SpriteObject({ ...square(1), sprite: assets.SCORE_HUD_CORRECT_SCORE_BACKGROUND })
  disc.place(new SpriteObject({ ...square(0.6), sprite: assets.CORRECT_ANSWER_ICON }))
  return disc
}
