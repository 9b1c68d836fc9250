import { type ComponentProps, useEffect, useState } from 'react'
import { Pace } from './Pace.ts'

/** An ordinary card has fewer. */
const pace = new Pace(20, 50)

/** A frame of a card. Each is work for the browser itself, with which all of its windows wait, so hundreds come one by one. */
export function FrameInTurn({ title, ...frame }: ComponentProps<'iframe'>) {
  const [hasTurn, setTurn] = useState(pace.takePlace)
  useEffect(() => (hasTurn ? undefined : pace.await(() => setTurn(true))), [hasTurn])
  return hasTurn ? <iframe title={title} {...frame} /> : <span hidden data-unfinished />
}
