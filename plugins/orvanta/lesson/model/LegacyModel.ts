import { transaction } from 'mobx'
import { ObservableRecord } from '#ui-kit/legacy/core/ObservableRecord.ts'

interface Batch {
  depth: number
  fields: Set<unknown>
}

const batches = new WeakMap<LegacyModel, Batch>()

/** An observable record of the older screens whose changes can be grouped into one "change" with their `fields`. */
export class LegacyModel extends ObservableRecord {
  startMultiAction(): void {
    const batch = batches.get(this) ?? { depth: 0, fields: new Set() }
    batch.depth += 1
    batches.set(this, batch)
  }

  endMultiAction(): void {
    const batch = batches.get(this)
    if (!batch || --batch.depth > 0) return
    batches.delete(this)
    if (batch.fields.size > 0) this.trigger('change', { fields: [...batch.fields] })
  }

  override trigger(event: string, details: { field?: string; [detail: string]: unknown } = {}): void {
    const batch = event === 'change' ? batches.get(this) : undefined
    if (batch) batch.fields.add(details.field)
    else super.trigger(event, details)
  }

  _wrapMultiAction<Result>(work: () => Result): Result {
    this.startMultiAction()
    try {
      return transaction(work)
    } finally {
      this.endMultiAction()
    }
  }
}

/** The fields that have a value. */
export function givenFields<Fields extends object>(fields: Fields): Partial<Fields> {
  const plain = fields instanceof ObservableRecord ? fields.toJSON() : fields
  return Object.fromEntries(Object.entries(plain).filter(([, value]) => value != null)) as Partial<Fields>
}

/** What belongs to one stored record only. */
const OWN_KEYS = new Set(['id', 'uid', 'createdOn', 'lastUpdatedOn'])

/** A plain copy that can be stored as a new record. What it refers to stays referred to. */
export function copyAsNew(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copyAsNew)
  if (typeof value !== 'object' || value === null) return value
  const entries = Object.entries(value).flatMap(([key, inner]) => {
    if (key.startsWith('_') || key === 'assessmentSection' || key === 'resource') return [[key, inner]]
    if (key === 'teacherCard') return [[key, null]]
    return OWN_KEYS.has(key) || inner == null ? [] : [[key, copyAsNew(inner)]]
  })
  return Object.fromEntries(entries)
}
