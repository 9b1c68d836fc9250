/*
 * Draws a rating as a row of stars and names it for screen readers. Both use the same rounding, so
 * label and picture agree.
 */
import clsx from 'clsx'

export interface HalfStarRatingProps {
  wrapperCls?: string
  value?: number
  maxValue?: number
}

/** An average rating as stars, to the nearest half. */
export function HalfStarRating({ wrapperCls, value = 5, maxValue = 5 }: HalfStarRatingProps) {
  const stars = toStars(value, maxValue)
  return (
    <span className={clsx('ov-rating', wrapperCls)} role="img" aria-label={`${toHalves(value)} / ${maxValue}`}>
      {stars.map((kind, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a star is its place
        <span key={index} className={`rating-star-icon type__${kind}-star`}>
          <span className="p-icon-star" />
          {kind !== 'empty' && <span className="p-icon-star-filled" />}
        </span>
      ))}
    </span>
  )
}

type Star = 'full' | 'half' | 'empty'

export function toStars(value: number, maxValue: number): Star[] {
  const shown = toHalves(value)
  // A value of 3.7 is shown as 3.5: places 0 to 2 are full, 3 is half and 4 is empty. A broken
  // maximum rounds up to a whole star.
  return Array.from({ length: Math.ceil(maxValue) }, (_, index) => {
    if (index === Math.floor(shown) && shown % 1) return 'half'
    return index < shown ? 'full' : 'empty'
  })
}

/**
 * Turns NaN into 0, which gives empty stars.
 */
const toHalves = (value: number) => Math.round(value * 2) / 2 || 0
