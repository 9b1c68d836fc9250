import type { Shape } from '#host/types.ts'

export const STRIP_WIDTH = 300

/** Of the strip with nothing but its header. */
export const windowHeight = 87

/** Of the list of students, while it is open. */
export const STUDENTS_HEIGHT = 288

const RADIUS = 18

export interface StripContents {
  hasActivity: boolean
  hasPollingCards: boolean
  showLatency: boolean
  isExpanded: boolean
}

export function stripHeight({ hasActivity, hasPollingCards, showLatency, isExpanded }: StripContents): number {
  return (
    windowHeight +
    (hasActivity ? 85 : 0) +
    (hasPollingCards ? 86 : 0) +
    (showLatency ? 32 : 0) +
    (isExpanded ? STUDENTS_HEIGHT : 0)
  )
}

/** Flush with the screen's upper edge, and round below. */
export function stripShape(height: number): Shape {
  const whole = { x: 0, y: 0, width: STRIP_WIDTH, height }
  return [{ rect: whole, radius: RADIUS }, { rect: { ...whole, height: RADIUS } }]
}
