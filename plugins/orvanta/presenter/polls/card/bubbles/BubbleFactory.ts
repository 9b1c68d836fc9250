/*
 * Finds, by a bubble's type, the component that fills its frame and the class that styles the
 * frame.
 */
import type { ComponentType } from 'react'
import { BUBBLE_TYPES, type BubbleType, bubbleTypeFromPollTypeId } from '../model/BubbleRecord.ts'
import { CreativeResponseBubble, PollCardBubble, TextResponseBubble } from './answerKinds.tsx'
import type { BubbleProps } from './Bubble.tsx'
import { OverviewBubble } from './OverviewBubble.tsx'
import { TeacherBubble } from './TeacherBubble.tsx'

/**
 * Both sit in one entry, so a new type needs one line here. For a type without an entry both
 * lookups give undefined, and Bubble draws nothing.
 */
const KINDS: Partial<Record<BubbleType, [content: ComponentType<BubbleProps>, styleClass: string]>> = {
  OVERVIEW: [OverviewBubble, 'overview-bubble'],
  POLL_CARD: [PollCardBubble, 'card-bubble'],
  TEACHER: [TeacherBubble, 'teacher-bubble'],
  TEXT_RESPONSE: [TextResponseBubble, 'text-bubble'],
  CREATIVE_RESPONSE: [CreativeResponseBubble, 'card-bubble'],
}

/** What is drawn inside the frame of each type of bubble. A seed is never drawn. */
export const BubbleFactory = {
  TYPES: BUBBLE_TYPES,
  bubbleTypeFromPollTypeId,
  // Gives the component itself, the same one each time, so React keeps its state between renders.
  create: (type: BubbleType) => KINDS[type]?.[0],
  styleClassOf: (type: BubbleType) => KINDS[type]?.[1],
}
