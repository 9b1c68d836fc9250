import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { readStoredDate } from '../../document/storedDates.ts'
import type { TimelineMode } from './checkTimeline.ts'

export interface DemarcationData {
  label: string
  /** From 0 at the line's start to 1 at its end. */
  ratio: number
}

export interface TimelinePoint<Item> extends DemarcationData {
  item: Item
  /** The same for points of one time and label. */
  look: string
}

const DAY = 24 * 60 * 60_000

/** The rows' points in the order of their times, and in proportion to them. Without different times they lie evenly. */
export function placeOnTimeline<Item>(
  rows: { item: Item; label: string; storedTime: string }[],
  mode: TimelineMode,
): TimelinePoint<Item>[] {
  const timed = rows
    .map(({ item, label, storedTime }) => {
      const { time, name } = readTime(storedTime, mode)
      return { item, time, label: label || name }
    })
    .sort((one, other) => one.time - other.time)
  const start = timed[0]?.time ?? 0
  const span = (timed.at(-1)?.time ?? 0) - start
  return timed.map(({ item, time, label }, index) => ({
    item,
    label,
    ratio: span > 0 ? (time - start) / span : index / Math.max(1, timed.length - 1),
    look: JSON.stringify([time, label.normalize()]),
  }))
}

/** In whole years or days, so that what reads alike is alike. */
function readTime(stored: string, mode: TimelineMode): { time: number; name: string } {
  const date = mode === 'LABEL' ? undefined : readStoredDate(stored)
  if (!date) return { time: 0, name: '' }
  if (mode === 'YEAR') return { time: date.getFullYear(), name: String(date.getFullYear()) }
  const time = new Date(0).setUTCFullYear(date.getFullYear(), date.getMonth(), date.getDate()) / DAY
  return { time, name: DateFormatter.format(date, 'MONTH_DATE_YEAR') }
}

/**
 * Spreads slots evenly over a width, around 0. Those that would be too narrow in one row take turns in two, where each
 * of the lower row lies under a gap of the upper one.
 */
export function spreadSlots(count: number, width: number, leastWidth: number, gap: number) {
  const rowCount = (width + gap) / count - gap >= leastWidth ? 1 : 2
  const pitch = (width + gap) / (count + rowCount - 1)
  const places = Array.from({ length: count }, (_, index) => ({
    x: (index - (count - 1) / 2) * pitch,
    row: index % rowCount,
  }))
  return { rowCount, slotWidth: pitch * rowCount - gap, places }
}
