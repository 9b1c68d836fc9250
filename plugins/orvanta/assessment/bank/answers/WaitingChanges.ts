import { action, makeObservable, observableRef } from 'mobx'
import { createContext, useContext, useId, useState } from 'react'

const CHANGE_TIMEOUT = 400

/** What has been typed and waits for a pause before it is reported. Whoever needs the whole record flushes it. */
export class WaitingChanges {
  size = 0
  private readonly waiting = new Map<string, { report: () => void; timer: ReturnType<typeof setTimeout> }>()

  constructor() {
    makeObservable(this, { size: observableRef, wait: action, flush: action, drop: action })
  }

  /** In the place of what waits under the same key. */
  wait(key: string, report: () => void): void {
    clearTimeout(this.waiting.get(key)?.timer)
    this.waiting.set(key, { report, timer: setTimeout(() => this.flush(), CHANGE_TIMEOUT) })
    this.size = this.waiting.size
  }

  flush(): void {
    const changes = [...this.waiting.values()]
    this.drop()
    for (const { report } of changes) report()
  }

  drop(): void {
    for (const { timer } of this.waiting.values()) clearTimeout(timer)
    this.waiting.clear()
    this.size = 0
  }
}

export const WaitingContext = createContext(new WaitingChanges())

/** A field's text and the way to change it. While a change waits, the owner's text doesn't replace it. */
export function useWaitingText(given: string, report: (text: string) => void): [string, (text: string) => void] {
  const waiting = useContext(WaitingContext)
  const key = useId()
  const [typed, setTyped] = useState<string>()
  const handleChange = (text: string) => {
    setTyped(text)
    waiting.wait(key, () => {
      if (text !== given) report(text)
      setTyped(undefined)
    })
  }
  return [typed ?? given, handleChange]
}
