// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root } from '#strings/root.ts'
import { getDateRange } from '../model/dateRanges.ts'
import { toEntry } from '../model/ReportFilters.ts'
import { UsageStore } from './UsageStore.ts'

/**
 * Makes filter entries whose labels, such as "Class 4", can be found again in the drawn series.
 */
const classes = (...ids: string[]) => ids.map((id) => toEntry('CLASS', id, `Class ${id}`))
/**
 * Puts what the chart would draw into short texts: "Class 4 4" is the label followed by the count.
 */
const drawn = (store: UsageStore) => store.activeChartData.map(({ label, count }) => `${label} ${count}`)

/** What the next request for a chart waits for. */
let delay: Promise<unknown> | undefined

beforeEach(() => {
  Object.assign(lang, root)
  vi.spyOn(ErrorLog, 'error').mockReturnValue()
  // Answers a chart request with one series per asked id, whose single point has the id as its
  // value. The counts thus tell which ids were asked for and drawn.
  vi.spyOn(RestClient, 'handle').mockImplementation(async ({ url, data }) => {
    // Header requests get an empty object and leave the delay alone, so it reaches the chart
    // request even though load asks for the header first.
    if (!url.includes('/body/')) return {}
    // Taken and cleared before waiting, so that it holds up one request and a later one can
    // overtake it.
    const waiting = delay
    delay = undefined
    await waiting
    const ids: string[] = JSON.parse(String(data)).filterIds
    return { data: ids.map((id) => ({ id, values: [{ x: '1', y: Number(id) }] })) }
  })
})

async function open(...ids: string[]) {
  const store = new UsageStore()
  await store.load({ dateRange: getDateRange('LAST_WEEK'), compareUsageBy: 'CLASS', idList: classes(...ids) })
  return store
}

// The sum is 1 + 2 + 4 = 7. Another usage type keeps the comparison. After the filter changes to 4
// and 8 nothing is compared, yet both are drawn apart, and 4 keeps the colour it had as the third
// class.
test('several classes are drawn as their sum until some are compared, and each keeps its colour', async () => {
  const store = await open('1', '2', '4')
  expect([drawn(store), store.countLabel]).toEqual([['Together 7'], '3 Classes'])
  store.toggleCompared('4')
  const [{ color } = { color: '' }] = store.activeChartData
  await store.chooseUsageType('POLL')
  expect(drawn(store)).toEqual(['Class 4 4'])
  store.toggleCompared('4')
  await store.handleFilterDidChange(classes('4', '8'))
  expect(store.activeChartData).toMatchObject([{ id: '4', color }, { id: '8' }])
})

// The unit is chosen while the polls are still awaited, so it must build on the newest wish and
// not on what is shown.
test('only the newest answer counts', async () => {
  const store = await open('1')
  const slow = withResolvers<void>()
  delay = slow.promise
  const overtaken = store.chooseUsageType('POLL')
  await store.chooseUnit('WEEK')
  slow.resolve()
  await overtaken
  expect(store.shown).toMatchObject({ usageType: 'POLL', chartUnit: 'WEEK' })
})

// The lesson request after the failure goes out with class 1 and its unit DAY, not with the failed
// wish for class 2.
test('after a failure it says so, keeps what it showed, and goes on from there', async () => {
  const store = await open('1')
  delay = Promise.reject(new Error('No connection'))
  await store.load({ dateRange: getDateRange('TODAY'), compareUsageBy: 'CLASS', idList: classes('2') })
  expect(document.querySelector('[role="alert"]')?.textContent).toBe('The report could not be loaded.')
  await store.chooseUsageType('LESSON')
  expect([drawn(store), store.shown?.usageType, store.shown?.chartUnit]).toEqual([['Class 1 1'], 'LESSON', 'DAY'])
})
