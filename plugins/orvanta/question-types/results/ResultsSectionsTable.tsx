/*
 * Draws the grid of results and turns clicks in it into selections and sort orders of the store.
 * Rows come from `store.students`, already sorted, while the columns come from the snapshot's
 * `activities`; a student's responses are matched to them by index. The components keep no state
 * of their own: a click changes the store, and as observers they render again from it. After that,
 * effects in the table look up the cell of interest by its CSS class and scroll to it, so class
 * names here are also a contract with those lookups.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useRef } from 'react'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type {
  AssessmentResultSnapshot,
  ResultQuestion,
  StudentResult,
} from '#tenant-server/contract/assessmentEngine.ts'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import { useCellKeys } from '#ui-kit/focus/useCellKeys.ts'
import { onOneLine } from '../rules/formulas/onOneLine.ts'
import { QuestionResultModel, statusOf } from './QuestionResultModel.ts'
import { STATUS_ICONS } from './RESULTS_GRID_CONSTANTS.ts'
import type { ResultsStore, SortField } from './ResultsStore.ts'

interface TableProps {
  store: ResultsStore
  /**
   * Handed over apart from the store, whose own `entity` is undefined until the first load. The
   * store's must be set too, since `store.maximum` reads it.
   */
  entity: AssessmentResultSnapshot
}

/** Students against questions. Names and cells are one table, so they scroll and sort together. */
export const ResultsSectionsTable = observer(function ResultsSectionsTable({ store, entity }: TableProps) {
  // `scored` decides on the head of the total column, but each row decides by its own
  // `totalScore`. The two have to agree, or the answers shift by one column against their
  // questions.
  const { sections, activities, scored } = entity
  const { selected, zoomed, scoringOnly, retryQuota } = store
  const texts = lang.assessment.resultsViewer
  const holder = useRef<HTMLDivElement>(null)
  // Buttons for questions, names and answers bear this class and a `tabIndex` of -1; the sorting
  // buttons have neither. A new kind of cell needs the class to be found by the arrow keys.
  const cellKeys = useCellKeys<HTMLTableElement>('table-cell-ct')
  // The details take room from the grid, and the next student's cell is to be at hand.
  useEffect(() => void (selected && showFirst(holder, '.selected')), [selected])
  // On a phone all that is left to do may lie beside the screen.
  useEffect(() => void (scoringOnly && showFirst(holder, 'button.scorable')), [scoringOnly])
  // Switching the mode off scrolls nothing. The child selector admits only an element directly
  // inside a cell, which is the answer's button.
  useEffect(() => void (retryQuota && showFirst(holder, 'td > .mod-retry-quota')), [retryQuota])
  return (
    <div ref={holder} className={clsx('ov-results__grid', zoomed && 'zoom-out-grid')}>
      <table
        // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: the arrow keys are its own
        role="grid"
        {...cellKeys}
        className={clsx(scoringOnly && 'scoring-only', retryQuota && 'state-retry-quota')}
      >
        <thead>
          <tr>
            <td rowSpan={2} className="ov-results__student">
              <ResultsSorting store={store} />
            </td>
            {scored && (
              <th rowSpan={2} scope="col" className="ov-results__total">
                {stringFormat(texts.totalOf, store.maximum)}
              </th>
            )}
            {sections.map(({ id, title, questionCount }) => (
              <th key={id} colSpan={questionCount} scope="colgroup" className="ov-results__section" title={title}>
                <span>{title || '–'}</span>
              </th>
            ))}
          </tr>
          <tr>
            {activities.map((question, index) => (
              <th key={question.id} scope="col" className={levelModifier(activities, index)}>
                <button
                  type="button"
                  tabIndex={-1}
                  className={clsx(
                    'table-cell-ct',
                    !selected?.studentId && selected?.questionId === question.id && 'selected',
                  )}
                  aria-label={`${stringFormat(texts.question, index + 1)} ${levelOf(question)}`.trim()}
                  title={onOneLine(question.instructions)}
                  onClick={() => store.select({ questionId: question.id })}
                >
                  <b className="ov-num">{index + 1}</b> <small>{levelOf(question)}</small>
                </button>
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {store.students.map((student) => (
            <StudentRow key={student.id} {...{ store, student, activities }} />
          ))}
        </tbody>
      </table>
    </div>
  )
})

/**
 * The first match in document order is the topmost row's, and in it the leftmost. `nearest` moves
 * the grid no further than needed, and not at all if the cell is in view. Without a match nothing
 * happens.
 */
function showFirst({ current }: RefObject<HTMLElement | null>, cells: string): void {
  current?.querySelector(cells)?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

const ResultsSorting = observer(function ResultsSorting({ store }: { store: ResultsStore }) {
  const { sorting } = lang.assessment.resultsViewer
  // Called as a plain function, so what it reads from the store is tracked by `ResultsSorting`.
  // `kind` is the middle of the icon's class: names sorted upwards give `p-icon-sort-alpha-asc`.
  // The arrow stands only beside the active field, where another click turns the order round; a
  // click on the other field keeps the direction.
  const button = (field: SortField, kind: string) => (
    <button
      type="button"
      aria-pressed={store.sortField === field}
      title={stringFormat(sorting.sortBy, sorting[field])}
      data-repeats
      onClick={() => store.sortBy(field)}
    >
      {sorting[field]}
      {store.sortField === field && (
        <span
          className={`p-icon-sort-${kind}-${store.sortDirection}`}
          role="img"
          aria-label={sorting[store.sortDirection]}
        />
      )}
    </button>
  )
  return (
    <div className="ov-results__sorting">
      {button('name', 'alpha')}
      {button('struggleFactor', 'amount')}
    </div>
  )
})

interface RowProps {
  store: ResultsStore
  student: StudentResult
  /**
   * In the same order as each student's `responses`, as `AnswerCells` pairs the two by index.
   */
  activities: ResultQuestion[]
}

const StudentRow = observer(function StudentRow(props: RowProps) {
  const { store, student } = props
  // A `totalScore` of null leaves out the cell, while a student who hasn't started gets an empty
  // one. A total of 0 is shown once the student has started.
  const { id: studentId, totalScore, struggling, hasStarted, hasCompleted, responses } = student
  const texts = lang.assessment.resultsViewer
  // Undefined in the rows of others. The name is marked only if the whole student is selected;
  // with a `questionId` the mark goes to that answer's cell instead.
  const selected = store.selected?.studentId === studentId ? store.selected : undefined
  // While names are hidden this is a label with the number of the student's arrival, which sorting
  // doesn't change.
  const name = store.nameOf(student)
  return (
    <tr>
      <th scope="row" className="ov-results__student">
        <button
          type="button"
          tabIndex={-1}
          className={clsx('table-cell-ct', selected && !selected.questionId && 'selected')}
          onClick={() => store.select({ studentId })}
        >
          <CutName name={name} />
          {struggling && (
            <span className="p-icon-warning" role="img" aria-label={texts.struggling} title={texts.struggling} />
          )}
          {hasCompleted && (
            <span className="p-icon-check-circle" role="img" aria-label={texts.finished} title={texts.finished} />
          )}
        </button>
      </th>
      {totalScore !== null && (
        <td className="ov-results__total ov-num">
          {hasStarted && formatNumber(totalScore)}
          {responses.some((response) => statusOf(response) === 'SCORABLE') && (
            <span
              className={`${STATUS_ICONS.SCORABLE} scorable`}
              role="img"
              aria-label={texts.status.SCORABLE}
              title={texts.status.SCORABLE}
            />
          )}
        </td>
      )}
      <AnswerCells {...props} />
    </tr>
  )
})

const AnswerCells = observer(function AnswerCells({ store, student, activities }: RowProps) {
  const { id: studentId, responses } = student
  const texts = lang.assessment.resultsViewer
  // If a whole question is selected there is no `studentId`, so no answer is marked here, only the
  // head of the column.
  const selected = store.selected?.studentId === studentId ? store.selected : undefined
  const name = store.nameOf(student)
  return (
    <>
      {responses.map((response, index) => {
        const { questionId, scoreStatus } = response
        const model = QuestionResultModel(response, activities[index]!)
        // Only a live store marks where a student is. After finishing, `currentQuestionId` is null
        // and matches no question.
        const isCurrent = store.isLive && student.currentQuestionId === questionId
        // Being current replaces only the status of an untouched question. One that was already
        // answered keeps its own status and just gains the `current` class.
        const status = isCurrent && model.status === 'NOT_ATTEMPTED' ? 'CURRENT' : model.status
        // Line breaks become commas before the text is put on one line: '3<br/>4' turns into '3,
        // 4'. An empty answer gets neither a title nor a preview.
        const answer = onOneLine(model.retryAnswer.replaceAll('<br/>', ', '))
        // `clsx` flattens this list and skips false. The table's effects find buttons by such
        // classes, so a class renamed in the model must be renamed in their selectors as well.
        const looks = [model.itemClass, model.retriedQuotaCls, isCurrent && 'current']
        return (
          <td key={questionId} className={levelModifier(activities, index)}>
            <button
              type="button"
              tabIndex={-1}
              className={clsx('table-cell-ct', looks, selected?.questionId === questionId && 'selected')}
              title={answer.slice(0, 200) || undefined}
              onClick={() => store.select({ studentId, questionId })}
            >
              <span className="ov-hidden-label">
                {labelledText(`${name}, ${stringFormat(texts.question, index + 1)}`, texts.status[status])}
              </span>
              <span className="ov-results__mark ov-num">
                <span className={STATUS_ICONS[status]} aria-hidden="true" />
                {response.score !== '' && <b>{model.studentScore}</b>}
                {scoreStatus === 'MANUALLY_SCORED' && (
                  <span className={STATUS_ICONS.MANUALLY_SCORED} aria-hidden="true" />
                )}
                {model.retriesCount > 0 && <small>×{model.retriesCount}</small>}
              </span>
              {answer && <span className="ov-results__answer ov-cut">{answer.slice(0, 60)}</span>}
            </button>
          </td>
        )
      })}
    </>
  )
})

/**
 * Gives an empty string without a level, hence the `trim` on the label of the column's button.
 */
const levelOf = ({ level }: ResultQuestion) =>
  level?.name ? stringFormat(lang.assessment.resultsViewer.level, level.name) : ''

/** Marks where a level begins and ends. */
function levelModifier(questions: readonly ResultQuestion[], index: number): string {
  const { level, assessmentSectionId } = questions[index]!
  // A missing neighbour counts as different, so the outermost columns close their level. The same
  // level in another section is different too.
  const differs = (other?: ResultQuestion) =>
    other?.assessmentSectionId !== assessmentSectionId || other?.level?.name !== level?.name
  if (!level?.name) return ''
  // Levels A, A, B in one section give `level-A level-start`, then `level-A level-end`, then
  // `level-B level-start level-end`, as a level of one column both begins and ends there.
  return clsx(
    `level-${level.name}`,
    differs(questions[index - 1]) && 'level-start',
    differs(questions[index + 1]) && 'level-end',
  )
}
