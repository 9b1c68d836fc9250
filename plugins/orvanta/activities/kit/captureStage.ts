/*
 * Draws the display tree on a canvas, from the lowest layer up and each object before its
 * children, so that what comes later covers what came before. Position, scale, alpha and clipping
 * reach down to an object's children, and save() and restore() keep them from its siblings.
 */
import type { DisplayObject } from './DisplayObject.ts'
import type { Stage } from './Stage.ts'

/** What the stage shows now, as the address of a PNG of its own size. */
export function captureStage({ width, height, layers }: Stage): string {
  const sheet = Object.assign(document.createElement('canvas'), { width, height })
  const canvas = sheet.getContext('2d')
  if (!canvas) return ''
  for (const layer of layers) paint(layer, canvas)
  return sheet.toDataURL('image/png')
}

function paint(object: DisplayObject, canvas: CanvasRenderingContext2D): void {
  if (!object.visible) return
  canvas.save()
  canvas.translate(object.x, object.y)
  canvas.scale(object.scaleX, object.scaleY)
  // Multiplied rather than set: an object of alpha 0.5 in a parent of 0.5 is drawn at 0.25.
  canvas.globalAlpha *= object.alpha
  if (object.clips) {
    canvas.beginPath()
    canvas.rect(-object.boxWidth / 2, -object.boxHeight / 2, object.boxWidth, object.boxHeight)
    canvas.clip()
  }
  object.paint(canvas)
  for (const child of object.children) paint(child, canvas)
  canvas.restore()
}
