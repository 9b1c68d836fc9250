import type { PointerEvent, SyntheticEvent } from 'react'

/** Along the lower edge lie the browser's own controls, so high in the film's own pixels. */
const CONTROLS = 72

/** Whether the film stood when a finger came down on its picture. */
let stood: boolean | undefined

/** A mouse starts and stops a film by a click on its picture. On a board a finger would only bring up the small controls. */
export const playByTap = {
  onPointerDown({ currentTarget: film, pointerType, clientY }: PointerEvent<HTMLVideoElement>): void {
    const frame = film.matches(':fullscreen') ? film : film.parentElement!
    const { bottom, height } = frame.getBoundingClientRect()
    const isOnPicture = (bottom - clientY) * film.clientHeight > CONTROLS * height
    stood = pointerType === 'touch' && isOnPicture ? film.paused : undefined
  },

  onClick({ currentTarget: film }: SyntheticEvent<HTMLVideoElement>): void {
    // A phone's button in the middle of the picture has done it already.
    if (film.paused !== stood) return
    if (stood) film.play().catch(() => undefined)
    else film.pause()
  },
}
