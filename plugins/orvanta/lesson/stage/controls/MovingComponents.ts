import { createContext, useCallback, useContext, useSyncExternalStore } from 'react'

interface Identified {
  id?: string
}

/**
 * The copies that the gesture on a card is working on. Views listen for their own component alone, so that a move costs
 * the same on a full card as on an empty one.
 */
export class MovingComponents {
  private copies = new Map<string | undefined, Identified>()
  private readonly listeners = new Map<string | undefined, Set<() => void>>()

  get isEmpty(): boolean {
    return this.copies.size === 0
  }

  copyOf<Component extends Identified>(record: Component): Component | undefined {
    // A copy is of the same kind as the record whose id it has.
    return this.copies.get(record.id) as Component | undefined
  }

  show(copies: readonly Identified[]): void {
    const former = this.copies
    this.copies = new Map(copies.map((copy) => [copy.id, copy]))
    for (const id of new Set([...former.keys(), ...this.copies.keys()])) {
      for (const listener of this.listeners.get(id) ?? []) listener()
    }
  }

  subscribe(id: string | undefined, listener: () => void): () => void {
    const listeners = this.listeners.get(id) ?? new Set()
    this.listeners.set(id, listeners.add(listener))
    return () => {
      listeners.delete(listener)
      if (listeners.size === 0) this.listeners.delete(id)
    }
  }
}

/** The card view provides its own; outside of one nothing ever moves. */
export const MovingComponentsContext = createContext(new MovingComponents())

/** A component as it is to be drawn now: its copy while a gesture changes it, otherwise the record itself. */
export function useMovingCopy<Component extends Identified>(record: Component): Component {
  const moving = useContext(MovingComponentsContext)
  const subscribe = useCallback((listener: () => void) => moving.subscribe(record.id, listener), [moving, record.id])
  return useSyncExternalStore(subscribe, () => moving.copyOf(record) ?? record)
}
