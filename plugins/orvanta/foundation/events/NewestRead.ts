/** Several reads of one list may be under way: only the newest one counts, however late the others answer or fail. */
export class NewestRead {
  private newest = 0

  /** The answer, or nothing when a newer read has begun meanwhile. */
  async run<Answer>(read: () => Answer | Promise<Answer>): Promise<{ answer: Answer } | undefined> {
    const own = ++this.newest
    try {
      const answer = await read()
      return own === this.newest ? { answer } : undefined
    } catch (error) {
      if (own === this.newest) throw error
      return undefined
    }
  }

  /** No read that is under way counts any longer. */
  drop(): void {
    this.newest += 1
  }
}
