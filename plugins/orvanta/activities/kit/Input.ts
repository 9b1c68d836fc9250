/*
 * Wraps a browser text field in a scene object: the outer element has the box and place, the inner
 * field the text and focus. A style from the caller is laid over the font size. For a picture of
 * the stage, the field's look and current value are copied to the canvas.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import { DisplayObject } from './DisplayObject.ts'
import type { Stage } from './Stage.ts'

export interface InputOptions extends Size {
  name: string
  placeholder?: string
  fontSize: number
  /** Border, padding and the like. */
  style?: Partial<CSSStyleDeclaration>
}

/** A real text field, so that on-screen keyboards and input methods work. Its keys come to `listen({ onKey })`. */
export class Input extends DisplayObject {
  readonly field = document.createElement('input')

  constructor(stage: Stage, { width, height, name, placeholder = '', fontSize, style }: InputOptions) {
    super(stage)
    // Nothing may suggest or correct the answer.
    Object.assign(this.field, {
      placeholder,
      dir: 'auto',
      autocomplete: 'off',
      autocapitalize: 'off',
      spellcheck: false,
    })
    this.field.setAttribute('autocorrect', 'off')
    this.field.setAttribute('aria-label', name)
    Object.assign(this.field.style, { fontSize: `${fontSize}px` }, style)
    this.element.classList.add('ov-game-input')
    this.element.append(this.field)
    this.setBox(width, height)
  }

  /**
   * The outer element is a plain div that nothing here makes focusable, so the focus must go to
   * the field itself.
   */
  override focus(): void {
    if (this.stage.hasFocus) this.field.focus({ preventScroll: true })
  }

  override paint(canvas: CanvasRenderingContext2D): void {
    // Computed, because colours and padding may come from a style sheet and not from the field's
    // own style.
    const { font, color, backgroundColor, borderColor, paddingLeft } = getComputedStyle(this.field)
    const box = [-this.boxWidth / 2, -this.boxHeight / 2, this.boxWidth, this.boxHeight] as const
    Object.assign(canvas, { fillStyle: backgroundColor, strokeStyle: borderColor })
    canvas.fillRect(...box)
    canvas.strokeRect(...box)
    Object.assign(canvas, { font, fillStyle: color, textAlign: 'left', textBaseline: 'middle' })
    // A value wider than the box is squeezed to the box's width by the last argument.
    canvas.fillText(this.field.value, box[0] + Number.parseFloat(paddingLeft), 0, this.boxWidth)
  }
}
