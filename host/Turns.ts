/** Works of one name follow each other in the order of the calls, however the one before has ended. */
export class Turns {
  private readonly last = new Map<string, Promise<unknown>>()

  get isBusy(): boolean {
    return this.last.size > 0
  }

  take<Result>(work: () => Promise<Result>, name = ''): Promise<Result> {
    const turn = (this.last.get(name) ?? Promise.resolve()).then(work, work).finally(() => {
      if (this.last.get(name) === turn) this.last.delete(name)
    })
    this.last.set(name, turn)
    return turn
  }

  async allEnded(): Promise<void> {
    while (this.isBusy) await Promise.allSettled(this.last.values())
  }
}
