// @vitest-environment happy-dom
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { attend } from '#tenant-server/src/bus/testBus.ts'
import { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { openSessionPage } from '../../session/testSession.ts'
import { PollService } from '../service/PollService.ts'
import { PollResultsModule } from './PollResultsModule.tsx'

test('a page without a session follows a poll that still runs, to its stop', async () => {
  const { server } = await openSessionPage('teacher')
  const manager = new PresenterSessionManager({ sessionType: 'adhoc' })
  await manager.ready
  const { sessionCode, sessionToken } = manager.state
  // One student joins before the poll starts, which makes the "of 1" in the expected texts.
  const { bus } = await attend(server, server.visitor(), { userName: 'Bo', sessionCode })
  const { id: activityId } = await PollService.startText()
  const { trackerId } = server.db.one<{ trackerId: string }>(
    'SELECT tracker_id AS trackerId FROM poll WHERE id = ?',
    activityId,
  )!

  // Only intervals are faked, so the test drives the module's refresh while timeouts run on the
  // real clock.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const holder = document.createElement('div')
  const root = createRoot(holder)
  // No running poll is passed, so the module has to read the records again by itself.
  root.render(<PollResultsModule sessionTrackerId={trackerId} />)
  // Unmounting comes first, so the module clears its interval while the fake timers that made it
  // are still in place.
  onTestFinished(() => {
    root.unmount()
    vi.useRealTimers()
    manager.destroy()
  })
  const shows = (text: string) =>
    vi.waitFor(() => {
      // The module refreshes every 3000 ms, so three tries at the most bring on the next read.
      vi.advanceTimersByTime(1000)
      expect(holder.querySelector('header p')?.textContent).toBe(text)
    }, 10_000)
  await shows('Poll runs0 of 1 answered')
  bus.send(`${sessionToken}.SERVER`, { type: 'questionResponse', data: { activityId, answer: 'Newt' } })
  await shows('Poll runs1 of 1 answered')
  await PollService.stopPoll()
  // The words "Poll runs" go once the stop has been read.
  await shows('1 of 1 answered')
})
