import { ErrorLog } from './ErrorLog.ts'

/**
 * What is being entered on a page and isn't sent yet. It outlasts a reload, as phones throw pages away when they need
 * room. Each tab has its own, so that nobody finds another's on a shared device.
 */
export const tabDrafts = {
  /** Nothing to keep ends it. */
  keep(name: string, draft: unknown): void {
    try {
      if (draft === undefined) sessionStorage.removeItem(keyOf(name))
      else sessionStorage.setItem(keyOf(name), JSON.stringify(draft))
    } catch (error) {
      // It is still on the page.
      ErrorLog.warn('tabDrafts -> keep', error)
    }
  },

  find<Draft>(name: string): Draft | undefined {
    try {
      return JSON.parse(sessionStorage.getItem(keyOf(name)) ?? 'null') ?? undefined
    } catch (error) {
      ErrorLog.warn('tabDrafts -> find', error)
      return undefined
    }
  },
}

const keyOf = (name: string) => `draft/${name}`
