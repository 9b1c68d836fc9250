import { drawLeftFormulas } from '../rich-text/math/typesetter.ts'
import { drawPicturesInTurn } from './drawPicturesInTurn.ts'

/** To be called whenever a safe text has come onto the page, before the browser draws it. */
export function finishText(text: Element | null): void {
  drawLeftFormulas(text)
  drawPicturesInTurn(text)
}
