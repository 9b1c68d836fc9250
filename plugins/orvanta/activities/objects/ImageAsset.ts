import type { Size } from '#foundation/utils/geometry.ts'
import type { NineSliceConfig } from '../assets/pictureTable.ts'
import { Picture, type PictureSource } from '../kit/Picture.ts'
import type { Stage } from '../kit/Stage.ts'
import { requireConfig } from './requireConfig.ts'

export interface ImageAssetConfig extends Pick<PictureSource, 'repeats' | 'fill'> {
  engineGame: Stage
  id: string
  fileLocation: string
  nineSliceConfig?: NineSliceConfig
  /** Given for the game's own pictures, whose layout must hold even when a file is missing. */
  size?: Size
  /** What screen readers call it. Without one it is scenery. */
  name?: string
}

const STAND_IN_SIZE = { width: 200, height: 150 }

/** One picture file, of which any number of sprites can be made once it has loaded. */
export class ImageAsset {
  readonly config: ImageAssetConfig
  private image?: HTMLImageElement

  constructor(config: ImageAssetConfig) {
    requireConfig(config, 'engineGame', 'id', 'fileLocation')
    this.config = config
  }

  /** The game is created only when all that was begun in its `preload` has come or failed. */
  preload(): this {
    void this.config.engineGame.loadPicture(this.config.fileLocation).then((image) => {
      this.image = image
    })
    return this
  }

  get isLoaded(): boolean {
    return this.image !== undefined
  }

  create(): Picture {
    const { engineGame, nineSliceConfig, size, name, repeats, fill } = this.config
    const { image } = this
    const ownSize = image?.naturalWidth ? { width: image.naturalWidth, height: image.naturalHeight } : STAND_IN_SIZE
    const picture = new Picture(engineGame, { image, slices: nineSliceConfig, repeats, fill, ...(size ?? ownSize) })
    if (name) picture.describe('img', name)
    return picture
  }
}
