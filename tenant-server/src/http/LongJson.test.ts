import { expect, test } from 'vitest'
import { startTestServer } from '../testServer.ts'
import { LongJson } from './LongJson.ts'
import { resource } from './resource.ts'

test('what is stored as JSON leaves as it is, wherever it stands in an answer', async () => {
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
