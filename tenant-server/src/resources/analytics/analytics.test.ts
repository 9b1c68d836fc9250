/*
 * Reports clicks as a user and as strangers, and reads back the rows they are counted in. Equal
 * day, event and details share one row.
 */
import { expect, test } from 'vitest'
import { type Ask, startTestServer } from '../../testServer.ts'

test('clicks are counted by day, and only a user adds details', async () => {
  const { db, signIn, visitor } = await startTestServer()
  const click = { eventId: 'ovd-download', metadata: { 'data-platform': 'MAC', 'data-user': 'nobody asked' } }
  // The strangers' details are dropped, so their two clicks meet in one row. The teacher's keep
  // the platform but lose "data-user", which the event doesn't list.
  for (const ask of [await signIn('teacher'), visitor(), visitor()]) await ask('POST /analytics/event', click)
  expect(db.all('SELECT day, metadata, count FROM click_count ORDER BY count')).toEqual([
    { day: '2026-09-01', metadata: '{"data-platform":"MAC"}', count: 1 },
    { day: '2026-09-01', metadata: '{}', count: 2 },
  ])
  expect(await visitor()('POST /analytics/event', { eventId: 'made-up' })).toMatchObject({ status: 400 })
})

test('strangers can’t fill the disk with clicks, and a user’s still count', async () => {
  const { signIn, visitor } = await startTestServer()
  const click = async (ask: Ask) => (await ask('POST /analytics/event', { eventId: 'ppt-download' })).status
  // A new visitor each time, but one address: 120 clicks pass its limit of 100.
  const statuses = await Promise.all(Array.from({ length: 120 }, () => click(visitor())))
  expect(new Set(statuses)).toEqual(new Set([200, 403]))
  expect(await click(await signIn('teacher'))).toBe(200)
})
