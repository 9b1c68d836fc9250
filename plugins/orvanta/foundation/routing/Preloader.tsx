/*
 * Draws a waiting screen from a logo, a line of text and nine empty squares. The squares are
 * exported by themselves too, for places that want them without logo and text. No state is kept
 * here, so whoever renders it also takes it away.
 */
import './preloader.css'
import { lang } from '../locale/lang.ts'

/**
 * Gives "square 0" to "square 8", which serve only as React keys.
 */
const SQUARES = Array.from({ length: 9 }, (_, index) => `square ${index}`)

/** The loading screen. It has no text as long as the page's language is not known. */
export function Preloader() {
  return (
    <div className="main-loading-ajax">
      <div className="loading">
        <div className="text-container">
          <img className="logo" src="images/loading-orvanta-still.svg" alt="Logo" loading="lazy" />
          <span className="loading-message js-loading-message" dir="auto">
            {lang.libLoader?.loading ?? ''}
          </span>
        </div>
        <NineSquares />
      </div>
    </div>
  )
}

export function NineSquares() {
  return (
    <div className="loader-container">
      <div className="nine-square">
        <div className="nine-square-inner">
          {SQUARES.map((key) => (
            <div key={key} className="square" />
          ))}
        </div>
      </div>
    </div>
  )
}
