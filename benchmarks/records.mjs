import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'

/** How long reading lesson-sized records through their schema takes, beside copying the same records member by member. */

const RECORDS = 5000
const ROUNDS = 60
const MOST = 3

const path = fileURLToPath(new URL('../plugins/orvanta/foundation/records/SharedSchemas.ts', import.meta.url))
/** @type {{ module: typeof import('../plugins/orvanta/foundation/records/SharedSchemas.ts') }} */
const { module } = await runnerImport(path)
const { ResourceItemSchema } = module

/** @type {ReturnType<typeof makeItem>[]} As they come from the back-end, parsed from JSON. */
const items = JSON.parse(JSON.stringify(Array.from({ length: RECORDS }, (_, index) => makeItem(index))))

/** @type {{ record?: unknown }} Holds the latest record: one that nobody could read would not even be made. */
const kept = {}

/** @type {number[]} */
const readTimes = []
/** @type {number[]} */
const copyTimes = []
for (let round = 0; round < ROUNDS; round++) {
  readTimes.push(time((item) => ResourceItemSchema(item)))
  copyTimes.push(time(copy))
}
const read = median(readTimes)
const copied = median(copyTimes)
console.log(`copying ${RECORDS} records member by member ${copied.toFixed(1)} ms`)
console.log(
  `reading them through their schema     ${read.toFixed(1)} ms, ${(read / copied).toFixed(2)} of that, at most ${MOST}`,
)
if (read > copied * MOST) process.exitCode = 1

/** @param {number} index */
function makeItem(index) {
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

/** @param {unknown} value
 * @returns {unknown} */
function copy(value) {
  if (Array.isArray(value)) return value.map(copy)
  if (typeof value !== 'object' || value === null) return value
  /** @type {Record<string, unknown>} */
  const result = {}
  for (const [name, member] of Object.entries(value)) result[name] = copy(member)
  return result
}

/** @param {(item: ReturnType<typeof makeItem>) => unknown} make */
function time(make) {
  const start = performance.now()
  for (const item of items) kept.record = make(item)
  return performance.now() - start
}

/** @param {number[]} times */
function median(times) {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0
}
