import type { NewComponent } from '../Component.ts'
import type { NewCard } from '../Lesson.ts'
import { isPageKey, storeCard, storeComponent, withoutPageKeys } from '../storedForm.ts'

/** What is joined where two have written it. */
const TEXTS = ['content', 'notes']

/** A message's data as it is sent: cards and components in their stored form, and nothing that is one page's own. */
export function toWireData(data: object): object {
  return Object.fromEntries(Object.entries(data).map(([field, value]) => [field, fieldToWire(field, value)]))
}

function fieldToWire(field: string, value: unknown): unknown {
  if (field === 'card') return storeCard(value as NewCard)
  if (isComponent(value) && (field === 'component' || field === 'components')) return storeComponent(value)
  if (!Array.isArray(value)) return withoutPageKeys(value)
  return value
    .filter((entry) => !entry?.property?.split('.').some(isPageKey))
    .map((entry) => {
      if (isComponent(entry) || typeof entry !== 'object') return fieldToWire(field, entry)
      if (!entry.property) return toWireData(entry)
      // Only of a text somebody else needs the former value, which can be as long as a picture.
      const { property, value, old } = entry
      return withoutPageKeys({ property, value, ...(TEXTS.includes(property) && { old }) })
    })
}

function isComponent(value: unknown): value is NewComponent {
  return typeof value === 'object' && value !== null && 'type' in value
}
