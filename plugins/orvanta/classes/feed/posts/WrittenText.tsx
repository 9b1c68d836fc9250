import type { ReactNode } from 'react'
import { AfterStandstill, TEXT_ROOM } from '#ui-kit/elements/states/AfterStandstill.tsx'
import { LONGEST_AT_ONCE, Unhurried } from '#ui-kit/elements/states/Unhurried.tsx'

interface WrittenTextProps {
  /** Of the post or comment. */
  id: string
  text: string
  /** Draws the text. */
  children: ReactNode
}

/** What somebody has written to many. Only a long one can hold a page up, and its neighbours are drawn all the same. */
export function WrittenText({ id, text, children }: WrittenTextProps) {
  return (
    <Unhurried length={text.length}>
      <AfterStandstill id={text.length > LONGEST_AT_ONCE ? id : undefined} size={TEXT_ROOM}>
        {children}
      </AfterStandstill>
    </Unhurried>
  )
}
