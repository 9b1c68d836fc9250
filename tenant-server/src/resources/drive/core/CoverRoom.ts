/**
 * What an answer has left for the cards by which its rows show lessons. A page of a list needs a small part of it; thousands of
 * full cards would keep everybody waiting, and end the server.
 */
export class CoverRoom {
  private left = 10_000_000

  /** The card, as long as there is room. */
  take<Card>(read: () => Card): Card | undefined {
    if (this.left <= 0) return undefined
    const card = read()
    this.left -= JSON.stringify(card ?? '').length
    return card
  }
}
