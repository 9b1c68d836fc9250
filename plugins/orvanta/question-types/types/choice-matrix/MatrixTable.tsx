/*
 * Draws a matrix question as a table: headings from responsesOf, rows from rowsOf and the radio
 * buttons of a row from optionsOf. It holds no picks of its own. The isPicked prop decides what is
 * checked, and a press goes out through onPick as a row and a column number, so the caller must
 * pass in a changed question or answer before the table looks different.
 */
import './matrix.css'
import clsx from 'clsx'
import { type ReactNode, useId } from 'react'
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { onOneLine } from '../../rules/formulas/onOneLine.ts'
import { optionsOf } from '../../rules/options.ts'
import { responsesOf, rowsOf } from '../../rules/rows.ts'

interface MatrixTableProps {
  question: Question
  className?: string
  /**
   * Where this is absent or gives null, the heading's own text is drawn instead.
   */
  renderHeading?: (heading: QuestionOption, column: number) => ReactNode
  renderStatement?: (row: Question, index: number) => ReactNode
  /** A last cell in each row. */
  renderEnd?: (index: number) => ReactNode
  /**
   * Gets the row's own option, not the heading's. It is asked twice for a cell, for the class and
   * for the checked state, so it must give the same result both times.
   */
  isPicked: (option: QuestionOption) => boolean
  /** Without it nothing can be picked. */
  onPick?: (row: number, column: number) => void
}

/** Statements in rows, with one radio button for each column. */
export function MatrixTable({
  question,
  className,
  renderHeading,
  renderStatement,
  renderEnd,
  isPicked,
  onPick,
}: MatrixTableProps) {
  // Joined with the row number, this names the radio buttons of one row, and the browser lets one
  // button of a name be checked. Without it, two matrices on a page would share the names 0, 1 and
  // so on, and a pick in one could clear a pick in the other.
  const group = useId()
  const texts = lang.assessmentAnswerOption
  return (
    <table className={clsx('ov-matrix', className)}>
      <thead>
        <tr>
          <td />
          {responsesOf(question).map((heading, column) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: ids change on saving, while the teacher may be typing
            <th key={column} scope="col">
              {renderHeading?.(heading, column) ?? <SanitizedHtml isBlock text={heading.optionText} />}
            </th>
          ))}
          {renderEnd && <td className="ov-matrix__end" />}
        </tr>
      </thead>
      <tbody>
        {rowsOf(question).map((row, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: as above
          <tr key={index} className="option-row">
            <th scope="row">{renderStatement?.(row, index) ?? <SanitizedHtml isBlock text={row.instructions} />}</th>
            {optionsOf(row).map((option, column) => (
              <td key={option.id} className={clsx(isPicked(option) && 'mod-picked')}>
                <label className="ov-check">
                  <input
                    type="radio"
                    name={`${group}${index}`}
                    aria-label={[
                      onOneLine(row.instructions) || stringFormat(texts.row, index + 1),
                      onOneLine(option.optionText) || stringFormat(texts.column, column + 1),
                    ].join(': ')}
                    checked={isPicked(option)}
                    disabled={!onPick}
                    onChange={() => onPick?.(index, column)}
                  />
                  <i className="mod-radio" />
                </label>
              </td>
            ))}
            {renderEnd && <td className="ov-matrix__end">{renderEnd(index)}</td>}
          </tr>
        ))}
      </tbody>
    </table>
  )
}
