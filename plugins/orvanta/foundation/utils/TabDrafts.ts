import { onGivenUp } from '../rest/laterSaves.ts'
import { ErrorLog } from './ErrorLog.ts'
import { BEGUN, findDraft } from './leftDrafts.ts'

/**
 * What is begun in one tab, by a key that names its writer. It outlasts the page: phones throw a page away while another
 * app needs the room, and load it again.
 */
export class TabDrafts<Draft> {
  private readonly kind: string
  /** With a storage that is full or closed, drafts last as long as the page. */
  private readonly drafts = new Map<string, Draft>()
  private readonly followers = new Set<(key: string) => void>()

  constructor(kind: string) {
    this.kind = `${BEGUN}${kind}/`
  }

  get(key: string): Draft | undefined {
    const known = this.drafts.get(key)
    if (known !== undefined) return known
    try {
      const stored = findDraft(this.kind + key)
      if (stored) this.drafts.set(key, JSON.parse(stored))
    } catch (error) {
      ErrorLog.warn('TabDrafts -> get', error)
    }
    return this.drafts.get(key)
  }

  set(key: string, draft: Draft): void {
    this.drafts.set(key, draft)
    try {
      sessionStorage.setItem(this.kind + key, JSON.stringify(draft))
    } catch (error) {
      ErrorLog.warn('TabDrafts -> set', error)
    }
    this.tell(key)
  }

  delete(key: string): void {
    this.drafts.delete(key)
    sessionStorage.removeItem(this.kind + key)
    this.tell(key)
  }

  /** For an open form: its draft goes when the form does, and when the user takes somebody's later save in its place. */
  hold(key: string): () => void {
    const forget = () => this.delete(key)
    const stopListening = onGivenUp(forget)
    return () => {
      stopListening()
      forget()
    }
  }

  /** For an open form whose record gets its id only with the first save: there is one draft, under the latest key. */
  forForm(): { keep: (key: string, draft: Draft) => void; end: () => void } {
    let held: { key: string; forget: () => void } | undefined
    const end = () => {
      held?.forget()
      held = undefined
    }
    const keep = (key: string, draft: Draft) => {
      if (key !== held?.key) {
        end()
        held = { key, forget: this.hold(key) }
      }
      this.set(key, draft)
    }
    return { keep, end }
  }

  /** For a field that isn't the only one of its draft. Gives back what ends it. */
  follow(key: string, onChange: (draft: Draft | undefined) => void): () => void {
    const follower = (changed: string) => changed === key && onChange(this.drafts.get(key))
    this.followers.add(follower)
    return () => void this.followers.delete(follower)
  }

  private tell(key: string): void {
    for (const follower of this.followers) follower(key)
  }
}
