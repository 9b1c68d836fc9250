/*
 * Shows a text in the page and can draw the same text on a canvas. Both ways rest on one style
 * object: restyle() merges changes into it, writes them to the element and measures the box anew
 * where needed, while paint() has the text broken into lines from that style and sets them out
 * around the middle of the box.
 */
import { DisplayObject } from './DisplayObject.ts'
import { breakLines, LINE_HEIGHT, type TextLook } from './measureText.ts'
import type { Stage } from './Stage.ts'

export interface TextStyle extends Omit<TextLook, 'keepsWords'> {
  color: string
  /** By the text's own direction. */
  alignment: 'start' | 'center' | 'end'
  outlineColor?: string
  isStruck?: boolean
}

/** In font sizes; half of it lies behind the letters. */
const OUTLINE = 0.2

/** A text, never markup. Its box is as large as its lines. */
export class Text extends DisplayObject {
  readonly style: TextStyle

  constructor(stage: Stage, style: TextStyle) {
    super(stage)
    // Copied, because restyle() writes into it and would otherwise change the caller's object.
    this.style = { ...style }
    this.element.classList.add('ov-game-text')
    this.element.dir = 'auto'
    this.restyle(style)
  }

  restyle(change: Partial<TextStyle>): void {
    const { text, size, wrapWidth, color, alignment, outlineColor, isStruck } = Object.assign(this.style, change)
    if ('text' in change) this.element.textContent = text
    Object.assign(this.element.style, {
      color,
      fontSize: `${size}px`,
      lineHeight: `${size * LINE_HEIGHT}px`,
      textAlign: alignment,
      whiteSpace: wrapWidth === undefined ? 'pre' : '',
      textDecorationLine: isStruck ? 'line-through' : '',
      webkitTextStroke: outlineColor ? `${size * OUTLINE}px ${outlineColor}` : '',
    })
    // Colour, alignment, outline and strike leave the box as it is, which saves a measurement. A
    // key that is present with undefined still counts, so a wrap width can be taken away.
    if (!('text' in change || 'size' in change || 'wrapWidth' in change)) return
    const { width, height } = this.stage.surroundings.measureText({ text, size, wrapWidth })
    // A hair more than was measured, or rounding would push a line's last word into the next.
    this.setBox(Math.min(width + 1, wrapWidth ?? Number.POSITIVE_INFINITY), height)
  }

  override paint(canvas: CanvasRenderingContext2D): void {
    const { size, color, alignment, outlineColor } = this.style
    const { lines, font, direction } = breakLines(this.style)
    // The edge that the canvas aligns to: -1 is left, 1 is right. For a right-to-left text 'start'
    // gives -1 * -1 = 1, so in a box 200 wide its lines begin at x = 100.
    const side = { start: -1, center: 0, end: 1 }[alignment] * (direction === 'rtl' ? -1 : 1)
    Object.assign(canvas, { font, direction, textAlign: alignment, textBaseline: 'middle', fillStyle: color })
    Object.assign(canvas, { strokeStyle: outlineColor, lineWidth: size * OUTLINE, lineJoin: 'round' })
    lines.forEach((line, index) => {
      // The origin is the middle of the box. Two lines of size 20 are 26 high each, in a box of
      // 52, so their middles lie at 13 - 26 = -13 and 39 - 26 = 13.
      const [x, y] = [(side * this.boxWidth) / 2, (index + 0.5) * size * LINE_HEIGHT - this.boxHeight / 2]
      if (outlineColor) canvas.strokeText(line, x, y)
      canvas.fillText(line, x, y)
    })
  }
}
