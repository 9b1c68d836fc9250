/*
 * Shows one student's response to one question, attempt by attempt, with its points or a field for
 * them. The record at hand may hold only part of an answer; then `useWhole` fetches the rest, and
 * its contents are laid over the attempts by their place in the list. The score field reads and
 * writes through the store, so the typed text outlives the field.
 */
import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, Suspense, useEffect, useRef, useState } from 'react'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import type { QuestionResult, ResultQuestion } from '#tenant-server/contract/assessmentEngine.ts'
import { useInView } from '#ui-kit/elements/states/useInView.ts'
import { describeEngineFailure } from '../player/ERRORS.ts'
import { AnswerLines } from '../player/feedback/AnswerLines.tsx'
import { answerFormOf } from '../rules/answerFormOf.ts'
import { QuestionResultModel, statusOf, toAnswerLines } from './QuestionResultModel.ts'
import { type CellStatus, RESULTS_GRID_CONSTANTS, STATUS_ICONS } from './RESULTS_GRID_CONSTANTS.ts'
import type { ResultsStore } from './ResultsStore.ts'

/**
 * The card's code is loaded when the first card is drawn. The wrapper passes the named export on
 * as `default`; until it is there, `Suspense` shows nothing.
 */
const CardMiniature = lazyPart(async () => ({
  default: (await import('#lesson/stage/card/CardMiniature.tsx')).CardMiniature,
}))

const CARD_SIZE = { width: 320, height: 240 }

interface ResponseProps {
  store: ResultsStore
  question: ResultQuestion
  response: QuestionResult
}

/** Every attempt of one response, the last first, with the field for its points. */
export const ResponseDetails = observer(function ResponseDetails(props: ResponseProps) {
  const { responseStatus } = props.response
  // Ends here without an answer, so nothing is fetched and no field for points is offered.
  if (responseStatus === 'SKIPPED' || responseStatus === 'NOT_ATTEMPTED') return <StatusLabel status={responseStatus} />
  return <GivenResponse {...props} />
})

const GivenResponse = observer(function GivenResponse({ store, question, response }: ResponseProps) {
  const texts = lang.assessment.resultsViewer
  const place = useRef<HTMLDivElement>(null)
  const isInView = useInView(place, true)
  // All answers of one student may be printed.
  const isWanted = isInView || !store.selected?.questionId
  // Oldest first. `wholes` below is built in the same order, because the two are matched by index.
  const listed = [...response.retries, response]
  // One cut attempt is enough to fetch the response, since its retries come with it.
  const isPartial = answerFormOf(question) === 'card' || listed.some(({ isCut }) => isCut)
  // Waits until the place is in view, so a long list doesn't ask for every answer at once. Without
  // a selected question it doesn't wait.
  const { whole, failure } = useWhole(store, response, isPartial && isWanted)
  const wholes = whole ? [...whole.retries, whole] : []
  const attempts = listed.map((attempt, index) => {
    // Only the contents of the answer come from the whole record; status, time and points stay
    // those of `response`. An attempt without a counterpart keeps its own contents: after a retry
    // the old whole still fits at index 0, and the new attempt at index 1 shows as it came.
    const { answer, answers, jsonAnswer, isCut } = wholes[index] ?? attempt
    return { ...attempt, answer, answers, jsonAnswer, isCut }
  })
  const { retryResponseTime, studentScore } = QuestionResultModel(response, question)
  // Reversed after the numbers are given, so of three attempts the one on top is called 3. The
  // newest is taken apart from the rest because the points stand between them.
  const [last, ...earlier] = attempts
    .map((attempt) => ({ attempt, lines: toAnswerLines(question, attempt) }))
    .map(({ attempt, lines }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: attempts are only ever added
      <div key={index} className="ov-results__attempt">
        <p>
          <StatusLabel status={statusOf(attempt)} />
          <span className="ov-muted ov-num">
            {attempts.length > 1 && `${stringFormat(texts.attempt, index + 1)} · `}
            {attempt.isLate && `${texts.late} · `}
            {attempt.responseTime}
          </span>
        </p>
        <AnswerLines lines={lines} />
        {attempt.isCut && '…'}
        <Suspense>{attempt.jsonAnswer && <CardMiniature model={attempt.jsonAnswer} {...CARD_SIZE} />}</Suspense>
      </div>
    ))
    .reverse()
  // The observed `div` is there from the first drawing, also while the whole answer is on its way.
  return (
    <>
      <div ref={place}>{last}</div>
      {failure && <p role="alert">{failure}</p>}
      {question.scoringEnabled &&
        (store.isLive ? (
          <p>{stringFormat(texts.points, studentScore, question.maxScore)}</p>
        ) : (
          <ScoreField {...{ store, question, response }} />
        ))}
      {earlier}
      {earlier.length > 0 && <p className="ov-muted">{stringFormat(texts.totalTime, retryResponseTime)}</p>}
    </>
  )
})

export function StatusLabel({ status }: { status: CellStatus }) {
  return (
    <span className={`ov-results__status ${RESULTS_GRID_CONSTANTS.STATUS_CLASS_MAP[status]}`}>
      <span className={STATUS_ICONS[status]} aria-hidden="true" /> {lang.assessment.resultsViewer.status[status]}
    </span>
  )
}

/**
 * Made of student and question, so `ScoreField` can find the field of another response in the page
 * by its record alone.
 */
const fieldIdOf = ({ studentId, questionId }: QuestionResult) => `score-${studentId}-${questionId}`

const ScoreField = observer(function ScoreField({ store, question, response }: ResponseProps) {
  const id = fieldIdOf(response)
  const { scoring } = lang.assessment.resultsViewer
  // Text out of range stays in the field as typed and is marked, instead of being corrected under
  // the teacher's hands.
  const isValid = store.isValid(response)
  const handleKeyDown = ({ key, currentTarget }: KeyboardEvent<HTMLInputElement>) => {
    if (key !== 'Enter') return
    // Moves the store on to the next response to be scored. If its field isn't in the page, the
    // `?.` lets the focus be; if there is no next one, the text is selected, ready to be typed
    // over.
    const next = store.scoreNext(response)
    // Another panel gives the focus to its first field itself.
    if (next) document.getElementById(fieldIdOf(next))?.focus()
    else currentTarget.select()
  }
  return (
    <div className="ov-results__score">
      <label htmlFor={id}>{stringFormat(scoring.pointsOf, question.maxScore)}</label>
      <input
        id={id}
        className="form-control ov-num"
        inputMode="decimal"
        autoComplete="off"
        aria-invalid={!isValid}
        value={store.scoreTextOf(response)}
        onChange={({ target }) => store.typeScore(response, target.value)}
        onKeyDown={handleKeyDown}
      />
      {!isValid && (
        <p role="alert">
          <span className="p-icon-exclamation" aria-hidden="true" /> {stringFormat(scoring.range, question.maxScore)}
        </p>
      )}
    </div>
  )
})

/** The grid's records come without the cards of creative answers, and with the beginnings of long ones. */
function useWhole({ assessmentToken }: ResultsStore, response: QuestionResult, isNeeded: boolean) {
  // `retryCount` and `lastUpdatedOn` aren't sent with the request. They are taken out to start it
  // again when the answer has changed under the same question and token.
  const { questionId, studentAssessmentToken, retryCount, lastUpdatedOn } = response
  // Each result replaces the whole object, so a success clears an earlier failure and the other
  // way round.
  const [read, setRead] = useState<{ whole?: QuestionResult; failure?: string }>({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: a further attempt brings a further answer, and so does one after the work was given back
  useEffect(() => {
    // Belongs to this run of the effect. The cleanup sets it to false, so a slow reply to an older
    // request can't overwrite a newer one.
    let isCurrent = isNeeded
    if (isNeeded) {
      AssessmentEngineService.getStudentResponses(assessmentToken, questionId, studentAssessmentToken).then(
        ([whole]) => isCurrent && setRead({ whole }),
        (reason) => isCurrent && setRead({ failure: describeEngineFailure(reason) }),
      )
    }
    return () => {
      isCurrent = false
    }
  }, [isNeeded, assessmentToken, questionId, studentAssessmentToken, retryCount, lastUpdatedOn])
  // A short answer may have taken the place of a long one.
  return isNeeded ? read : {}
}
