// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { FetchClient } from '../rest/FetchClient.ts'
import { trackClicks } from './trackClicks.ts'

/**
 * By the key in data-click-event-id: the id to report, and the attributes whose values go along
 * with it.
 */
const events = new Map([
  ['share', { eventId: 'e-share', metadata: ['data-id', 'data-name'] }],
  ['open', { eventId: 'e-open', metadata: [] }],
])
let stop = () => {}
// The document outlives the HTML that each test puts into it, so tracking left running could
// report the next test's click as well.
afterEach(() => stop())

// Undefined stands for no report at all, an empty object for a report without attributes. An
// attribute that is set but empty counts as missing, so "share" with an empty data-id isn't
// reported.
test.each([
  [
    'the attributes that are set',
    '<a data-click-event-id="share" data-name="Maps"><b>Share</b></a>',
    { 'data-name': 'Maps' },
  ],
  ['nothing without any of them', '<a data-click-event-id="share" data-id=""><b>Share</b></a>', undefined],
  ['an event that needs none', '<a data-click-event-id="open"><b>Open</b></a>', {}],
  ['nothing for an unknown key', '<a data-click-event-id="lost"><b>Open</b></a>', undefined],
  ['nothing for an unmarked element', '<a><b>Open</b></a>', undefined],
])('reports %s', (_, html, metadata) => {
  const post = vi.spyOn(FetchClient, 'post').mockResolvedValue({})
  document.body.innerHTML = html
  stop = trackClicks(document, events)
  // The click lands on the inner element, while the key is on the link around it.
  document.querySelector('b')?.click()
  expect(post.mock.calls.map(([, report]) => report)).toEqual(
    metadata ? [{ eventId: html.includes('share') ? 'e-share' : 'e-open', metadata }] : [],
  )
})

test('a fault of the server takes nobody off the page on which they clicked', async () => {
  location.hash = '#!/drive'
  const leave = vi.spyOn(location, 'assign').mockReturnValue()
  // Replaces fetch and not FetchClient.post, so that the client's own handling of a 500 runs.
  const answer = vi.spyOn(window, 'fetch').mockResolvedValue(new Response('', { status: 500 }))
  document.body.innerHTML = '<a data-click-event-id="open">Open</a>'
  stop = trackClicks(document, events)
  document.querySelector('a')?.click()
  // Without this wait the check below would pass before the answer had even arrived.
  await vi.waitFor(() => expect(answer).toHaveResolved())
  expect(leave).not.toHaveBeenCalled()
})
