import { type ComponentProps, useEffect, useState } from 'react'

/** Frames that begin at once: more than an ordinary card has. */
const AT_ONCE = 20
/** Milliseconds until one more may begin. */
const PAUSE = 50

let places = AT_ONCE
let timer: ReturnType<typeof setInterval> | undefined
const waiting = new Set<() => void>()

/** A frame of a card. Each is work for the browser itself, with which all of its windows wait, so hundreds come one by one. */
export function FrameInTurn({ title, ...frame }: ComponentProps<'iframe'>) {
  const [hasTurn, setTurn] = useState(takePlace)
  useEffect(() => {
    if (hasTurn) return
    const begin = () => setTurn(true)
    waiting.add(begin)
    run()
    return () => void waiting.delete(begin)
  }, [hasTurn])
  return hasTurn ? <iframe title={title} {...frame} /> : <span hidden data-unfinished />
}

function takePlace(): boolean {
  if (places === 0) return false
  places--
  run()
  return true
}

function run(): void {
  timer ??= setInterval(giveBack, PAUSE)
}

function giveBack(): void {
  const [next] = waiting
  if (next) {
    waiting.delete(next)
    next()
  } else if (places < AT_ONCE) places++
  else {
    clearInterval(timer)
    timer = undefined
  }
}
