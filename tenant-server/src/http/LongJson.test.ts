/*
 * Checks that long JSON is put into an answer unchanged, and that learners' answers are written in
 * turns, even outside the request that made them.
 */
import { Readable } from 'node:stream'
import { expect, test, vi } from 'vitest'
import { startTestServer } from '../testServer.ts'
import { passOnce } from '../work/learnersTurn.ts'
import { workingFor } from '../work/workingFor.ts'
import { LongJson } from './LongJson.ts'
import { resource } from './resource.ts'

test('what is stored as JSON leaves as it is, wherever it stands in an answer', async () => {
  // The pieces are cut in the middle of an object: only joined together do they need to be JSON.
  const drawing = (name: string) => new LongJson(() => [`{"name":`, `"${name}"}`])
  const answer = () => [
    { last: drawing('leaf'), retries: [{ given: drawing('tree') }, { given: LongJson.list(() => []) }] },
  ]
  const { visitor } = await startTestServer({
    moreResources: [resource({ 'GET /long': { access: 'public', answer } })],
  })
  const { data } = await visitor()('GET /long')
  expect(data).toEqual([{ last: { name: 'leaf' }, retries: [{ given: { name: 'tree' } }, { given: [] }] }])
})

test('long answers to learners are written one by one, though their requests are over', async () => {
  let [clock, pieces] = [0, 0]
  vi.spyOn(performance, 'now').mockImplementation(() => clock)
  const read = function* () {
    for (let count = 0; count < 3; count++) {
      // 50 ms is more than a slice may take, so the writer gives way after each piece.
      clock += 50
      pieces += 1
      yield '0'
    }
  }
  // The learner is known only while the answer is made. Writing starts outside, so each answer has
  // to remember whose turn to wait for.
  const answers = Array.from({ length: 20 }, (_, index) =>
    workingFor.run({ name: `${index}`, isStaff: false }, () => LongJson.list(read)),
  )
  const sent = Promise.all(answers.map((answer) => Readable.from(LongJson.write(LongJson.stringify(answer))).toArray()))
  let most = 0
  // 20 answers of three pieces each make 60.
  while (pieces < 60) {
    const before = pieces
    await passOnce()
    most = Math.max(most, pieces - before)
  }
  await sent
  expect(most).toBe(1)
})
