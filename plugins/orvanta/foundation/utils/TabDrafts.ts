import { onGivenUp } from '../rest/laterSaves.ts'
import { PageUser } from '../rest/PageUser.ts'
import { dropOldWork } from './dropOldWork.ts'
import { ErrorLog } from './ErrorLog.ts'

/** How the keys of all drafts begin. */
const BEGUN = 'begun/'
const LONGEST = 30 * 24 * 60 * 60_000

interface Settings {
  /**
   * It waits on the device for its writer, whose next tab goes on with it. For what is begun on a page that may be left
   * without a question.
   */
  staysOnDevice?: boolean
}

/**
 * What is begun, by a key that names its writer. It outlasts the page: phones throw a page away while another app needs the
 * room, and load it again. It ends with its tab, if it doesn't stay on the device.
 */
export class TabDrafts<Draft> {
  private readonly kind: string
  private readonly staysOnDevice: boolean
  /** On a device that is full, drafts last as long as the page. */
  private readonly drafts = new Map<string, Draft>()
  private readonly followers = new Set<(key: string) => void>()

  constructor(kind: string, { staysOnDevice = false }: Settings = {}) {
    this.kind = `${BEGUN}${kind}/`
    this.staysOnDevice = staysOnDevice
    // Another tab has written on, or has sent it.
    if (staysOnDevice)
      globalThis.addEventListener?.('storage', ({ key }) => key?.startsWith(this.kind) && this.read(key))
  }

  private get storage(): Storage {
    return this.staysOnDevice ? localStorage : sessionStorage
  }

  get(key: string): Draft | undefined {
    const known = this.drafts.get(key)
    if (known !== undefined) return known
    try {
      const stored = this.storage.getItem(this.kind + key)
      if (stored) this.drafts.set(key, JSON.parse(stored))
    } catch (error) {
      ErrorLog.warn('TabDrafts -> get', error)
    }
    return this.drafts.get(key)
  }

  set(key: string, draft: Draft): void {
    this.drafts.set(key, draft)
    this.store(this.kind + key, JSON.stringify(draft))
    this.tell(key)
  }

  delete(key: string): void {
    this.drafts.delete(key)
    this.store(this.kind + key, null)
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

  /** What a tab has from another it doesn't write back, as that one may be some letters ahead by then. */
  private store(storageKey: string, text: string | null): void {
    try {
      if (this.storage.getItem(storageKey) === text) return
      if (text === null) this.storage.removeItem(storageKey)
      else this.storage.setItem(storageKey, text)
    } catch (error) {
      ErrorLog.warn('TabDrafts -> store', error)
    }
  }

  private read(storageKey: string): void {
    const key = storageKey.slice(this.kind.length)
    this.drafts.delete(key)
    this.get(key)
    this.tell(key)
  }

  private tell(key: string): void {
    for (const follower of this.followers) follower(key)
  }
}

/** The keys of what this user has begun on the device, and loses by signing out, as others may use it. */
export const listBegun = (): string[] =>
  Object.keys(localStorage).filter((key) => key.startsWith(BEGUN) && key.split('/')[2]!.startsWith(`${PageUser.id} `))

export const dropOldDrafts = (): void => dropOldWork(BEGUN, { longest: LONGEST })
