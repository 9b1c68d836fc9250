/*
 * Shows found questions in a scrolling list that loads more by itself, and draws the line that
 * describes one question. `QuestionList` observes `pages`, so a finished load redraws it; each
 * redraw and each scroll then calls `fill`, which asks `pages` for more while little is left below
 * the visible part. `QuestionLine` needs only a question and knows nothing of the list.
 */
import './find.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { replaceBlanks } from '#question-types/rules/blanks.ts'
import { hasContent, plainText } from '#question-types/rules/plainText.ts'
import { heightBelow, NEAR_END } from '#ui-kit/elements/lists/nearEnd.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { useCellKeys } from '#ui-kit/focus/useCellKeys.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import type { FoundQuestion } from '../services/ActivityBank.ts'
import type { QuestionPages } from '../services/QuestionPages.ts'
import { typeName } from '../texts.ts'

interface QuestionListProps {
  pages: QuestionPages
  /** Stands where nothing was found. */
  empty: ReactNode
  renderRow: (question: FoundQuestion) => ReactNode
}

/** The questions of a search. It reads on as its end comes into view. */
export const QuestionList = observer(function QuestionList({ pages, empty, renderRow }: QuestionListProps) {
  const { data, isLoading, isComplete, hasFailed } = pages
  const scroller = useRef<HTMLDivElement>(null)
  const rowKeys = useCellKeys<HTMLUListElement>('bank-list-item')
  const fill = () => {
    const element = scroller.current
    // A hidden list has a height of 0 and would seem to be at its end, so it asks for nothing.
    // After a failure only the retry button asks again; otherwise the redraw that shows the
    // failure would repeat the request at once.
    if (element?.clientHeight && !pages.hasFailed && heightBelow(element) < NEAR_END) void pages.loadMore()
  }
  // Has no dependency list on purpose: it must run after each render, so that a first page too
  // short to fill the element is followed by the next without a scroll.
  useEffect(fill)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another search begins at its top
  useEffect(() => {
    scroller.current?.scrollTo({ top: 0 })
  }, [pages])
  return (
    <div ref={scroller} className="ov-bank-list" aria-busy={isLoading} onScroll={fill}>
      <ul {...rowKeys}>
        {data.map((question) => (
          <li key={question.id}>{renderRow(question)}</li>
        ))}
      </ul>
      {isLoading && <LoadingSpinner />}
      {isComplete && data.length === 0 && empty}
      {hasFailed && <ListFailure title={lang.assessmentQuestion.loadFailed} onRetry={() => void pages.loadMore()} />}
    </div>
  )
})

/** What a list shows of a question: its type and the beginning of its text. */
export function QuestionLine({ question, place }: { question: FoundQuestion; place?: string }) {
  const { activityType, instructions, metadata } = question
  // The cloze text stands in for instructions without content, and '' where both are missing.
  // Blanks show as '____'.
  const text = replaceBlanks((hasContent(instructions) ? instructions : metadata?.clozeText) ?? '', () => '____')
  const icon = ASSESSMENT_CONSTANTS.ACTIVITY_TYPE_CLASSNAMES[activityType?.id ?? '']
  const kind = typeName(activityType?.id)
  return (
    <>
      <span className={clsx('activity-type-icon', icon)} role="img" aria-label={kind} title={kind} />
      <span className="ov-bank-line ov-grow">
        {plainText(text) ? (
          <bdi>
            <SanitizedHtml textFriendly text={text} />
          </bdi>
        ) : (
          <span className="ov-muted ov-cut">{lang.bank.noText}</span>
        )}
        {place && <small className="ov-cut">{place}</small>}
      </span>
    </>
  )
}
