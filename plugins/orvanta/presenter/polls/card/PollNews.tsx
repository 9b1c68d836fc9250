/*
 * Puts the state of a poll into one line of text: a count for its options where it has them, else
 * the number of answers.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { SpokenNews } from '#ui-kit/elements/SpokenNews.tsx'
import { countOptions, sayColumns } from '../service/countAnswers.ts'
import type { PollRecord } from '../service/PollRecord.ts'

/** Tells a screen reader how a running poll stands. */
export function PollNews({ poll }: { poll: PollRecord }) {
  const count = poll.responses?.length ?? 0
  const news = poll.activityOptions?.length
    ? sayColumns(countOptions(poll))
    : stringFormat(lang.presenter.pollCanvas.answersSoFar, count)
  // Until the first answer the text is empty, so a new poll isn't announced with zeros.
  return <SpokenNews text={count > 0 ? news : ''} />
}
