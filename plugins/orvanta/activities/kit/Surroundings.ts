/*
 * Puts what a game needs from the page, such as time, chance, text sizes and pictures, behind one
 * interface, with an implementation that takes them from the browser. A stage is given the
 * interface through its constructor, so a clock moved by hand or a fixed order of random numbers
 * can stand in without a change to the game.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import type { Random } from '#foundation/utils/shuffleArray.ts'
import { loadPicture } from './loadPicture.ts'
import { measureText, type TextLook } from './measureText.ts'

type Cancel = () => void

export interface Clock {
  now(): number
  /**
   * Runs the callback once; a loop has to ask again in every frame. The function returned calls it
   * off.
   */
  onNextFrame(callback: () => void): Cancel
  after(milliseconds: number, callback: () => void): Cancel
}

/** All that a game takes from outside itself. */
export interface Surroundings {
  clock: Clock
  random: Random
  measureText(look: TextLook): Size
  /** Nothing for a picture that can't be had. */
  loadPicture(address: string): Promise<HTMLImageElement | undefined>
  prefersReducedMotion(): boolean
}

export const PAGE_SURROUNDINGS: Surroundings = {
  clock: {
    now: () => performance.now(),
    onNextFrame(callback) {
      const frame = requestAnimationFrame(callback)
      return () => cancelAnimationFrame(frame)
    },
    after(milliseconds, callback) {
      const timer = setTimeout(callback, milliseconds)
      return () => clearTimeout(timer)
    },
  },
  random: Math.random,
  measureText,
  loadPicture,
  // Asked anew at every call, so a setting changed during a game counts from then on.
  prefersReducedMotion: () => matchMedia('(prefers-reduced-motion: reduce)').matches,
}
