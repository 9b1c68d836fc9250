import type { NewCard } from '#lesson/model/Lesson.ts'
import { withoutPageKeys } from '#lesson/model/storedForm.ts'

/**
 * A card as learners get it: without the teacher's notes and its student card, and with the school's own addresses as
 * paths, since the name under which the teacher reaches the server may mean nothing to a phone.
 */
export function toSharedCard(card: NewCard | null | undefined, page: Pick<Location, 'origin'> = location): NewCard {
  const { notes: _, tracks: __, ...shown } = card ?? {}
  const json = JSON.stringify(withoutPageKeys(shown))
  return JSON.parse(page.origin.startsWith('http') ? json.replaceAll(`${page.origin}/`, '/') : json)
}
