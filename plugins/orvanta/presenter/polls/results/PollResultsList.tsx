/*
 * Sets the counted answers out as a table, one row for each column of the count, and defines the
 * props that the chart shares.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { Column } from '../service/countAnswers.ts'

export interface ResultsViewProps {
  columns: readonly Column[]
  showNames: boolean
}

/** Every answer with its count, and on request with those who gave it. */
export function PollResultsList({ columns, showNames }: ResultsViewProps) {
  // A name that occurs twice under an answer is written once, but the count stays: two students
  // called Bo read as one "Bo" beside a 2. The bdi element keeps a label's writing direction from
  // upsetting the text around it.
  const { answer, count, names } = lang.presenter.pollresults
  return (
    <table className="ov-poll-results-list">
      <thead>
        <tr>
          <th scope="col">{answer}</th>
          {showNames && <th scope="col">{names}</th>}
          <th scope="col">{count}</th>
        </tr>
      </thead>
      <tbody>
        {columns.map((column) => (
          <tr key={column.id}>
            <th scope="row">
              <bdi>{column.label}</bdi>
            </th>
            {showNames && <td className="ov-poll-results-list__names">{[...new Set(column.names)].join(', ')}</td>}
            <td className="ov-num">{column.count}</td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}
