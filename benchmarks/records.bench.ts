import { ResourceItemSchema } from '#foundation/records/SharedSchemas.ts'
import { report, timeInTurns } from './support/compare.ts'

/** How long reading lesson-sized records through their schema takes, beside copying the same records member by member. */

const RECORDS = 5000
const ROUNDS = 60

/** As they come from the back-end, parsed from JSON. */
const items: unknown[] = JSON.parse(JSON.stringify(Array.from({ length: RECORDS }, (_, index) => makeItem(index))))

/** Holds the latest record: one that nobody could read would not even be made. */
const kept: { record?: unknown } = {}

const times = await timeInTurns(ROUNDS, makeAll(ResourceItemSchema), makeAll(copy))
report(`Reading ${RECORDS} records through their schema`, times, 3)

function makeAll(make: (item: never) => unknown) {
  return () => {
    for (const item of items) kept.record = make(item as never)
  }
}

function makeItem(index: number) {
  const code = { id: `code-${index % 7}`, name: 'Year 7' }
  return {
    categoryObjectId: `item-${index}`,
    description: 'Angles outside a triangle',
    isProtected: false,
    revoked: false,
    productId: index,
    price: 0,
    gradeLevels: [code, code],
    hasAssessment: true,
    educationLevels: [code],
    language: { id: 'en', name: 'English' },
    regions: [],
    learningStandardItems: [{ id: 'standard', code: 'G.1', standardText: 'Knows the angle sum' }],
    title: `Exterior angles ${index}`,
    objectId: `lesson-${index}`,
    objectType: 'LESSON',
    subject: { id: 'maths', title: 'Mathematics' },
    tags: 'geometry, angles',
    lastUpdatedOn: 1_700_000_000_000 + index,
    duration: 45,
    authorAndOwner: true,
    protectedObject: false,
    featured: false,
    lba: false,
    thumbnailResource: { id: `picture-${index}` },
    thumbnailResourceUrl: '/resource/picture',
  }
}

function copy(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copy)
  if (typeof value !== 'object' || value === null) return value
  const result: Record<string, unknown> = {}
  for (const [name, member] of Object.entries(value)) result[name] = copy(member)
  return result
}
