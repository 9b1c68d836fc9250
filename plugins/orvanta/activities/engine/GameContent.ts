import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { shuffleArray } from '#foundation/utils/shuffleArray.ts'
import { lookOf } from '../document/checkRows.ts'
import type { ActivityColumn } from '../document/LearningActivity.ts'
import { GAME_COMPONENTS } from '../objects/GAME_COMPONENTS.ts'
import { ImageAsset } from '../objects/ImageAsset.ts'
import { OWN_SIZE, SpriteObject } from '../objects/SpriteObject.ts'
import { TextObject } from '../objects/TextObject.ts'
import type { ActivityGame } from './ActivityGame.ts'
import type { SelectedItem } from './selectRows.ts'

/** A cell of the table, ready to be shown. Its objects are on the stage only once something holds them. */
export interface GameItem {
  /** The row in the activity's table. */
  ordinal: number
  text?: TextObject
  image?: SpriteObject
  extra: Record<string, unknown>
  /** The same for items that look alike. */
  look: string
}

const { MAX } = GAME_COMPONENTS.SPRITE.SIZE.USER_IMAGES

/** Begins to load the pictures of the rows that are played. The answer makes their objects, once those have come. */
export function preloadContent(
  game: ActivityGame,
  columns: ActivityColumn<SelectedItem>[],
): () => ActivityColumn<GameItem>[] {
  const engineGame = game.getEngineGame()
  const addresses = new Set(columns.flatMap(({ items }) => items.flatMap(({ image }) => image || [])))
  // Numbered by chance, or their names would give the order away.
  const assets = new Map(
    shuffleArray([...addresses], game.random).map((address, index) => {
      const name = stringFormat(lang.activity.player.tiles.picture, index + 1)
      return [address, new ImageAsset({ engineGame, id: address, fileLocation: address, name }).preload()]
    }),
  )
  return () =>
    columns.map(({ ordinal, items }) => ({
      ordinal,
      items: items.map((item) => createItem(game, item, assets.get(item.image ?? ''))),
    }))
}

function createItem(activityGame: ActivityGame, item: SelectedItem, sprite?: ImageAsset): GameItem {
  const text = item.text?.trim() ? new TextObject({ activityGame, text: item.text }) : undefined
  const image = sprite && new SpriteObject({ activityGame, sprite, ...OWN_SIZE })
  image?.resizeMaintainingAspectRatio(Math.min(image.getWidth(), MAX.WIDTH), Math.min(image.getHeight(), MAX.HEIGHT))
  for (const part of [text, image]) part?.getRootSprite().remove()
  return { ordinal: item.ordinal, text, image, extra: item.extra, look: lookOf(item) }
}

/** The text of a cell, without the blanks around it. */
export function textOf(item?: GameItem): string {
  return item?.text?.config.text.trim() ?? ''
}

/** What a cell shows, in words. */
export function nameOfItem(item?: GameItem): string {
  return textOf(item) || (item?.image?.getName() ?? '')
}
