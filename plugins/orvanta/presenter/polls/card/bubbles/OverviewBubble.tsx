/*
 * Draws a poll's option counts as bars, with a row of labels and a row of names below them.
 * countOptions turns the poll data into columns, and OverviewBars builds the three rows from the
 * same columns, so a bar, its label and its names keep one order. The rows are hidden from screen
 * readers, which get the text of sayColumns instead.
 */
import clsx from 'clsx'
import type { CSSProperties } from 'react'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import { type Column, countOptions, sayColumns } from '../../service/countAnswers.ts'
import type { BubbleProps } from './Bubble.tsx'
import { widthsOfBars } from './barWidths.ts'

/** More characters than this are set smaller. */
const SHORT_LABEL = 5

/** The results of a poll with options. */
export function OverviewBubble({ bubble: { pollData }, showNames }: BubbleProps) {
  // Without poll data the bubble stays empty.
  return pollData && <OverviewBars data={countOptions(pollData)} showNames={showNames} />
}

export function OverviewBars({ data, showNames }: { data: readonly Column[]; showNames: boolean }) {
  // The floor of 1 keeps the heights from becoming 0 / 0 while nobody has answered. Counts of 3, 1
  // and 0 give heights of 100%, 34% and 0%.
  const max = Math.max(1, ...data.map(({ count }) => count))
  // The widths go once on the element around the three rows, as a list such as "96px 110px".
  const columns = widthsOfBars(data, showNames)
    .map((width) => `${width}px`)
    .join(' ')
  const hasLongLabels = data.some(({ label }) => label.length > SHORT_LABEL)
  return (
    <div className="overview" style={{ '--columns': columns } as CSSProperties}>
      <span className="ov-hidden-label">{sayColumns(data, showNames)}</span>
      <div className="overview-bars" aria-hidden>
        {data.map(({ id, count, color }) => (
          <div key={id} className="bar">
            <div className="bar-box" style={{ height: `${Math.ceil((100 * count) / max)}%`, background: color }}>
              {count > 0 && <span className="bar-count ov-num">{count}</span>}
            </div>
          </div>
        ))}
      </div>
      <div className={clsx('overview-labels', hasLongLabels && 'mod-long')} aria-hidden>
        {data.map(({ id, label }) => (
          <div key={id} className="bar-label">
            {label}
          </div>
        ))}
      </div>
      <div className="overview-names" aria-hidden hidden={!showNames}>
        {data.map(({ id, names }) => (
          <div key={id} className="bar-names">
            {showNames &&
              names.map((name, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: two students may have one name
                <div key={index} className="bar-name" data-tt="tooltip" data-placement="bottom" title={name}>
                  <CutName name={name} />
                </div>
              ))}
          </div>
        ))}
      </div>
    </div>
  )
}
