/*
 * Keeps one set of header items for the whole app, together with the user they were made for.
 */
import type { User } from '#foundation/records/UserSchema.ts'
import type { HeaderItem, HeaderItems } from './HeaderNavigation.tsx'

/** The header's items, and whose they are. */
class Holder {
  private items: Partial<HeaderItems> = {}
  /**
   * Undefined until the first `init`, so `areFor(null)` is false then and a visitor's items still
   * get made.
   */
  private user: User | null | undefined

  init(items: HeaderItems, user?: User | null): void {
    this.items = items
    this.user = user
  }

  areFor(user: User | null): boolean {
    return this.user === user
  }

  getMastHeadItems(): HeaderItem[] {
    return this.items.mastHeadItems ?? []
  }

  getNavigationItems(): HeaderItem[] {
    return this.items.navigationItems ?? []
  }
}

export const MastHeadItems = new Holder()
