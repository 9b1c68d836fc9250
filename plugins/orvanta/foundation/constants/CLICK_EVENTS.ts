/** The clicks that are counted: what an element carries in "data-click-event-id", and which attributes are reported. */
export const CLICK_EVENTS: ReadonlyMap<string, ClickEvent> = new Map(
  [
    { eventId: 'ovd-download', metadata: ['data-platform', 'data-platform-version'] },
    { eventId: 'ppt-download', metadata: ['data-platform', 'data-platform-version'] },
    { eventId: 'product-item-share', metadata: ['data-product-id', 'data-product-name', 'data-product-type'] },
  ].map((event) => [event.eventId, event]),
)

export interface ClickEvent {
  eventId: string
  metadata: readonly string[]
}
