import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'

const LONGEST_SLEEP = 60 * 60_000

/** Loads the page anew on a phone or tablet that has had it hidden for more than an hour. */
export class PageVisibilityTracker {
  /** Its `onSleepTimeout` takes the place of the reload. */
  pluginContainer: { onSleepTimeout(): unknown } | undefined
  private hiddenAt: number | undefined

  constructor() {
    document.addEventListener('visibilitychange', this.handleChange)
  }

  destroy(): void {
    document.removeEventListener('visibilitychange', this.handleChange)
  }

  private readonly handleChange = (): void => {
    const { hiddenAt } = this
    this.hiddenAt = document.hidden && BrowserInfo.isMobile ? Date.now() : undefined
    if (document.hidden || hiddenAt === undefined || Date.now() - hiddenAt <= LONGEST_SLEEP) return
    if (this.pluginContainer) this.pluginContainer.onSleepTimeout()
    else location.reload()
  }
}
