import type { Rect, Shape } from '#host/types.ts'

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

/** Flush with the screen's edge at which it lies, and round on the other side. */
export function stripShape(height: number, isLow = false): Shape {
  const whole = { x: 0, y: 0, width: STRIP_WIDTH, height }
  const edge = { ...whole, y: isLow ? height - RADIUS : 0, height: RADIUS }
  return [{ rect: whole, radius: RADIUS }, { rect: edge }]
}

/** Whether the strip lies at the screen's lower edge, from which it grows upwards. */
export function isLow({ y, height }: Rect, workArea: Rect): boolean {
  return y > workArea.y && y + height === workArea.y + workArea.height
}
