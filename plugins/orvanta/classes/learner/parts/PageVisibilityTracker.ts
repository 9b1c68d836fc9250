import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'
import { untilAnswering } from '#foundation/rest/untilAnswering.ts'

const LONGEST_SLEEP = 60 * 60_000

/** Loads the page anew on a phone or tablet that has had it hidden for more than an hour. */
export class PageVisibilityTracker {
  /** Its `onSleepTimeout` takes the place of the reload. */
  pluginContainer: { onSleepTimeout(): unknown } | undefined
  private hiddenAt: number | undefined
  private isDestroyed = false

  constructor() {
    document.addEventListener('visibilitychange', this.handleChange)
  }

  destroy(): void {
    this.isDestroyed = true
    document.removeEventListener('visibilitychange', this.handleChange)
  }

  private readonly handleChange = (): void => {
    const { hiddenAt } = this
    this.hiddenAt = document.hidden && BrowserInfo.isMobile ? Date.now() : undefined
    if (document.hidden || hiddenAt === undefined || Date.now() - hiddenAt <= LONGEST_SLEEP) return
    if (this.pluginContainer) this.pluginContainer.onSleepTimeout()
    else void this.reload()
  }

  /** A tablet that wakes up may have no network yet: the browser's own message would take the page's place for good. */
  private async reload(): Promise<void> {
    await untilAnswering()
    if (!this.isDestroyed) location.reload()
  }
}
