import { z } from 'zod'
import { CLICK_EVENTS } from '#foundation/constants/CLICK_EVENTS.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'

const LONGEST_VALUE = 100
/** From one address within some minutes. Each leaves a note of its answer on the disk for a day. */
const MOST_OF_STRANGERS = 100

/** Counts clicks. Pages for visitors count too, so anybody may report one, but only a user's brings its details. */
export const analytics = resource({
  'POST /analytics/event': {
    access: 'public',
    body: { eventId: line, metadata: z.record(z.string(), z.unknown()).optional() },
    answer: (call) => {
      const { db, now, user, tries, address } = call
      const { eventId, metadata = {} } = call.body
      const event = CLICK_EVENTS.get(eventId)
      if (!event) throw refusal(400, 'error.analytics.event.unknown').at('eventId')
      if (!user && !tries.begin(`clicks from ${address}`, MOST_OF_STRANGERS, now))
        throw refusal(403, 'error.too.many.tries')
      const details = user
        ? event.metadata.map((name) => [name, detail(metadata[name])]).filter(([, text]) => text)
        : []
      db.run(
        `INSERT INTO click_count (day, event_id, metadata, count) VALUES (?, ?, ?, 1)
         ON CONFLICT DO UPDATE SET count = count + 1`,
        new Date(now).toISOString().slice(0, 10),
        eventId,
        JSON.stringify(Object.fromEntries(details)),
      )
    },
  },
})

function detail(value: unknown): string {
  return typeof value === 'string' ? value.slice(0, LONGEST_VALUE) : ''
}
