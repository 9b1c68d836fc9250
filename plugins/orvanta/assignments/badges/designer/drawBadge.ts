/*
 * Draws a badge from its metadata, both for the canvas on the page and for the PNG that is stored.
 * Measures are in units of a 256 square, which `drawBadge` scales to the canvas it gets. It draws
 * at once and waits for nothing, so picture and font must be loaded before, as `renderBadge` does.
 */
import { readableOn } from '#foundation/utils/readableOn.ts'
import type { BadgeMetadata } from '../model/badgeRecords.ts'
import { BadgeImageCatalog } from './BadgeImageCatalog.ts'
import { shapeOf } from './shapes.ts'

/** The side of the stored picture, and the unit of all measures here. */
export const PICTURE_SIZE = 256
const OUTLINE = 8
/**
 * Leaves 240 of 256, so that the outline, half of which lies outside the shape's edge, is not cut
 * off.
 */
const BOX = PICTURE_SIZE - 2 * OUTLINE
const MIDDLE = PICTURE_SIZE / 2
export const TEXT_WIDTH = 0.5 * BOX

/** Draws a look onto the whole of a square canvas. */
export function drawBadge(
  canvas: HTMLCanvasElement,
  look: BadgeMetadata,
  image?: HTMLImageElement,
  withText = true,
): void {
  const context = canvas.getContext('2d')!
  const scale = canvas.width / PICTURE_SIZE
  // Replaces the former transform and does not add to it, so drawing again on the same canvas
  // keeps the scale. A canvas 512 wide gets a scale of 2.
  context.setTransform(scale, 0, 0, scale, 0, 0)
  context.clearRect(0, 0, PICTURE_SIZE, PICTURE_SIZE)
  Object.assign(context, {
    fillStyle: look.lightColor,
    strokeStyle: look.darkColor,
    lineWidth: OUTLINE,
    lineJoin: 'round',
  })
  shapeOf(look).draw(context, BOX, BOX, look, { x: MIDDLE, y: MIDDLE })

  const text = look.badgeText?.trim()
  if (image) {
    // An `imageSize` of 0.5 gives a side of 64.8. With a text the picture's centre moves up from
    // 120.8 to 104, to make room below.
    const side = (0.14 + 0.26 * look.imageSize) * BOX
    const centre = MIDDLE - (text ? 0.1 : 0.03) * BOX
    context.drawImage(tint(image, inkOf(look), side * scale), MIDDLE - side / 2, centre - side / 2, side, side)
  }
  if (!text || !withText) return
  const { y, size } = placeText(text, Boolean(image))
  Object.assign(context, { font: fontOf(size), fillStyle: inkOf(look), textAlign: 'center', textBaseline: 'middle' })
  context.fillText(text, MIDDLE, y)
}

/** A transparent PNG, as a data address. */
export async function renderBadge(look: BadgeMetadata): Promise<string> {
  // A canvas does not draw again when a font arrives, so both are awaited first. A picture that
  // cannot be loaded makes the whole call fail.
  const [image] = await Promise.all([loadImage(look.imageId), loadFont(look.badgeText)])
  const canvas = squareCanvas(PICTURE_SIZE)
  drawBadge(canvas, look, image)
  return canvas.toDataURL('image/png')
}

/** The middle of a text's line, and the size at which it fits the badge. */
export function placeText(text: string, hasImage: boolean): { y: number; size: number } {
  const largest = (hasImage ? 0.12 : 0.3) * BOX
  const context = squareCanvas(1).getContext('2d')!
  context.font = fontOf(largest)
  // Text is only ever shrunk: beside a picture it starts at 28.8, and if it measures 240 there,
  // twice the room, it gets 14.4. A width of 0 leaves the largest size.
  const size = largest * Math.min(1, TEXT_WIDTH / context.measureText(text).width)
  return { y: MIDDLE + (hasImage ? 0.17 * BOX : 0), size }
}

export const inkOf = ({ lightColor }: BadgeMetadata): string => readableOn(lightColor)

export async function loadImage(id?: string): Promise<HTMLImageElement | undefined> {
  const entry = BadgeImageCatalog.getBadgeImageURL(id)
  if (!entry) return undefined
  const image = Object.assign(new Image(), { src: entry.url })
  await image.decode()
  return image
}

export const loadFont = (text = '') => document.fonts.load(fontOf(16), text || ' ')

function fontOf(size: number): string {
  const style = getComputedStyle(document.body)
  return `${style.getPropertyValue('--ov-weight-bold')} ${size}px ${style.fontFamily}`
}

function tint(image: HTMLImageElement, color: string, side: number): HTMLCanvasElement {
  const canvas = squareCanvas(Math.ceil(side))
  const context = canvas.getContext('2d')!
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  // Fills only where the picture has drawn, and keeps its transparency, so black lines take on the
  // colour.
  Object.assign(context, { globalCompositeOperation: 'source-in', fillStyle: color })
  context.fillRect(0, 0, canvas.width, canvas.height)
  return canvas
}

const squareCanvas = (side: number) => Object.assign(document.createElement('canvas'), { width: side, height: side })
