import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

test('clicks are counted by day, and only a user adds details', async () => {
  const { db, signIn, visitor } = await startTestServer()
  const click = { eventId: 'ovd-download', metadata: { 'data-platform': 'MAC', 'data-user': 'nobody asked' } }
  for (const ask of [await signIn('teacher'), visitor(), visitor()]) await ask('POST /analytics/event', click)
  expect(db.all('SELECT day, metadata, count FROM click_count ORDER BY count')).toEqual([
    { day: '2026-09-01', metadata: '{"data-platform":"MAC"}', count: 1 },
    { day: '2026-09-01', metadata: '{}', count: 2 },
  ])
  expect(await visitor()('POST /analytics/event', { eventId: 'made-up' })).toMatchObject({ status: 400 })
})
