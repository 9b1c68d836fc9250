import './stars.css'
import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

export const STARS = ['one', 'two', 'three', 'four', 'five'] as const

type Handler = (event: MouseEvent<HTMLElement>) => unknown

export interface StarRatingProps {
  rating?: number | string | null
  totalReviews?: number | string
  ratingLbl?: string
  /** What it gives stands right after the stars. */
  postlude?: () => ReactNode
  /** The star is the event's target; its `data-rating` counts from 0. */
  starsClickHandler?: Handler
  starsHoverHandler?: Handler
  totalClickHandler?: Handler
}

/** A rating in whole stars. Its handlers only hear the pointer: what they do must be within the keys' reach elsewhere. */
export function StarRating(props: StarRatingProps) {
  const { rating = 0, totalReviews = 0, ratingLbl, postlude, starsClickHandler, starsHoverHandler } = props
  const filled = Math.round(Number(rating)) || 0
  const count = Number.parseInt(String(totalReviews), 10)
  const texts = lang.storefront.rating
  const pointer = { onClick: starsClickHandler, onMouseOver: starsHoverHandler, onMouseOut: starsHoverHandler }
  return (
    <span className={clsx('rating-ctr', Boolean(Number(rating)) && `mod-${filled}-star`)}>
      <span className="rating-ctr-stars">
        <span role="img" aria-label={filled ? stringFormat(texts.stars, filled) : texts.none}>
          {STARS.map((name, index) => (
            <span
              key={name}
              className={clsx('rating', name, index < filled ? 'p-icon-star-filled' : 'p-icon-star')}
              data-rating={index}
              {...pointer}
            />
          ))}
        </span>
        {postlude?.()}
      </span>
      {Boolean(count) && (
        <span className="review-count ov-num" {...{ onClick: props.totalClickHandler }}>
          ({count})
        </span>
      )}
      <span className="rating-lbl">{ratingLbl}</span>
    </span>
  )
}
