/*
 * Draws the closing panel of a student's run: a heading, perhaps praise, a list of figures, and
 * reminders of skipped and flagged questions. All of it is worked out from the player store on
 * each render, and as an observer the panel redraws when the store's question list or ending
 * changes. The delivery details decide whether the figures appear and whether they tell right from
 * wrong. Open questions take the heading first, then a run that was cut short, then plain
 * completion.
 */
import { observer } from 'mobx-react-lite'
import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { Verdict } from '#tenant-server/contract/assessmentEngine.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import type { AssessmentPlayerStore } from './AssessmentPlayerStore.ts'
import { playerButtons } from './playerButtons.ts'
import { useBeginning } from './useBeginning.ts'

/** What the student has done, as far as the settings tell it. */
export const AssessmentSummary = observer(function AssessmentSummary({
  store,
  finishText,
}: {
  store: AssessmentPlayerStore
  finishText: string
}) {
  const { questionSet, assessmentDetails: details, flaggedQuestionsCount, openCount, ending } = store
  const texts = lang.learnerSummary
  const user = UserStore.actor()
  const holder = useBeginning<HTMLElement>()
  // An entry without a status matches no verdict, so open questions are in none of these counts.
  const count = (status: Verdict) => questionSet.filter(({ questionStatus }) => questionStatus === status).length
  const skipped = questionSet.filter((entry) => entry.skipped).length
  // One of the three feedback settings is enough to tell verdicts; with none of them, the rows for
  // right and wrong answers disappear.
  const isTold = details.showFeedback || details.showIncorrectFeedback || details.showAnswerOnIncorrectResponse
  // An undefined figure removes its row, but 0 keeps it: with verdicts told and nothing right, the
  // correct row shows 0. The partly correct count turns 0 into undefined, so that row needs at
  // least 1.
  const figures: [label: string, figure: number | undefined, icon: string][] = [
    [texts.questions, details.questionCount, 'list-ol'],
    [texts.correct, isTold ? count('CORRECT') : undefined, 'check-circle'],
    [
      lang.assessment.resultsViewer.status.PARTIALLY_CORRECT,
      (isTold && count('PARTIALLY_CORRECT')) || undefined,
      'transparency-icon',
    ],
    [texts.incorrect, isTold ? count('INCORRECT') : undefined, 'times-circle'],
    [isTold ? texts.unscored : lang.learnerNavigation.grid.answered, count('ANSWERED'), 'pencil'],
  ]
  const isCutShort = ending === 'TIME_IS_UP' || ending === 'STOPPED'
  // The store gives an openCount of 0 once time is up, so that number alone would pass a stopped
  // run off as done.
  const isDone = !isCutShort && openCount === 0
  // With five questions, four answered and one skipped, there is no praise; nor is there any when
  // no question has a status.
  const isPraised = isDone && skipped === 0 && questionSet.some(({ questionStatus }) => questionStatus)
  const cut = ending === 'STOPPED' ? lang.assessmentPlayer.errors.ended : lang.assessmentlearner.labels.timeIsOut
  return (
    <section ref={holder} tabIndex={-1} className="ov-player__message ov-player-summary mod-no-focus">
      {user && !isCutShort ? (
        <InitialsAvatar user={user} size="large" />
      ) : (
        <span
          className={isCutShort ? 'p-icon-clock-o' : isPraised ? 'p-icon-trophy' : 'p-icon-list-ol'}
          aria-hidden="true"
        />
      )}
      <h2>
        {openCount > 0
          ? stringFormat(getSentence(openCount, texts.openQuestions), openCount)
          : isCutShort
            ? cut
            : texts.assessmentCompletedTitle}
      </h2>
      {isPraised && <p>{texts.assessmentCompletedMessage}</p>}
      {details.showSummaryOnAssessmentCompletion && (
        <dl>
          {figures
            .filter(([, figure]) => figure !== undefined)
            .map(([label, figure, icon]) => (
              <div key={label} className="ov-card">
                <dt>
                  <span className={`p-icon-${icon}`} aria-hidden="true" /> {label}
                </dt>
                <dd className="ov-num">{figure}</dd>
              </div>
            ))}
        </dl>
      )}
      {skipped > 0 && <p>{`${texts.skippedQuestions} ${skipped}`}</p>}
      {flaggedQuestionsCount > 0 && <p>{`${texts.bookmarkedQuestions} ${flaggedQuestionsCount}`}</p>}
      {playerButtons(store).showNavigate && openCount + skipped + flaggedQuestionsCount > 0 && (
        <p className="ov-muted">
          {texts.navigationMessagePart1} <span className="p-icon-list-ol" aria-hidden="true" />{' '}
          <b>{lang.assessmentlearner.buttons.navigate}</b> {texts.navigationMessagePart2} <b>{finishText}</b>{' '}
          {texts.navigationMessagePart4}
        </p>
      )}
    </section>
  )
})
