/*
 * Calls listeners by event name, synchronously and in turn. A stored list is never changed in
 * place: registering and removing both put a new array into the map. An emit under way therefore
 * finishes the list it began with. A listener added meanwhile is first heard at the next emit, and
 * one removed meanwhile is still called this time.
 */
import type { Emitter, Table } from './types.ts'

interface Entry {
  listener: (...args: never) => void
  once: boolean
}

/** Listeners by name, called in the order of their registration. One that fails doesn't keep the others from hearing. */
export class Listeners<Events extends Table = Table> implements Emitter<Events> {
  private readonly byName = new Map<keyof Events, Entry[]>()

  on<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): void {
    this.add(name, { listener, once: false })
  }

  once<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): void {
    this.add(name, { listener, once: true })
  }

  off<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): void {
    this.remove(name, (entry) => entry.listener === listener)
  }

  emit<Name extends keyof Events>(name: Name, ...args: Events[Name]): void {
    for (const entry of this.byName.get(name) ?? []) {
      // Goes before the call, so that a listener emitting the same name itself isn't called again
      // by that. The entry is compared, as one function may be registered twice.
      if (entry.once) this.remove(name, (other) => other === entry)
      try {
        entry.listener(...(args as never))
      } catch (error) {
        console.error(`A listener of "${String(name)}" failed:`, error)
      }
    }
  }

  private add(name: keyof Events, entry: Entry): void {
    this.byName.set(name, [...(this.byName.get(name) ?? []), entry])
  }

  /**
   * Takes out the first match only: a function registered twice needs two calls of `off`.
   */
  private remove(name: keyof Events, isMeant: (entry: Entry) => boolean): void {
    const entries = this.byName.get(name) ?? []
    const index = entries.findIndex(isMeant)
    if (index >= 0) this.byName.set(name, entries.toSpliced(index, 1))
  }
}
