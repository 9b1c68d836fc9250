import type { NewComponent } from '../Component.ts'
import type { NewCard } from '../Lesson.ts'
import { isPageKey, storeCard, storeComponent, withoutPageKeys } from '../storedForm.ts'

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
      // A change's former value is only of use on this page, and can be as long as a picture.
      return entry.property ? withoutPageKeys({ property: entry.property, value: entry.value }) : toWireData(entry)
    })
}

function isComponent(value: unknown): value is NewComponent {
  return typeof value === 'object' && value !== null && 'type' in value
}
