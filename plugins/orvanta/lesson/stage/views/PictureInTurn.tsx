import type { ComponentProps } from 'react'
import { drawPictureInTurn } from '#ui-kit/media/drawPicturesInTurn.ts'

interface PictureInTurnProps extends ComponentProps<'img'> {
  /** Its card stands in a list, behind the one that is worked on. */
  isInList?: boolean
}

/** A picture of a card. Hundreds of large ones are drawn one after the other. */
export function PictureInTurn({ isInList, alt, ...picture }: PictureInTurnProps) {
  return (
    <img
      ref={(element) => void (element && drawPictureInTurn(element, isInList))}
      // Else the page would wait for each: one of thirty bytes can take half a second.
      decoding="async"
      draggable={false}
      alt={alt}
      {...picture}
    />
  )
}
