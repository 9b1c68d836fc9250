import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { ActivityBlob } from '../../document/LearningActivity.ts'

const { ROWS } = ACTIVITY_CONSTANTS.TABLE

/** In shares of the picture's width and height. */
export interface DiagramPoint {
  left: number
  top: number
}

export function pictureOf({ labeledImage }: ActivityBlob): string | undefined {
  const { image } = Object(labeledImage)
  return typeof image === 'string' && image ? image : undefined
}

/** Point k belongs to row k; null for a row that has none yet. */
export function pointsOf({ labeledData }: ActivityBlob): (DiagramPoint | null)[] {
  const { points } = Object(labeledData)
  const isShare = (value: unknown) => typeof value === 'number' && value >= 0 && value <= 1
  return Array.isArray(points)
    ? points.slice(0, ROWS).map((point) => (isShare(point?.left) && isShare(point?.top) ? point : null))
    : []
}

/** The change of the blob that stores them. */
export function withPoints({ labeledData }: ActivityBlob, points: (DiagramPoint | null)[]): ActivityBlob {
  const kept = points.slice(0, points.findLastIndex(Boolean) + 1)
  return { labeledData: { labels: {}, ...Object(labeledData), points: kept } }
}
