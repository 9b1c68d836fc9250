import type { CardStyles, NewCard } from '#lesson/model/Lesson.ts'
import type { QuestionResponse } from '../../../session/sessionRecords.ts'
import { answerTextOf, foldAnswer, type PollRecord, studentKeyOf } from '../../service/PollRecord.ts'
import { looksOf } from '../../service/pollKinds.ts'
import { type Anchor, BUBBLE_TYPES, type BubbleRecord, DISPLAY_COLOR } from './BubbleRecord.ts'
import { listGridPositions } from './grid.ts'

/** An answer bubble that the teacher has moved, coloured, connected or deleted. */
export interface StoredBubble extends BubbleRecord {
  deleted?: boolean
}

type Filling = StoredBubble & Required<Pick<BubbleRecord, 'names' | 'responseIds'>>

/**
 * The bubbles of a poll's answers. The answers are played through in their order, so the same answers always give the
 * same bubbles at the same places, and one more answer changes only those that it concerns.
 */
export function buildAnswerBubbles(
  poll: PollRecord,
  anchor: Anchor,
  stored: readonly StoredBubble[],
  cardStyles: CardStyles,
): BubbleRecord[] {
  const typeId = poll.activityType?.id
  const looks = looksOf(typeId)
  const isCreative = looks?.answer === 'card'
  const type = isCreative ? BUBBLE_TYPES.CREATIVE_RESPONSE : BUBBLE_TYPES.TEXT_RESPONSE
  const places = listGridPositions(typeId, anchor)
  const storedByResponse = new Map(stored.flatMap((bubble) => bubble.responseIds?.map((id) => [id, bubble]) ?? []))
  const bubbles = new Map<string, Filling>()
  const byText = new Map<string, Filling>()
  const byStudent = new Map<string, { bubble: Filling; name: string }>()

  /** A stored bubble uses up the slot that it had, so that the later ones stay where they are. */
  function open(responseId: string, kept?: StoredBubble): Filling {
    const id = `answer:${kept?.responseIds?.[0] ?? responseId}`
    const { pollId } = anchor
    const bubble = bubbles.get(id) ?? {
      ...{ ...places.next().value, color: DISPLAY_COLOR.GREY, ...kept },
      ...{ id, type, pollId, names: [], responseIds: [] },
    }
    bubbles.set(id, bubble)
    return bubble
  }

  function choose({ id = '' }: QuestionResponse, answer: string, left?: Filling): Filling {
    const kept = storedByResponse.get(id)
    if (kept) return open(id, kept)
    const text = foldAnswer(answer)
    const equal = isCreative ? undefined : byText.get(text)
    if (equal && !equal.deleted && equal.names.length > 0 && foldAnswer(equal.value?.text) === text) return equal
    // A student who was alone in a bubble keeps it, even one that the teacher has deleted.
    return left?.names.length === 0 ? Object.assign(left, { deleted: false }) : open(id)
  }

  for (const response of poll.responses ?? []) {
    const { id = '', jsonAnswer, userName: name = '' } = response
    const answer = answerTextOf(poll, response)
    const earlier = looks?.isSeveral ? undefined : byStudent.get(studentKeyOf(response))
    earlier?.bubble.names.splice(earlier.bubble.names.indexOf(earlier.name), 1)
    const bubble = choose(response, answer, earlier?.bubble)
    if (isCreative) Object.assign(bubble, { card: jsonAnswer && withStyles(jsonAnswer, cardStyles), cardStyles })
    else if (bubble.names.length === 0) bubble.value = { text: answer }
    bubble.names.push(name)
    bubble.responseIds.push(id)
    if (!bubble.deleted) byText.set(foldAnswer(answer), bubble)
    byStudent.set(studentKeyOf(response), { bubble, name })
  }
  const shown = [...bubbles.values()].filter(({ deleted, names }) => !deleted && names.length > 0)
  return shown.map((bubble) => ({
    ...bubble,
    // Two students may have one name.
    students: looks?.isSeveral ? [...new Set(bubble.names)] : bubble.names,
  }))
}

const styled = new WeakMap<NewCard, NewCard>()

/** The card with the styles that it lacks. It is the same record each time, so that it is drawn only once. */
export function withStyles(card: NewCard, styles: CardStyles): NewCard {
  const complete = styled.get(card) ?? { ...card, styles: { ...styles, ...card.styles } }
  styled.set(card, complete)
  return complete
}
