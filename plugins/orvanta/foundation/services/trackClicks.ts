import { CLICK_EVENTS, type ClickEvent } from '../constants/CLICK_EVENTS.ts'
import { FetchClient } from '../rest/FetchClient.ts'

const MARK = 'data-click-event-id'

/** Reports clicks on marked elements until the function that it returns is called. */
export function trackClicks(page = document, events: ReadonlyMap<string, ClickEvent> = CLICK_EVENTS): () => void {
  const handleClick = ({ target }: Event) => {
    const element = target instanceof Element ? target.closest(`[${MARK}]`) : null
    const event = events.get(element?.getAttribute(MARK) ?? '')
    if (!element || !event) return
    const values = event.metadata.map((name) => [name, element.getAttribute(name)]).filter(([, value]) => value)
    if (event.metadata.length > 0 && values.length === 0) return
    const report = { eventId: event.eventId, metadata: Object.fromEntries(values) }
    // A lost count must not disturb whoever clicked.
    FetchClient.post('/analytics/event', report, { care: 'background' }).catch(() => undefined)
  }
  // Listens first, so that a handler that stops the click doesn't hide it.
  page.addEventListener('click', handleClick, true)
  return () => page.removeEventListener('click', handleClick, true)
}
