/** Listeners that are told in the order in which they were added. */
export class Signal {
  private readonly listeners: (() => void)[] = []

  add(listener: () => void): void {
    this.listeners.push(listener)
  }

  /** One that is added meanwhile is told in the same pass. */
  dispatch(): void {
    for (const listener of this.listeners) listener()
  }
}
