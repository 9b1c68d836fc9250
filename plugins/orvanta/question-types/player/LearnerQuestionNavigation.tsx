/*
 * Lists a learner's assessment questions in a table with filters, and hands the picked one to the
 * caller. The questions come either from the learner engine, completed by `Drafts`, or from the
 * activities in the props. Both kinds pass through `toQuestionRow` and then `isRowShown`, so the
 * table below knows only `QuestionRow`. Bookmarks live in the shared service, which is read while
 * rendering and changed by a click in a row. The component itself keeps only the unticked filters,
 * the open state of the filters and the id of the choice.
 */
import './player.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type Ref, useImperativeHandle, useState } from 'react'
import { learnerViews, type QuestionNavigationProps, type ScriboraqActivity } from '#classes/learner/learnerViews.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { Drafts } from './Drafts.ts'
import { LearnerAssessmentService as service } from './LearnerAssessmentService.ts'
import {
  type Feedback,
  isRowShown,
  type ListedQuestion,
  listFilters,
  type QuestionRow,
  type StatusFilter,
  toQuestionRow,
} from './questionRows.ts'

const { ORVANTA, SCRIBORAQ } = CONSTANTS.COLLAB.SOURCE

type QuestionId = QuestionRow['questionId']

/**
 * `Partial` makes the inherited props optional, which is why the callbacks below are called with
 * `?.`.
 */
interface Props extends Partial<QuestionNavigationProps> {
  /** The filters are open at first. */
  showFilters?: boolean
  ref?: Ref<{ refresh(): void }>
}

/** The questions of an assessment with their status and bookmarks. The learner who takes it picks one to go back to. */
export const LearnerQuestionNavigation = observer(function LearnerQuestionNavigation({ ref, ...props }: Props) {
  // A caller that names no source gets the loaded questions. The default holds for this variable
  // only: `props`, which goes on to `toQuestionRow` and the rows, stays as it was passed.
  const { sourceSystem = ORVANTA, studentAssessmentToken, scriboraqActivities = [], showFeedback } = props
  const [showFilters, setShowFilters] = useState(props.showFilters ?? false)
  // Holds the filters that are unticked, so the empty set at the start means that each one is
  // ticked.
  const [hidden, setHidden] = useState<ReadonlySet<StatusFilter>>(new Set())
  // The id is kept and not the row, because the row objects are built anew on each render.
  const [chosenId, setChosenId] = useState<QuestionId>()
  // The loader requests nothing for the other source, whose questions are in the props, or while
  // there is no token.
  const fetched = useLoaded(studentAssessmentToken, () =>
    sourceSystem === ORVANTA && studentAssessmentToken ? fetchQuestions(studentAssessmentToken) : undefined,
  )
  const { reload: refresh } = fetched
  // Lets a parent reload the list without mounting it again. For activities from the props this
  // brings nothing new, since the loader then returns undefined.
  useImperativeHandle(ref, () => ({ refresh }))

  const { title, filter, grid, gotoQuestion, cancel } = lang.learnerNavigation
  const filters = listFilters(showFeedback)
  // Undefined means that there are no questions yet and leads to the spinner, whereas an empty
  // array shows an empty table.
  const questions = sourceSystem === SCRIBORAQ ? scriboraqActivities.map(toListed) : fetched.value
  // The bookmark is looked up by a callback during the render. The observer tracks such reads, so
  // moving the lookup out of the render would leave the bookmark icons stale after a click.
  const shown = (questions ?? [])
    .map((question) => toQuestionRow(question, props, (id) => service.isQuestionFlagged(id)))
    .filter((row) => isRowShown(row, hidden, showFeedback))
  // Searched among the shown rows only: when a filter hides the chosen question, nothing is
  // selected and the button to go there is disabled. The id is kept, so showing the row again
  // brings the selection back.
  const selected = shown.find(({ questionId }) => questionId === chosenId)
  // Builds a new set from the offered filters, in which the named one flips and the others keep
  // their state. With `showFlagged` hidden, toggling `showSkipped` hides both, and toggling
  // `showFlagged` hides none. A new set is needed because React ignores a state that is the same
  // object.
  const toggle = (name: StatusFilter) =>
    setHidden(new Set(filters.filter((one) => (one === name ? !hidden.has(one) : hidden.has(one)))))
  // The table stays mounted and is only hidden until there are questions. `row === selected` can
  // compare objects because both come from the same `shown` array of this render.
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
        {fetched.hasFailed && <ListFailure title={lang.assessmentQuestion.loadFailed} onRetry={refresh} />}
        {!questions && !fetched.hasFailed && <LoadingSpinner />}
        <table hidden={!questions}>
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
        <Button text={cancel} action={() => props.onCloseDidClick?.()} />
        <Button
          buttonType={1}
          text={gotoQuestion}
          disabled={!selected}
          action={() => selected && props.onReturnToQuestionDidClick?.(selected.questionId)}
        />
      </footer>
    </section>
  )
})

export default LearnerQuestionNavigation

/**
 * The engine has to be loaded before it can be asked for the set. A failure in either step rejects
 * the promise, so `Drafts` is reached only with a question set in hand.
 */
async function fetchQuestions(studentAssessmentToken: string): Promise<ListedQuestion[]> {
  const { questionSet } = await (await learnerViews.loadEngine()).getQuestionSet(studentAssessmentToken)
  return new Drafts(studentAssessmentToken).fillIn(questionSet)
}

/**
 * `showFeedback` comes from `Feedback` and reaches the row through the spread props of the list.
 */
interface RowProps extends Feedback {
  row: QuestionRow
  isSelected: boolean
  onSelect: (questionId: QuestionId) => void
}

/**
 * Draws one row from finished values and reads no observable itself. A click on the bookmark
 * changes the service, and the list above renders again with a new `flagged`.
 */
function Row({ row, isSelected, showFeedback, onSelect }: RowProps) {
  const { questionId, questionNumber, questionText, questionStatus, statusLabel, retries, flagged } = row
  // At most one of these is true, and a status other than these three leaves the cell without a
  // mark. They are used only if `showFeedback` is set.
  const marks = {
    correct: questionStatus === 'CORRECT',
    'partially-correct': questionStatus === 'PARTIALLY_CORRECT',
    incorrect: questionStatus === 'INCORRECT',
  }
  const { flagBtn1 } = lang.learner.questions.toolbar
  // `flagged` has three states: null leaves the bookmark button out, while false shows it as not
  // pressed. The hidden number before the question text becomes part of what a screen reader calls
  // the button.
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
            onClick={() => service.handleFlagQuestion(questionId)}
          />
        )}
      </td>
    </tr>
  )
}

/**
 * The `Record` type makes the compiler ask for a text as soon as `StatusFilter` gets another
 * member. The texts are looked up on each call, not once when the module loads.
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

/** The page notes in `status` what the learner has done with a question. */
function toListed({ status, ...question }: ScriboraqActivity): ListedQuestion {
  // A question without a status gets none of the three marks. With 'SKIPPED' it becomes seen and
  // skipped but not answered, and with a status other than the two named here it is merely seen.
  return status ? { ...question, seen: true, skipped: status === 'SKIPPED', answered: status === 'ANSWERED' } : question
}
