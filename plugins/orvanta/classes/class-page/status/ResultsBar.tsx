/*
 * Draws the results twice from the same segments: as a coloured track, hidden from screen readers,
 * and as a legend with texts and counts.
 */
import './status.css'
import type { ResultsBarRecord } from './formatResultsBar.ts'

/** The bar with its legend, so that nothing hangs on colours or on hovering. */
export function ResultsBar({ bar }: { bar: ResultsBarRecord }) {
  // Segments without a count are left out of both. The style is CSS text, which React's style prop
  // does not accept, so a ref writes it to the element.
  const segments = Object.entries(bar).filter(([, { count }]) => count > 0)
  return (
    <span className="ov-results-bar">
      <span className="ov-results-bar__track" aria-hidden>
        {segments.map(([name, { style, tooltip }]) => (
          <i
            key={name}
            className={`mod-${name}`}
            title={tooltip}
            ref={(element) => element?.setAttribute('style', style)}
          />
        ))}
      </span>
      <span className="ov-results-bar__legend">
        {segments.map(([name, { count, tooltip }]) => (
          <span key={name}>
            <i className={`mod-${name}`} />
            {tooltip} <b className="ov-num">{count}</b>
          </span>
        ))}
      </span>
    </span>
  )
}
