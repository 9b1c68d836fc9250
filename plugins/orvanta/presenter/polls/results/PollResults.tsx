/*
 * Shows one poll with a header of controls, its answers and its details. The kind of the poll
 * decides between a grid of drawings, a list and a chart; the look decides only where a chart is
 * possible. The look belongs to the owner, and each control hands back a changed copy of it, so it
 * can outlast the poll on show. Answers for the list and the chart are counted first, while
 * drawings go to the grid with the poll itself.
 */
import { type ReactNode, Suspense } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { countAnswers } from '../service/countAnswers.ts'
import { latestResponses, type PollRecord } from '../service/PollRecord.ts'
import { kindOf, POLL_KINDS } from '../service/pollKinds.ts'
import { listSilentUsers, PollDetails } from './PollDetails.tsx'
import { PollResultsGrid } from './PollResultsGrid.tsx'
import { PollResultsList } from './PollResultsList.tsx'
import { PollTypeNaming } from './PollTypeNaming.ts'

/**
 * The chart is imported apart from this module, and the Suspense around the answers shows a
 * spinner while it loads.
 */
const PollResultsChart = lazyPart(() => import('./PollResultsChart.tsx'))

/**
 * These names are also the keys of the button texts, so a new view needs a text under its own
 * name.
 */
const VIEWS = ['pie', 'bars', 'list'] as const

/** How the teacher looks at polls, from one to the next. */
export interface ResultsLook {
  view: (typeof VIEWS)[number]
  showNames: boolean
}

interface ResultsProps {
  poll: PollRecord
  look: ResultsLook
  onLookChange(look: ResultsLook): void
  /** The owner's buttons at the end of the header. */
  actions?: ReactNode
  onAddCard?: (card: NewCard) => unknown
}

/** One poll's answers in the way that fits its kind, with its details beside them. */
export function PollResults({ poll, look, onLookChange, actions, onAddCard }: ResultsProps) {
  const { showNames } = look
  const texts = lang.presenter.pollresults
  // A poll of unknown kind is treated as a text poll and ends up as a list.
  const answer = POLL_KINDS[kindOf(poll) ?? 'text'].answer
  const hasCharts = answer === 'option' || answer === 'number'
  // The look itself stays as it was. A teacher who chose the pie sees a text poll as a list, and
  // the pie again at the next poll that has charts.
  const view = hasCharts ? look.view : 'list'
  // Counts the latest responses, so a student who answers again doesn't add to the sum. With 3
  // answered and 2 silent the header says 3 of 5.
  const answered = latestResponses(poll.responses).length
  // A paused poll counts as running here; only the header's word tells them apart.
  const isRunning = poll.status !== 'STOPPED'

  const showAnswers = () => {
    // A stopped poll may still be awaited, and then an empty result isn't final yet.
    const isOpen = isRunning || poll.isAwaited
    if (answered === 0) return <EmptyState title={isOpen ? texts.noAnswers : texts.nobodyAnswered} description="" />
    // Drawings can't be summed up in columns, so this branch has to come before the counting.
    if (answer === 'card') return <PollResultsGrid {...{ poll, showNames, onAddCard }} />
    const counted = { columns: countAnswers(poll), showNames }
    return view === 'list' ? <PollResultsList {...counted} /> : <PollResultsChart kind={view} {...counted} />
  }
  return (
    <>
      <header className="ov-poll-results__header">
        <div className="ov-grow">
          <h1>{PollTypeNaming.getPollTypeTitle(poll)}</h1>
          <p className="ov-num">
            {isRunning && <b>{poll.status === 'PAUSED' ? texts.paused : texts.running}</b>}
            {stringFormat(texts.answeredOf, answered, answered + listSilentUsers(poll).length)}
          </p>
        </div>
        {hasCharts && (
          <fieldset className="ov-segmented" aria-label={texts.view}>
            {VIEWS.map((name) => (
              <button
                key={name}
                type="button"
                aria-pressed={name === view}
                onClick={() => onLookChange({ ...look, view: name })}
              >
                {texts[name]}
              </button>
            ))}
          </fieldset>
        )}
        <Tick checked={showNames} onChange={(isOn) => onLookChange({ ...look, showNames: isOn })}>
          {texts.names}
        </Tick>
        {actions}
      </header>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a long list scrolls */}
      <div className="ov-poll-results__body" tabIndex={0}>
        <div className="ov-poll-results__answers">
          <Suspense fallback={<LoadingSpinner />}>{showAnswers()}</Suspense>
        </div>
        <PollDetails poll={poll} showNames={showNames} />
      </div>
    </>
  )
}
