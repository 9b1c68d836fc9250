import type { ComponentType } from 'react'

/** Gives a callback that writes its name and what it was called with under its section. */
export type Log = (name: string) => (...args: unknown[]) => void

export type Sample = ComponentType<{ log: Log }>

/** What a `*.gallery.tsx` file exports by default: a sample for each exported element, under the element's name. */
export type Gallery = Record<string, Sample>
