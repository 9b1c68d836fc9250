import clsx from 'clsx'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { QuestionSession } from '../../../session/sessionRecords.ts'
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

const PICTURES = { trueFalse, yesNo, multiple, scale, creative, short: text, long: text, number, wordSeed }

const NAMES = new Map<unknown, keyof typeof PICTURES>([
  [QUESTION_TYPES.TRUE_FALSE.id, 'trueFalse'],
  [QUESTION_TYPES.MULTIPLE_CHOICE.id, 'multiple'],
  [QUESTION_TYPES.LIKERT_SCALE.id, 'scale'],
  [QUESTION_TYPES.CREATIVE_RESPONSE.id, 'creative'],
  [QUESTION_TYPES.SHORT_TEXT.id, 'short'],
  [QUESTION_TYPES.LONG_TEXT.id, 'long'],
  [QUESTION_TYPES.NUMBER.id, 'number'],
  [QUESTION_TYPES.WORD_SEED.id, 'wordSeed'],
])

export interface PollPlaceholderProps {
  active?: boolean
  pollBubble?: Pick<Anchor, 'x' | 'y' | 'type' | 'hasPollCard'>
  sessionActivity?: QuestionSession
}

/** Stands at a running poll's place until its first answer comes. */
export function PollPlaceholder({ active, pollBubble, sessionActivity }: PollPlaceholderProps) {
  const poll = useLingering(active ? sessionActivity : undefined)
  const left = useLingering(active ? pollBubble?.x : undefined)
  const top = useLingering(active ? pollBubble?.y : undefined)
  const isForBars = pollBubble?.type === BUBBLE_TYPES.OVERVIEW
  if (!poll) return null
  const { title, image } = getPlaceholderInfo(poll)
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
  const named = NAMES.get(poll?.activityType?.id)
  const name = named === 'trueFalse' && poll?.activityOptions?.length !== 2 ? 'yesNo' : named
  return name ? { title: lang.pollingCard.placeholder[name], image: PICTURES[name] } : { title: '' }
}
