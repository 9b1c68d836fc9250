/** Where a word stands: the id of a box or of a card's notes, and the word. */
type Entry = string

export interface Text {
  id: string
  text: string
}

interface Kept {
  writer: number
  /** In a copy: the word as it stood in the original. */
  original?: Entry
}

const WORD = /\bword\d+of\d\b/g

/**
 * What the pages have shown as written, word by word and place by place, as a copy has the same words. Each act of a user
 * is noted with what their page showed before it and after it.
 */
export class Book {
  readonly faults: string[] = []
  private readonly kept = new Map<Entry, Kept>()
  /** Who has seen a word and taken it away. */
  private readonly removed = new Map<Entry, Set<number>>()

  note(user: number, before: readonly Text[], after: readonly Text[], originals?: ReadonlyMap<string, string>): void {
    const [were, are] = [listWords(before), listWords(after)]
    for (const [entry, { id, word }] of are) {
      if (were.has(entry)) continue
      const removers = this.removed.get(entry)
      removers?.delete(user)
      // Two have taken it away, and one of them wants it back.
      if (removers?.size) continue
      const originalId = originals?.get(id)
      this.kept.set(entry, { writer: user, original: originalId && toEntry(originalId, word) })
    }
    for (const entry of were.keys()) {
      if (are.has(entry)) continue
      this.kept.delete(entry)
      this.removed.set(entry, (this.removed.get(entry) ?? new Set()).add(user))
    }
  }

  /** Undo takes back what its user wrote, and nothing else. */
  noteUndo(user: number, before: readonly Text[], after: readonly Text[]): void {
    const are = listWords(after)
    for (const entry of listWords(before).keys()) {
      const writer = this.kept.get(entry)?.writer
      if (!are.has(entry) && writer !== undefined && writer !== user) this.faults.push(`Undo has removed ${entry}`)
    }
    this.note(user, before, after)
  }

  /** What is wrong in the end. */
  compare(stored: readonly Text[]): string[] {
    const there = listWords(stored)
    const missing = [...this.kept.keys()].filter((entry) => !there.has(entry) && !this.isRemovedBefore(entry))
    const doubled = [...there].filter(([, { times }]) => times > 1)
    return [
      ...this.faults,
      ...missing.map((entry) => `${entry} is missing`),
      ...doubled.map(([entry, { times }]) => `${entry} stands ${times} times`),
    ]
  }

  /** The school copies a card as it is by then: without what somebody has just taken off it. */
  private isRemovedBefore(entry: Entry): boolean {
    const original = this.kept.get(entry)?.original
    return original !== undefined && (this.removed.has(original) || this.isRemovedBefore(original))
  }
}

const toEntry = (id: string, word: string): Entry => `${word} in ${id}`

function listWords(texts: readonly Text[]): Map<Entry, { id: string; word: string; times: number }> {
  const words = new Map<Entry, { id: string; word: string; times: number }>()
  for (const { id, text } of texts)
    for (const [word] of text.matchAll(WORD)) {
      const entry = toEntry(id, word)
      words.set(entry, { id, word, times: (words.get(entry)?.times ?? 0) + 1 })
    }
  return words
}
