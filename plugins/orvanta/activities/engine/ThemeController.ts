/*
 * Builds the picture assets of a game in its constructor, from the table of the theme, the table
 * of shared images and the background chosen for the activity. `preload` then starts their
 * loading, and the getters hand out these same objects. `getThemeComponents` decides on the
 * background when it is called, so it belongs after the loading.
 */
import { ACTIVITY_CONSTANTS } from '../ACTIVITY_CONSTANTS.ts'
import { IMAGE_ASSETS } from '../assets/IMAGE_ASSETS.ts'
import type { PictureEntry } from '../assets/pictureTable.ts'
import { THEME_COLORS, THEME_NAMES, type ThemeName } from '../assets/THEME_COLORS.ts'
import { THEME_COMPONENTS } from '../assets/THEME_COMPONENTS.ts'
import { ImageAsset } from '../objects/ImageAsset.ts'
import type { ActivityGame } from './ActivityGame.ts'
import { UnsupportedActivity } from './UnsupportedActivity.ts'

export type ThemeComponent = keyof typeof THEME_COMPONENTS
export type ImageAssetKey = keyof typeof IMAGE_ASSETS

/** A game's colours and pictures. */
export class ThemeController {
  private readonly theme: ThemeName
  private readonly themeComponents: Record<ThemeComponent, ImageAsset>
  private readonly imageAssets: Record<ImageAssetKey, ImageAsset>
  private readonly chosenBackground?: ImageAsset

  constructor(game: ActivityGame) {
    const theme = THEME_NAMES.find((name) => name === game.getTheme())
    // An unknown theme ends the construction before any asset is built. The search also narrows
    // the game's value to a `ThemeName`.
    if (!theme) throw new UnsupportedActivity(`The theme ${game.getTheme()} is unsupported...`)
    this.theme = theme
    this.themeComponents = listAssets(game, THEME_COMPONENTS, `${ACTIVITY_CONSTANTS.THEMES_LOCATION}/${theme}`)
    const { TILE, TITLE_BAR, CARD_BACK } = this.themeComponents
    // These three are tinted in the theme's primary colour. The configs are changed in place,
    // before a getter can hand the assets out.
    for (const { config } of [TILE, TITLE_BAR, CARD_BACK]) config.fill = this.getPrimaryColor()
    CARD_BACK.config.repeats = true
    this.imageAssets = listAssets(game, IMAGE_ASSETS, ACTIVITY_CONSTANTS.IMAGE_ASSET_LOCATION)
    const { themeMode, libraryBackground } = game.getBlobData()
    const { backgroundResourceId } = game.getPropsData().data
    // LIBRARY takes the library background and CUSTOM the resource of the activity. Another mode,
    // or an empty value in either, leaves `chosenBackground` unset, and the theme's own background
    // stays.
    const fileLocation = themeMode === 'LIBRARY' ? libraryBackground : themeMode === 'CUSTOM' && backgroundResourceId
    if (fileLocation) {
      this.chosenBackground = new ImageAsset({ engineGame: game.getEngineGame(), id: 'BACKGROUND', fileLocation })
    }
  }

  preload(): void {
    this.chosenBackground?.preload()
    // The theme's own background is loaded even if another is chosen, since it has to be there
    // when that one fails.
    for (const asset of [...Object.values(this.themeComponents), ...Object.values(this.imageAssets)]) asset.preload()
  }

  /** The theme's own background stands in for a chosen one that couldn't be loaded. */
  getThemeComponents(): Record<ThemeComponent, ImageAsset> {
    // The entry is replaced for good in the shared record. Whoever took BACKGROUND out of it
    // before the chosen one was loaded keeps the theme's own.
    if (this.chosenBackground?.isLoaded) this.themeComponents.BACKGROUND = this.chosenBackground
    return this.themeComponents
  }

  getImageAssets(): Record<ImageAssetKey, ImageAsset> {
    return this.imageAssets
  }

  /** Such as "#0B7AAB". */
  getPrimaryColor(): string {
    return THEME_COLORS[this.theme].primary
  }

  getSecondaryColor(): string {
    return THEME_COLORS[this.theme].shadow
  }
}

/**
 * Makes one asset for each table entry, under the entry's key, which also becomes the asset's id.
 * `Object.entries` loses the key type, and the cast at the end restores it.
 */
function listAssets<Key extends string>(game: ActivityGame, table: Record<Key, PictureEntry>, folder: string) {
  const engineGame = game.getEngineGame()
  const assets = Object.entries<PictureEntry>(table).map(([id, { FILE_DATA }]) => {
    const { image, width, height, nineSliceConfig } = FILE_DATA
    const fileLocation = `${folder}/${image}`
    return [id, new ImageAsset({ engineGame, id, fileLocation, nineSliceConfig, size: { width, height } })]
  })
  return Object.fromEntries(assets) as Record<Key, ImageAsset>
}
