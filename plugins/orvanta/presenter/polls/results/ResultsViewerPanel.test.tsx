// @vitest-environment happy-dom
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openCard } from '#lesson/model/storedForm.ts'
import { attend } from '#tenant-server/src/bus/testBus.ts'
import { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { openSessionPage } from '../../session/testSession.ts'
import { PollService } from '../service/PollService.ts'
import { ResultsViewerPanel } from './ResultsViewerPanel.tsx'

// The learner's answer goes over a real test bus, so the texts come some time after each step and
// have to be waited for.
test('the panel follows the running poll, and adds a drawing after the active card', async () => {
  const { server } = await openSessionPage('teacher')
  const onCardEvent = vi.fn(async (_: unknown) => {})
  // The panel offers to add a card only if the manager has an onCardEvent and there is an active
  // card, so the test supplies both.
  const manager = new PresenterSessionManager({ sessionType: 'adhoc', onCardEvent })
  await manager.ready
  const { sessionCode, sessionToken } = manager.state
  // Bo is the one learner behind the "of 1" in the counts below.
  const { bus } = await attend(server, server.visitor(), { userName: 'Bo', sessionCode })

  const holder = document.createElement('div')
  const root = createRoot(holder)
  // The ordinal 3 is what the expected index 4 is worked out from.
  const active = openCard({ ordinal: 3, segment: { id: 'segment' } })
  root.render(<ResultsViewerPanel presenterSessionManager={manager} activeCards={[active]} />)
  onTestFinished(() => {
    root.unmount()
    manager.destroy()
  })
  // The text content joins neighbouring elements without a blank, hence "runs0" in the text
  // awaited below.
  const shows = (text: string) => vi.waitFor(() => expect(holder.textContent).toContain(text), 10_000)
  await shows('No polls yet')
  await manager.startPoll({ pollType: 'creative' })
  await shows('Poll runs0 of 1 answered')

  const components = [{ type: 'text', styles: {}, blob: { content: '<p>Frog</p>' } }]
  const data = { activityId: PollService.getActivePoll()?.id, jsonAnswer: { components } }
  bus.send(`${sessionToken}.SERVER`, { type: 'questionResponse', data })
  await shows('1 of 1 answered')
  holder.querySelector<HTMLElement>('.ov-poll-results-grid button')!.click()
  // The place after the active card is 3 + 1 = 4, and the parent is that card's segment.
  const added = { index: 4, parentId: 'segment', card: { components } }
  expect(onCardEvent.mock.lastCall).toMatchObject([{ type: 'card:add', data: added }])
})
