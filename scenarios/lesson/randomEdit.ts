/*
 * Turns a lesson and a seed into one pseudo-random event: its type and its data. The draws come
 * one after another from a state that begins at the seed, so the result depends on the seed, the
 * lesson's contents and the order of the calls. Adding or moving a draw changes what the later
 * ones give for a known seed.
 */
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditData } from '#lesson/editing/EditEvent.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'

/** An edit of anything in the lesson, sensible or not. The same seed gives the same choices. */
export function randomEdit(lesson: Lesson, seed: number): [type: string, data: EditData] {
  let state = seed
  const below = (count: number) => {
    // Math.imul keeps the product within 32 bits, and the unsigned shift drops the sign, so the
    // remainder runs from 0 to count - 1.
    state = Math.imul(state ^ (state >>> 15), 2246822507) + 374761393
    return (state >>> 8) % count
  }
  // An empty list draws below(1), which is 0, and yields undefined instead of dividing by zero.
  const pick = <Item>(items: readonly Item[]) => items[below(items.length || 1)]
  const card = pick(getAllCards(lesson))!
  const [cardId, to] = [card.id, pick(lesson.cards)?.id]
  const component = pick(getAllCards(lesson).flatMap(({ components }) => components))
  const created: [string, EditData] = [
    COMPONENT_EVENT.CREATE,
    { cardId, component: { type: 'shape', styles: { left: below(800) } } },
  ]

  // `created` stands twice among fifteen entries, so a new component has two chances in fifteen.
  return pick<[string, EditData]>([
    created,
    created,
    [COMPONENT_EVENT.REMOVE, { component }],
    [COMPONENT_EVENT.STYLES_UPDATE, { component, changes: { styles: [{ property: 'left', value: below(800) }] } }],
    [
      COMPONENT_EVENT.STYLES_UPDATE,
      { component, changes: { styles: [{ property: `points.${below(3)}.x`, value: seed }] } },
    ],
    [COMPONENT_EVENT.UPDATE, { component, changes: { blob: [{ property: 'content', value: `<p>${seed}<br></p>` }] } }],
    [CARD_EVENT.ADD, { cardType: pick(['TEACHER', 'SEGMENT', 'STUDENT'] as const), index: 1 + below(5), parentId: to }],
    [CARD_EVENT.REMOVE, { card }],
    [CARD_EVENT.DUPLICATE, { card }],
    [CARD_EVENT.SELECTION_CHANGE, { card }],
    [CARD_EVENT.VISIBILITY_TOGGLE, { card }],
    [CARD_EVENT.REORDER_CARD, { card, to }],
    [
      pick([CARD_EVENT.SWAP_TEACHER_TO_STUDENT, CARD_EVENT.SWAP_STUDENT_TO_TEACHER, CARD_EVENT.MOVE_STUDENT_CARD])!,
      { card, to },
    ],
    [CARD_EVENT.HISTORY_CHANGE, { isRedo: below(3) === 0 }],
    ['lesson:card_ratio_changed', { cardAspectRatio: below(4) ? undefined : pick(['4:3', '16:9']) }],
  ])!
}
