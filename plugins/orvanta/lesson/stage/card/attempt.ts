import type { ReactNode } from 'react'

export interface Attempted {
  /** Gives what stands in the place of what can't be drawn. */
  onFailure?: (error: Error) => ReactNode
}

type View<Props> = (props: Props) => ReactNode

const attempts = new WeakMap<object, unknown>()

/**
 * The same view, which tells of its failure before React hears of it: that would repeat the whole drawing and look for the place of
 * each error, which takes half a minute for a card full of broken records. After a failure the view needs another key, as some of
 * its hooks were left out.
 */
export function attempt<Props extends Attempted>(view: View<Props>): View<Props> {
  const known = attempts.get(view) as View<Props> | undefined
  if (known) return known
  const tried = (props: Props) => {
    try {
      return view(props)
    } catch (error) {
      if (!props.onFailure || !(error instanceof Error)) throw error
      return props.onFailure(error)
    }
  }
  attempts.set(view, tried)
  return tried
}
