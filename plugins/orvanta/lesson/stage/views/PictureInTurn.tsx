import { type ComponentProps, useEffect, useState } from 'react'
import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'
import { Pace } from './Pace.ts'

/** So many come at once, as on an ordinary card. */
const OF_CARD = new Pace(10, 20)
const OF_LISTS = new Pace(0, 20)
/** Pixels of one that is drawn in no time. */
const LIGHT = 100_000

interface PictureInTurnProps extends ComponentProps<'img'> {
  /** Its card stands in a list, behind the one that is worked on. */
  isInList?: boolean
}

/**
 * A picture of a card. The page waits until all that come into view together are decoded, which takes a minute for some hundred
 * large ones, of few bytes. So these come one by one, and stay drawn.
 */
export function PictureInTurn({ isInList, alt, style, onLoad, onError, ...picture }: PictureInTurnProps) {
  const pace = isInList ? OF_LISTS : OF_CARD
  // What is printed isn't drawn before.
  const [hasTurn, setTurn] = useState(() => window.name === PRINT_FRAME || !picture.src || pace.takePlace())
  const [isWaiting, setWaiting] = useState(false)
  useEffect(() => (isWaiting ? pace.await(() => setTurn(true)) : undefined), [isWaiting, pace])
  return (
    <img
      // Else the page would wait for each: one of thirty bytes can take half a second.
      decoding="async"
      draggable={false}
      alt={alt}
      {...picture}
      style={hasTurn ? style : { ...style, visibility: 'hidden' }}
      data-unfinished={!hasTurn || undefined}
      onLoad={(event) => {
        const { naturalWidth, naturalHeight } = event.currentTarget
        if (naturalWidth * naturalHeight <= LIGHT) setTurn(true)
        else setWaiting(!hasTurn)
        onLoad?.(event)
      }}
      // Its name is shown instead.
      onError={(event) => {
        setTurn(true)
        onError?.(event)
      }}
    />
  )
}
