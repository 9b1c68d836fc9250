/*
 * Draws a raised tile and fits a picture and a text onto its face. Construction fills in the
 * defaults, stacks shadows, face and content, and then calls `resize`, which does all the
 * measuring and placing. Each later `resize` lays the content out again from the face's new size,
 * either centred with the text as a caption or with picture and text in separate shares of the
 * face.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import { FONTS, GAME_COMPONENTS } from './GAME_COMPONENTS.ts'
import { GameObject, type GameObjectConfig } from './GameObject.ts'
import { SpriteObject } from './SpriteObject.ts'
import type { TextObject } from './TextObject.ts'

const { SIZES, EDGE_OFFSET, SHADOW_OFFSET, INNER_PADDING, OBJECT_ALIGNMENT, OBJECT_ALIGNMENT_SIZES } =
  GAME_COMPONENTS.GAME_TILE

export type TileAlignment = keyof typeof OBJECT_ALIGNMENT

export interface TileConfig extends GameObjectConfig, Partial<Size> {
  spriteObject?: SpriteObject
  textObject?: TextObject
  /** Where the picture stands; in the centre, the text lies on its lower edge. */
  objectAlignment?: TileAlignment
  /** At each size it takes the alignment that suits its proportions and leaves its text room. */
  choosesAlignment?: boolean
  useDynamicFontSize?: boolean
  useWordWrap?: boolean
}

/** A raised tile with a picture, a text or both. Its height includes its lower edge. */
export class GameTile<Config extends TileConfig = TileConfig> extends GameObject<Config> {
  /**
   * Narrows the type only: `_initializeConfig` has filled in these three before anything else
   * reads them.
   */
  declare config: Config & Size & { objectAlignment: TileAlignment }
  declare private face: SpriteObject
  declare private shadows: SpriteObject[]

  protected override _initializeConfig(config: Config): void {
    // Must come first, because `stage` is reached through the configuration that this call stores.
    // The defaults are written into the caller's own object.
    super._initializeConfig(config)
    config.width ??= this.stage.grow(SIZES.MIN.WIDTH)
    config.height ??= this.stage.grow(SIZES.MIN.HEIGHT)
    config.objectAlignment ??= 'CENTER'
    config.useDynamicFontSize ??= true
    config.useWordWrap ??= true
    if (!(config.objectAlignment in OBJECT_ALIGNMENT)) {
      throw new Error('The config for property for objectAlignment is invalid...')
    }
  }

  protected override _create(): void {
    super._create()
    const { activityGame, width, height, spriteObject, textObject } = this.config
    this.shadows = [
      this.place(new SpriteObject({ activityGame, spriteId: 'TILE_DROP_SHADOW' }), 0, SHADOW_OFFSET),
      this.place(new SpriteObject({ activityGame, spriteId: 'TILE_SHADOW' })),
    ]
    // The face is `EDGE_OFFSET` lower in height and raised by half of that, so the tops meet and
    // the edge shows below. At a height of 56 it is 50 high and reaches from -28 to 22, while the
    // shadow goes on to 28.
    this.face = this.place(new SpriteObject({ activityGame, spriteId: 'TILE' }), 0, -EDGE_OFFSET / 2)
    if (spriteObject) this.face.place(spriteObject)
    if (textObject) this.face.place(textObject).setFontColor(FONTS.COLORS.WHITE)
    this.resize(width, height)
  }

  getSpriteObject(): SpriteObject | undefined {
    return this.config.spriteObject
  }

  getTextObject(): TextObject | undefined {
    return this.config.textObject
  }

  /** What it shows, in words. */
  getName(): string {
    // An empty text still counts as the name; only a missing one gives way to the picture's.
    return this.config.textObject?.config.text ?? this.config.spriteObject?.getName() ?? ''
  }

  resize(width: number, height: number): void {
    // The face goes first, since the inner size that the alignments work with is read from it.
    this.face.resize(width, height - EDGE_OFFSET)
    for (const shadow of this.shadows) shadow.resize(width, height)
    this.getRootSprite().setBox(width, height)
    this.resizeBoundingBox(width, height)
    const objectAlignment = this.config.choosesAlignment ? this.chooseAlignment() : this.config.objectAlignment
    this.config.textObject?.setTextAlignment(FONTS.ALIGNMENT[objectAlignment === 'LEFT' ? 'LEFT' : 'CENTER'])
    if (objectAlignment === 'CENTER') this.alignInCenter()
    else this.alignSideBySide(objectAlignment)
  }

  /** Fits picture and text to the whole face, without moving them. */
  _resizeContent(): void {
    const { width, height } = this.getInnerSize()
    this.config.spriteObject?.resizeMaintainingAspectRatio(width, height)
    this.fitText(width, height)
  }

  /**
   * Tries the better suited of two layouts first, then the other, and centres the content if the
   * text fits in neither. An inner size of 112 by 42 is wider than 1.8 * 42 = 75.6, so `LEFT` is
   * tried first, with 112 * 0.7 - 8 = 70.4 of width for the text.
   */
  private chooseAlignment(): TileAlignment {
    const { spriteObject, textObject } = this.config
    if (!spriteObject || !textObject) return 'CENTER'
    const { width, height } = this.getInnerSize()
    const suited = width > 1.8 * height ? (['LEFT', 'TOP'] as const) : (['TOP', 'LEFT'] as const)
    const hasRoom = (alignment: 'LEFT' | 'TOP') => {
      const { WIDTH, HEIGHT } = OBJECT_ALIGNMENT_SIZES[alignment].TEXT_OBJECT
      return textObject.getLeastHeight(width * WIDTH - OBJECT_ALIGNMENT_SIZES.LEFT.CONTENT_SPACING) <= height * HEIGHT
    }
    return suited.find(hasRoom) ?? 'CENTER'
  }

  private alignInCenter(): void {
    const { spriteObject, textObject } = this.config
    // Clears the offsets of an earlier layout, as fitting changes sizes only.
    for (const part of [spriteObject, textObject]) part?.setXY(0, 0)
    this._resizeContent()
    if (spriteObject && textObject) captionPicture(spriteObject, textObject)
  }

  private alignSideBySide(alignment: Exclude<TileAlignment, 'CENTER'>): void {
    const { spriteObject, textObject } = this.config
    const { width, height } = this.getInnerSize()
    const { SPRITE_OBJECT, TEXT_OBJECT } = OBJECT_ALIGNMENT_SIZES[alignment]
    const spacing = alignment === 'LEFT' ? OBJECT_ALIGNMENT_SIZES.LEFT.CONTENT_SPACING : 0
    const [pictureWidth, pictureHeight] = spriteObject
      ? [width * SPRITE_OBJECT.WIDTH, height * SPRITE_OBJECT.HEIGHT]
      : [0, 0]
    const [textWidth, textHeight] = [width * TEXT_OBJECT.WIDTH - spacing, height * TEXT_OBJECT.HEIGHT]
    spriteObject?.resizeMaintainingAspectRatio(pictureWidth, pictureHeight)
    this.fitText(textWidth, textHeight)
    const side = alignment === 'LEFT' || alignment === 'TOP' ? -1 : 1
    if (alignment === 'TOP' || alignment === 'BOTTOM') {
      spriteObject?.setXY(0, (side * (height - pictureHeight)) / 2)
      textObject?.setXY(0, side * (height / 2 - pictureHeight - textHeight / 2))
      return
    }
    // On the left the text's real width counts, measured after fitting, so that a short text stays
    // beside its picture. With an inner width of 112 the picture ends at -22.4 and the text starts
    // at -14.4, however wide it is.
    const takenWidth = alignment === 'LEFT' ? (textObject?.getWidth() ?? 0) : textWidth
    spriteObject?.setXY((side * (width - pictureWidth)) / 2, 0)
    textObject?.setXY(side * (width / 2 - pictureWidth - spacing - takenWidth / 2), 0)
  }

  private fitText(width: number, height: number): void {
    const { textObject, useWordWrap, useDynamicFontSize } = this.config
    if (useWordWrap) textObject?.wordWrap(width)
    if (useDynamicFontSize) textObject?.setFontSizeDynamic(width, height)
  }

  private getInnerSize(): Size {
    return { width: this.face.getWidth() - 2 * INNER_PADDING, height: this.face.getHeight() - 2 * INNER_PADDING }
  }
}

/** Lays a text on the lower edge of its picture, white with an outline. One that is higher stays in the middle. */
export function captionPicture(picture: SpriteObject, text: TextObject): void {
  text.setFontColor(FONTS.COLORS.WHITE)
  text.useTextOutline(true)
  // For a picture 42 high and a text 20 high the shift is 11, which brings both lower edges to 21.
  // Both must have their final sizes by now.
  text.setY(picture.getY() + Math.max(0, picture.getHeight() - text.getHeight()) / 2)
}
