/*
 * Draws what a poll was asked about in the box that boxOfAsked works out from the poll's anchor.
 * Being an observer that reads the dragged places, it moves along while the anchor is dragged.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { FittedCard } from '../../FittedCard.tsx'
import { type Anchor, BUBBLE_TYPES } from '../model/BubbleRecord.ts'
import { boxOfAsked } from '../model/spreadBubbles.ts'
import type { CanvasState } from './CanvasState.ts'
import { onCanvas } from './onCanvas.ts'

/** What the bubble held from which a poll was asked: its words, or a picture of it. */
export const AskedAbout = observer(function AskedAbout(props: { anchor: Anchor; asked: NewCard; canvas: CanvasState }) {
  const { anchor, asked, canvas } = props
  // The dragged place is spread last so that it overrides the stored one; without a drag the
  // anchor stays as it is.
  const { left, top, right, bottom } = boxOfAsked({ ...anchor, ...canvas.dragged.get(anchor.id) })
  const size = { width: right - left, height: bottom - top }
  const isAboveBars = anchor.type === BUBBLE_TYPES.OVERVIEW
  const [first, ...others] = asked.components ?? []
  // A lone text component is shown as plain words. A second component, or none at all, makes it a
  // fitted card.
  const isText = first?.type === COMPONENT_TYPE.TEXT && others.length === 0
  return (
    <div
      className={clsx('polling-asked', isAboveBars && 'mod-above-bars')}
      style={{ ...onCanvas({ x: left, y: top }), ...size }}
    >
      {isText ? (
        <p dir="auto">{TextUtils.get(String(first.blob?.content ?? ''))}</p>
      ) : (
        <FittedCard card={asked} {...size} />
      )}
    </div>
  )
})
