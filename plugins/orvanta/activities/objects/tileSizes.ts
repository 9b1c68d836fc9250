import type { GameItem } from '../engine/GameContent.ts'
import type { Stage } from '../kit/Stage.ts'
import { GAME_COMPONENTS } from './GAME_COMPONENTS.ts'

const { SIZES, EDGE_OFFSET, INNER_PADDING, OBJECT_ALIGNMENT_SIZES } = GAME_COMPONENTS.GAME_TILE
const { TEXT_OBJECT, CONTENT_SPACING } = OBJECT_ALIGNMENT_SIZES.LEFT
const PICTURE_HEIGHT = 84
const LEAST_PICTURE_HEIGHT = 68
const LARGEST = { WIDTH: 280, HEIGHT: 150 }

type Looks = Pick<GameItem, 'text' | 'image'>

/** One height for the tiles of a list: `fitting`, at which all are in sight, as far as each can be recognised and hit. */
export function fitTileHeight(stage: Stage, items: Looks[], width: number, fitting = Infinity): number {
  const recognizable = items.map(({ text, image }) => {
    const inner = width - 2 * INNER_PADDING
    const lines = text?.getLeastHeight(image ? inner * TEXT_OBJECT.WIDTH - CONTENT_SPACING : inner) ?? 0
    return Math.max(lines + 2 * INNER_PADDING + EDGE_OFFSET, image ? stage.grow(LEAST_PICTURE_HEIGHT) : 0)
  })
  const usual = items.some(({ image }) => image) ? PICTURE_HEIGHT : SIZES.MIN.HEIGHT
  const height = Math.min(Math.max(...recognizable, stage.grow(usual)), stage.grow(LARGEST.HEIGHT))
  return Math.min(height, Math.max(...recognizable, stage.touchSize, fitting))
}

/** Likewise one width, for tiles that stand side by side. */
export function fitTileWidth(stage: Stage, items: Looks[], height: number): number {
  let width: number = SIZES.MIN.WIDTH + 20
  while (width < LARGEST.WIDTH && fitTileHeight(stage, items, stage.grow(width)) > height) width += 20
  return stage.grow(width)
}
