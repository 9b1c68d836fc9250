import type { Store } from '../../store/Store.ts'

/**
 * Before a card goes, or all of a lesson: what its teacher has deleted from a poll's answers there stays away from the
 * class, which may read the poll for longer.
 */
export function keepWithheld(db: Store, by: 'id' | 'lesson_id', id: string): void {
  db.run(
    `INSERT OR IGNORE INTO poll_withheld
     SELECT poll_response.id FROM card JOIN poll ON poll.card_id = card.id JOIN component ON component.card_id = card.id
       JOIN json_each(component.content, '$.blob.bubbleMetadata.responseIds') AS named
       JOIN poll_response ON poll_response.id = named.value AND poll_id = poll.id
     WHERE card.${by} = ? AND component.content ->> '$.blob.bubbleMetadata.deleted'`,
    id,
  )
}
