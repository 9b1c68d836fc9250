/*
 * Lists polls as buttons with a thumbnail, a type name and a start time, and reports the id of the
 * one clicked. The selection belongs to the owner, which passes it back as a prop.
 */
import { useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { useInView } from '#ui-kit/elements/states/useInView.ts'
import { FittedCard } from '../FittedCard.tsx'
import type { PollRecord } from '../service/PollRecord.ts'
import { kindOf, POLL_KINDS } from '../service/pollKinds.ts'
import { formatStart } from './PollDetails.tsx'
import { PollTypeNaming } from './PollTypeNaming.ts'

interface HistoryProps {
  items: readonly PollRecord[]
  selectedId?: string
  onSelect(pollId: string): void
}

/** The strip of polls, the latest first. */
export function PollHistoryList({ items, selectedId, onSelect }: HistoryProps) {
  // Nothing is sorted here: the items are drawn as they come, so the owner must pass the latest
  // first.
  return (
    <ul className="ov-poll-history" aria-label={lang.presenter.pollresults.history}>
      {items.map((poll) => (
        <li key={poll.id}>
          <button type="button" aria-pressed={poll.id === selectedId} onClick={() => onSelect(poll.id)}>
            <Thumbnail poll={poll} />
            <span>
              {PollTypeNaming.getPollTypeName(poll)}
              <small>{formatStart(poll)}</small>
            </span>
          </button>
        </li>
      ))}
    </ul>
  )
}

/** A card is drawn only once it is in sight. */
function Thumbnail({ poll }: { poll: PollRecord }) {
  const element = useRef<HTMLSpanElement>(null)
  // The observed span is there with or without a card in it, so there is an element to watch
  // before the card is drawn.
  const isInView = useInView(element, true)
  // A poll without a known kind gets the general poll icon.
  const kind = kindOf(poll)
  return (
    <span ref={element} className="ov-poll-history__thumbnail">
      {poll.card?.components?.length ? (
        isInView && <FittedCard card={poll.card} width={60} height={45} />
      ) : (
        <span className={kind ? POLL_KINDS[kind].icon : 'p-icon-poll'} aria-hidden="true" />
      )}
    </span>
  )
}
