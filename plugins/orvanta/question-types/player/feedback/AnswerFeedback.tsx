/*
 * Turns a graded response into the message below a question. `AnswerFeedback` keeps the live
 * region and scrolls to it, and `Message` combines the evaluation with the response: the
 * evaluation decides what may be told, the response supplies the words. The helpers at the end
 * turn the key and the teacher's remarks into lines for `AnswerLines`.
 */
import clsx from 'clsx'
import { useEffect, useRef } from 'react'
import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { DeliveredQuestion, GradedResponse } from '#tenant-server/contract/assessmentEngine.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { hasContent } from '../../rules/plainText.ts'
import { rowsOf } from '../../rules/rows.ts'
import type { Evaluation } from '../evaluateResponse.ts'
import { AnswerLines } from './AnswerLines.tsx'
import { type AnswerLine, labelOfPart, toOptionLines, toPartKeyLines } from './toLines.ts'

/**
 * The alert class and the icon for each status.
 */
const LOOKS = {
  CORRECT: ['alert-success', 'p-icon-check-circle'],
  INCORRECT: ['alert-danger', 'p-icon-times-circle'],
  PARTIALLY_CORRECT: ['alert-warning', 'p-icon-transparency-icon'],
  ANSWERED: ['alert-info', 'p-icon-info-circle'],
}

interface AnswerFeedbackProps {
  question: DeliveredQuestion
  evaluation: Evaluation
  /** Another answer is shown than the one that was graded, and isn't submitted yet. */
  isChanged: boolean
}

/** What a student is told about a graded answer: the verdict, the teacher's words, the retries, and the key. */
export function AnswerFeedback({ question, evaluation, isChanged }: AnswerFeedbackProps) {
  const { feedBack } = question
  const holder = useRef<HTMLDivElement>(null)
  // Runs when another response object arrives, not on each render. With 'nearest' the page doesn't
  // move if the message is already in view.
  useEffect(() => {
    if (feedBack) holder.current?.scrollIntoView({ block: 'nearest' })
  }, [feedBack])
  // The status element is there even when empty, because screen readers announce reliably only
  // what changes inside an existing live region.
  return (
    <div ref={holder} role="status">
      {feedBack && <Message {...{ question, evaluation, isChanged, feedBack }} />}
    </div>
  )
}

function Message(props: AnswerFeedbackProps & { feedBack: GradedResponse }) {
  const { question, feedBack, evaluation, isChanged } = props
  const { verdict, showsKey, showRetryCount } = evaluation
  const { labels } = lang.activitylib
  // Falls back to the neutral look when there is no verdict to tell or when the answer has been
  // changed since.
  const told = (!isChanged && verdict) || 'ANSWERED'
  const [look, icon] = LOOKS[told]
  const retries = showRetryCount ? feedBack.numberOfRetriesRemaining : 0
  // The count is used twice: it selects the singular or plural wording and is the last value
  // filled in. 'incorrect' takes one value before it, 'noStatus' none.
  const countRetries = (wording: 'noStatus' | 'incorrect', ...values: unknown[]) =>
    stringFormat(getSentence(retries, labels.retriesAvailable[wording]), ...values, retries)
  const headings = {
    CORRECT: labels.correctLbl,
    INCORRECT: retries > 0 ? countRetries('incorrect', '') : labels.incorrectLbl,
    PARTIALLY_CORRECT: lang.assessment.resultsViewer.status.PARTIALLY_CORRECT,
    ANSWERED: lang.assessment.submittedLbl,
  }
  // Depends on the verdict and not on `isChanged`, so the teacher's words stay readable while the
  // student writes another answer.
  const remark = verdict && (feedBack.correctFeedback ?? feedBack.inCorrectFeedback)
  const key = showsKey ? toKeyLines(question, feedBack) : []
  // The heading for a wrong answer already counts the retries, so the separate line is left out
  // then. After an INCORRECT with 1 retry left, a changed answer drops the heading, `told` becomes
  // 'ANSWERED', and the line takes over the count.
  return (
    <div className={clsx('alert ov-answer-feedback', look)}>
      <span className={icon} aria-hidden="true" />
      <div>
        {!isChanged && <strong>{headings[told]}</strong>}
        {hasContent(remark) && <SanitizedHtml isBlock text={remark} />}
        {verdict && <AnswerLines lines={toRemarkLines(question, feedBack)} />}
        {retries > 0 && told !== 'INCORRECT' && <p>{countRetries('noStatus')}</p>}
        {key.length > 0 && <strong>{getSentence(key.length, labels.correctAnswers)}</strong>}
        <AnswerLines lines={key} />
      </div>
    </div>
  )
}

/**
 * Correct options for the whole question take precedence, even an empty list. Otherwise each part
 * looks up its own by id, and a part without feedback gets an empty list.
 */
function toKeyLines(question: DeliveredQuestion, { correctOptions, answerFeedBacks }: GradedResponse): AnswerLine[] {
  if (correctOptions) return toOptionLines(question, correctOptions)
  return toPartKeyLines(
    question,
    ({ id }) => answerFeedBacks?.find((one) => one.activityId === id)?.correctOptions ?? [],
  )
}

/** The teacher's words on the chosen options, or on single rows and slots. */
function toRemarkLines(question: DeliveredQuestion, feedBack: GradedResponse): AnswerLine[] {
  const { optionFeedbacks = [], answerFeedBacks = [] } = feedBack
  // A label tells several remarks apart, so a single one goes without.
  const onOptions = optionFeedbacks.map(({ activityOptionId: id, feedback: text }) => ({
    id,
    text,
    label: optionFeedbacks.length > 1 ? toOptionLines(question, [{ id }])[0]?.label : undefined,
  }))
  // Goes by the question's rows and not by the feedback, which keeps the lines in the order of the
  // question.
  const onParts = rowsOf(question).map((part, index) => ({
    id: part.id,
    label: labelOfPart(question, part, index),
    text: answerFeedBacks.find(({ activityId }) => activityId === part.id)?.inCorrectFeedback ?? '',
  }))
  // Options come before parts, and entries without content are dropped here.
  return [...onOptions, ...onParts].filter(({ text }) => hasContent(text))
}
