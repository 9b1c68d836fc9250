/*
 * Shows a picture whose markers are answer slots and lets the learner fill each one.
 * useSlotControls supplies a control for a slot index, and this body decides where it goes: beside
 * its marker, or in a numbered list under the picture. The choice rests on the screen width and on
 * how far apart the markers lie. The slot's place in the row list ties marker, list number and
 * control together.
 */
import clsx from 'clsx'
import type { Question } from '#assessment/model/Question.ts'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { spotOf } from '../../rules/markers.ts'
import { rowsOf } from '../../rules/rows.ts'
import { useSlotControls } from '../slots/useSlotControls.tsx'
import { LabelImageMarker } from './LabelImageMarker.tsx'

export default function LearnerBody(props: LearnerProps) {
  const texts = lang.assessmentQuestionLabelImage
  const { kind, control, pool, typed } = useSlotControls(props, { namePattern: texts.marker, showsPlaceholders: true })
  const slots = rowsOf(props.questionData)
  // Both places for the controls hang on this one flag, so a slot's control is never rendered
  // twice. A large screen alone isn't enough: one crowded pair sends all controls to the list.
  const isAtMarkers = useMediaQuery(MEDIA_QUERIES.LARGE) && !areCrowded(slots)
  const hints = {
    SHORT_TEXT: texts.shortTextInstructions,
    DROPDOWN: texts.dropdownInstructions,
    DRAG_AND_DROP: texts.dndOptionsReadOnlyMessage,
  }
  return (
    <AnswerArea of={props} hint={hints[kind]} typed={typed}>
      <LabelImageMarker
        readOnly
        backgroundImage={props.questionData.metadata?.styles?.backgroundImage}
        activities={slots}
        renderBeside={isAtMarkers ? control : undefined}
      />
      {pool}
      {!isAtMarkers && (
        <ol className={clsx('ov-slot-list', slots.length > 3 && 'mod-two-columns')}>
          {slots.map(({ id }, index) => (
            <li key={id}>
              <b>{index + 1}.</b>
              {control(index)}
            </li>
          ))}
        </ol>
      )}
    </AnswerArea>
  )
}

/** Percentages of a usual picture that a control needs beside its marker. */
const ROOM = { left: 45, top: 16 }

/** Controls at markers that lie this close would cover each other. */
function areCrowded(slots: readonly Question[]): boolean {
  // Each pair is compared once, and both distances must be under the limit. Spots at left 20, top
  // 30 and left 50, top 40 differ by 30 and 10, so they crowd; with the second at top 50 the gap
  // of 20 exceeds 16 and they don't. No slots or a single one gives false.
  const spots = slots.map(spotOf)
  return spots.some((spot, index) =>
    spots
      .slice(index + 1)
      .some(({ left, top }) => Math.abs(left - spot.left) < ROOM.left && Math.abs(top - spot.top) < ROOM.top),
  )
}
