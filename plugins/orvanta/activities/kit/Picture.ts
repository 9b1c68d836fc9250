/*
 * Shows an image on the page through CSS and draws it on a canvas for a picture of the stage. A
 * source with slices is made of nine parts, on the page by a border image and on the canvas by
 * crossing three columns with three rows. Without an image, the page gets a marker class and the
 * canvas a grey box.
 */
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { NineSliceConfig } from '../assets/pictureTable.ts'
import { DisplayObject } from './DisplayObject.ts'
import type { Stage } from './Stage.ts'

export interface PictureSource extends Size {
  /** Without it, a stand-in is shown. */
  image?: HTMLImageElement
  /** The rim that keeps its size while the middle stretches. */
  slices?: NineSliceConfig
  /** Its sides are repeated instead of stretched. */
  repeats?: boolean
  /** Lies under a sliced picture, so that a text on it can be read even without the file. */
  fill?: string
}

export class Picture extends DisplayObject {
  readonly source: PictureSource

  constructor(stage: Stage, source: PictureSource) {
    super(stage)
    this.source = source
    const { image, slices, repeats, fill } = source
    const { classList, style } = this.element
    classList.add('ov-game-picture')
    if (!image) classList.add('mod-missing', ...(slices ? [] : ['p-icon-no-image-icon']))
    else if (!slices) style.backgroundImage = cssUrl(image.src)
    else {
      const rim = [slices.top, slices.right, slices.bottom, slices.left]
      // The bare numbers cut the image in its own pixels, the px ones set the rim's width on the
      // page, and the fill keyword keeps the middle, which a border image otherwise drops.
      style.borderImage = `${cssUrl(image.src)} ${rim.join(' ')} fill / ${rim.join('px ')}px ${repeats ? 'round' : 'stretch'}`
    }
    if (fill && slices) Object.assign(style, { backgroundColor: fill, borderRadius: `${slices.top}px` })
    this.resize(source.width, source.height)
  }

  /** To whole pixels. Its children keep their size. */
  resize(width: number, height: number): void {
    this.setBox(Math.floor(width), Math.floor(height))
  }

  override paint(canvas: CanvasRenderingContext2D): void {
    const { image, slices } = this.source
    const { boxWidth: width, boxHeight: height } = this
    if (!image || !isReadable(image)) {
      canvas.fillStyle = 'lightgray'
      canvas.fillRect(-width / 2, -height / 2, width, height)
    } else if (!slices) {
      canvas.drawImage(image, -width / 2, -height / 2, width, height)
    } else {
      // A box too small for both rims shrinks them alike: at width 30 with 20 on each side the
      // factor is 0.75, so the rims take 15 each and the middle nothing.
      const shrink = Math.min(1, width / (slices.left + slices.right), height / (slices.top + slices.bottom))
      for (const [sx, sw, x, w] of slice(image.naturalWidth, width, slices.left, slices.right, shrink)) {
        for (const [sy, sh, y, h] of slice(image.naturalHeight, height, slices.top, slices.bottom, shrink)) {
          canvas.drawImage(image, sx, sy, sw, sh, x, y, w, h)
        }
      }
    }
  }
}

type Strip = [sourceStart: number, sourceLength: number, start: number, length: number]

/**
 * Cuts one axis into rim, middle and rim, centred on 0. At shrink 1, a source of 100 shown at 200
 * with rims 20 and 30 puts 0 to 20 at -100, stretches 20 to 70 from -80 to 70, and puts 70 to 100
 * at 70.
 */
function slice(sourceLength: number, length: number, first: number, last: number, shrink: number): Strip[] {
  const [start, end] = [-length / 2 + first * shrink, length / 2 - last * shrink]
  return [
    [0, first, -length / 2, first * shrink],
    [first, sourceLength - first - last, start, end - start],
    [sourceLength - last, last, end, last * shrink],
  ]
}

const readable = new WeakMap<HTMLImageElement, boolean>()

/** One picture from another site would lock the whole canvas. */
function isReadable(image: HTMLImageElement): boolean {
  if (!readable.has(image)) {
    // Tried on a canvas of its own, as a taint can't be undone; reading a pixel back throws if
    // there is one.
    const trial = document.createElement('canvas').getContext('2d')!
    try {
      trial.drawImage(image, 0, 0, 1, 1)
      trial.getImageData(0, 0, 1, 1)
      readable.set(image, true)
    } catch {
      readable.set(image, false)
    }
  }
  return readable.get(image) === true
}
