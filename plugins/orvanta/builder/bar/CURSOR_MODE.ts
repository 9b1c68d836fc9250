/** What a press on the card does, as a bar asks it of the stage. */
export const CURSOR_MODE = Object.freeze({
  PEN: 'pen',
  SELECTOR: 'selector',
  TEXT_RECOGNITION_SELECTOR_MODE: 'TEXT_RECOGNITION_SELECTOR_MODE',
  POLYLINE: 'polyline',
  FILL: 'fill',
})

export type CursorMode = (typeof CURSOR_MODE)[keyof typeof CURSOR_MODE]
