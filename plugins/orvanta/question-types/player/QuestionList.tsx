/*
 * Shows finished question rows in a table with filters and reports what the learner does through
 * callbacks. It loads and stores nothing: rows and bookmarks belong to the caller, while the
 * unticked filters and the choice are local state. On each render the rows are filtered first and
 * the chosen one is then looked up among those left, and that result drives both the highlight and
 * the button to go there.
 */
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import './player.css'
import clsx from 'clsx'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { isRowShown, listFilters, type QuestionRow, type StatusFilter } from './questionRows.ts'

type QuestionId = QuestionRow['questionId']

export interface QuestionListProps {
  rows: readonly QuestionRow[]
  showFeedback?: boolean
  /** The filters are open at first. */
  showFilters?: boolean
  /** Those that are offered; by default all that fit the feedback. */
  filters?: readonly StatusFilter[]
  /**
   * The list doesn't change the bookmark itself. The caller has to pass rows with the new
   * `flagged` before the click becomes visible.
   */
  onFlagDidClick: (questionId: QuestionId) => unknown
  onReturnToQuestionDidClick?: (questionId: QuestionId) => unknown
  onCloseDidClick?: () => unknown
}

/** An assessment's questions with their status and bookmarks. The learner picks one to go back to. */
export function QuestionList(props: QuestionListProps) {
  // The default depends on `showFeedback`, so it is worked out on each render. Filters given by
  // the caller limit the ticks on offer; a filter without a tick can't be switched by the learner.
  const { rows, showFeedback, filters = listFilters(showFeedback), onReturnToQuestionDidClick, onCloseDidClick } = props
  // The prop is only the initial value; changing it later neither opens nor closes the filters.
  const [showFilters, setShowFilters] = useState(props.showFilters ?? false)
  // Names what is unticked, not what is ticked, so nothing is filtered out by a tick at first.
  const [hidden, setHidden] = useState<ReadonlySet<StatusFilter>>(new Set())
  // An id outlasts new `rows` from the caller, which a reference to a row object would not.
  const [chosenId, setChosenId] = useState<QuestionId>()
  const { title, filter, grid, gotoQuestion, cancel } = lang.learnerNavigation
  const shown = rows.filter((row) => isRowShown(row, hidden, showFeedback))
  // Undefined if nothing was chosen or if the chosen row is filtered out or gone. The choice then
  // can't be handed on, though its id is remembered in case the row returns.
  const selected = shown.find(({ questionId }) => questionId === chosenId)
  // Goes through the offered filters and keeps those that are to be hidden afterwards. If
  // `showSeen` were not among them it would drop out; with `showNotSeen` hidden, toggling
  // `showAnswered` gives both, and toggling it again leaves `showNotSeen`.
  const toggle = (name: StatusFilter) =>
    setHidden(new Set(filters.filter((one) => (one === name ? !hidden.has(one) : hidden.has(one)))))
  // Each row gets the list's props by spreading, of which it uses `showFeedback` and
  // `onFlagDidClick`. The check of `selected` inside the action also assures the compiler that
  // there is an id to pass.
  return (
    <section className="ov-question-list" aria-label={title}>
      <header className="ov-question-list__head">
        <h2>{title}</h2>
        <button
          type="button"
          className="button button-tertiary mod-icon p-icon-filter"
          title={filter.title}
          aria-label={filter.title}
          aria-expanded={showFilters}
          onClick={() => setShowFilters(!showFilters)}
        />
      </header>
      {showFilters && (
        <fieldset className="ov-question-list__filters" aria-label={filter.title}>
          {filters.map((name) => (
            <Tick key={name} checked={!hidden.has(name)} onChange={() => toggle(name)}>
              {nameFilter(name)}
            </Tick>
          ))}
        </fieldset>
      )}
      <div className="ov-question-list__rows">
        <table>
          <thead>
            <tr>
              <th scope="col">{grid.number}</th>
              <th scope="col">{grid.question}</th>
              <th scope="col">{grid.status}</th>
              <th scope="col">
                <span className="ov-hidden-label">{grid.bookmarked}</span>
              </th>
            </tr>
          </thead>
          <tbody>
            {shown.map((row) => (
              <Row key={row.questionId} {...props} row={row} isSelected={row === selected} onSelect={setChosenId} />
            ))}
          </tbody>
        </table>
      </div>
      <footer className="ov-question-list__actions">
        <Button text={cancel} action={() => onCloseDidClick?.()} />
        <Button
          buttonType={1}
          text={gotoQuestion}
          disabled={!selected}
          action={() => selected && onReturnToQuestionDidClick?.(selected.questionId)}
        />
      </footer>
    </section>
  )
}

/**
 * The two picked props keep the types they have in the list, so a change there carries over to the
 * row.
 */
interface RowProps extends Pick<QuestionListProps, 'showFeedback' | 'onFlagDidClick'> {
  row: QuestionRow
  isSelected: boolean
  onSelect: (questionId: QuestionId) => void
}

/**
 * Has no state of its own: choosing goes up to the list, and bookmarking goes past it to the
 * caller.
 */
function Row({ row, isSelected, showFeedback, onSelect, onFlagDidClick }: RowProps) {
  const { questionId, questionNumber, questionText, questionStatus, statusLabel, retries, flagged } = row
  // The keys are class names for the status cell. Without `showFeedback` the whole object is left
  // out, so the colour can't give a result away.
  const marks = {
    correct: questionStatus === 'CORRECT',
    'partially-correct': questionStatus === 'PARTIALLY_CORRECT',
    incorrect: questionStatus === 'INCORRECT',
  }
  const { flagBtn1 } = lang.learner.questions.toolbar
  // A null `flagged` means no bookmark button at all, and false means one that isn't pressed. The
  // button's label includes the question number, since otherwise the bookmark buttons of all rows
  // would sound alike.
  return (
    <tr className={clsx(isSelected && 'k-state-selected')}>
      <td className="ov-num">{questionNumber}</td>
      <td>
        <button
          type="button"
          className="ov-question-list__choose"
          aria-pressed={isSelected}
          onClick={() => onSelect(questionId)}
        >
          <span className="ov-hidden-label">{questionNumber}</span> {questionText}
        </button>
      </td>
      <td className={clsx(showFeedback && marks)}>
        {statusLabel}
        {retries && <small>{retries}</small>}
      </td>
      <td>
        {flagged !== null && (
          <button
            type="button"
            className={clsx('button button-tertiary mod-icon p-icon-bookmark', flagged ? 'flagged' : 'flag')}
            title={flagBtn1}
            aria-label={`${flagBtn1} ${questionNumber}`}
            aria-pressed={flagged}
            onClick={() => onFlagDidClick(questionId)}
          />
        )}
      </td>
    </tr>
  )
}

/**
 * Finds the text beside a tick. A filter without an entry here fails to compile, because the
 * record has to cover each `StatusFilter`.
 */
function nameFilter(name: StatusFilter): string {
  const { filter, grid } = lang.learnerNavigation
  const { notAutoScored, notSeen } = lang.assessmentlearner.navigationGrid
  const names: Record<StatusFilter, string> = {
    showAnswered: filter.answered,
    showAnsweredNotAuto: notAutoScored,
    showAnsweredCorrectly: grid.correct,
    showAnsweredPartly: lang.assessment.resultsViewer.status.PARTIALLY_CORRECT,
    showAnsweredIncorrectly: grid.incorrect,
    showFlagged: filter.bookmarked,
    showSkipped: filter.skipped,
    showNotSeen: notSeen,
    showUnanswered: filter.unanswered,
  }
  return names[name]
}
