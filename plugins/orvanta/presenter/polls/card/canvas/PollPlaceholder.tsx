/*
 * Draws a picture and a waiting text for the kind of poll that is running, at the place of its
 * bubble. The poll and both coordinates each pass through the same lingering hook, so they outlast
 * `active` together while the closing class is set. The kind found for the poll then picks the
 * text and the picture from one table.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import type { QuestionSession } from '../../../session/sessionRecords.ts'
import { kindOf, type PollKind } from '../../service/pollKinds.ts'
import { type Anchor, BUBBLE_TYPES } from '../model/BubbleRecord.ts'
import creative from '../pictures/poll-empty-creative.svg'
import multiple from '../pictures/poll-empty-multiple.svg'
import number from '../pictures/poll-empty-number.svg'
import scale from '../pictures/poll-empty-scale.svg'
import text from '../pictures/poll-empty-text.svg'
import trueFalse from '../pictures/poll-empty-truefalse.svg'
import wordSeed from '../pictures/poll-empty-wordseed.svg'
import yesNo from '../pictures/poll-empty-yesno.svg'
import { onCanvas } from './onCanvas.ts'
import { useLingering } from './useLingering.ts'

/** The picture of each kind, and the key of its text. */
const LOOKS = {
  creative: ['creative', creative],
  'word-seed': ['wordSeed', wordSeed],
  'true-false': ['trueFalse', trueFalse],
  'yes-no-other': ['yesNo', yesNo],
  multiple: ['multiple', multiple],
  scale: ['scale', scale],
  text: ['short', text],
  number: ['number', number],
} as const satisfies Record<PollKind, unknown>

export interface PollPlaceholderProps {
  active?: boolean
  pollBubble?: Pick<Anchor, 'x' | 'y' | 'type' | 'hasPollCard'>
  sessionActivity?: QuestionSession
}

/** Stands at a running poll's place until its first answer comes. */
export function PollPlaceholder({ active, pollBubble, sessionActivity }: PollPlaceholderProps) {
  // All three hooks run before the early return below, as React needs the same hooks at each
  // render. Once `active` is false they get undefined and hand back their last values for 250 ms
  // more.
  const poll = useLingering(active ? sessionActivity : undefined)
  const left = useLingering(active ? pollBubble?.x : undefined)
  const top = useLingering(active ? pollBubble?.y : undefined)
  const isForBars = pollBubble?.type === BUBBLE_TYPES.OVERVIEW
  if (!poll) return null
  const { title, image } = getPlaceholderInfo(poll)
  // Counted from the canvas's middle: a bubble at y 100 puts this at 150. Without a known place it
  // falls back to 0, 0, with no shift of 50.
  const place = { x: left ?? 0, y: top === undefined ? 0 : top + 50 }
  return (
    <div
      className={clsx('results-poll-placeholder', {
        closing: !active,
        'mod-for-bars': isForBars,
        'mod-beside-card': isForBars && pollBubble.hasPollCard,
      })}
      style={onCanvas(place)}
    >
      {image && <img src={image} alt={lang.presenter.pollCanvas.placeholderPicture} draggable={false} />}
      <div className="results-poll-placeholder-text">
        {title}
        <div className="results-poll-placeholder-awaiting">{lang.pollingCard.placeholder.awaitingResponses}</div>
      </div>
    </div>
  )
}

export function getPlaceholderInfo(poll?: QuestionSession): { title: string; image?: string } {
  const kind = poll && kindOf(poll)
  // Without a poll, or for one of no known kind, there is an empty title and no picture.
  if (!kind) return { title: '' }
  const [name, image] = LOOKS[kind]
  return { title: lang.pollingCard.placeholder[name], image }
}
