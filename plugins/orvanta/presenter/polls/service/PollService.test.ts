// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
// Each test loads the page anew. The first time may take a busy machine longer than a test has.
import '../../session/testSession.ts'
import '../../session/manager/PresenterSessionManager.ts'
import './PollService.ts'

/** A presenter's page with a session of its own, on the real server. */
async function present() {
  // The service is a single object per module load. Resetting first and importing afterwards gives
  // each test a fresh one, and the manager shares that same one.
  vi.resetModules()
  const { server, dropBus } = await (await import('../../session/testSession.ts')).openSessionPage('teacher')
  const { PresenterSessionManager } = await import('../../session/manager/PresenterSessionManager.ts')
  const { ClassroomSessionService } = await import('../../session/ClassroomSessionService.ts')
  const { PollService } = await import('./PollService.ts')
  const onCardEvent = vi.fn(async () => {})
  const manager = new PresenterSessionManager({ sessionType: 'adhoc', onCardEvent })
  onTestFinished(() => manager.destroy())
  await manager.ready
  // Reads the server's own table, so a test sees what was stored and not just what the page
  // believes.
  const stored = () =>
    server.db.all<{ status: string; card: string; options: string }>(
      'SELECT status, card, options FROM poll WHERE class_id IS NULL ORDER BY position',
    )
  return { server, dropBus, manager, PollService, ClassroomSessionService, onCardEvent, stored }
}

test('a new poll takes the running one’s place, and learners get nothing of a polling card', async () => {
  const { manager, PollService, onCardEvent, stored } = await present()
  // The stored address is expected without the page's origin.
  const styles = { backgroundImage: `url(${location.origin}/fundara/picture)` }
  await manager.startPoll({ pollType: 'multiple', pollOptions: 1 }, { styles })
  // The service itself refuses a second poll. Only the manager's startPoll, used next, puts a new
  // one in the running one's place.
  await expect(PollService.startText()).rejects.toMatch(/no other poll is running/)
  await manager.startPoll({ pollType: 'scale' }, { type: 'POLL', components: [{ type: 'pollBubble' }] })

  const [first, second] = stored().map(({ status, card, options }) => ({
    status,
    card: JSON.parse(card),
    options: JSON.parse(options).map(({ optionText }: { optionText: string }) => optionText),
  }))
  // A count of 1 still gives two options, A and B.
  expect(first).toEqual({
    status: 'STOPPED',
    card: { styles: { backgroundImage: 'url(/fundara/picture)', width: 800, height: 600 } },
    options: ['A', 'B'],
  })
  expect(second).toMatchObject({ status: 'STARTED', options: { 0: 'Strongly disagree', 4: 'Strongly agree' } })
  // Neither the card's type nor its bubble is stored, only the size.
  expect(second?.card).toEqual({ styles: { width: 800, height: 600 } })
  expect(onCardEvent).toHaveBeenCalledTimes(2)
  await vi.waitFor(() => expect(manager.state.sessionActivity?.id).toBe(PollService.getActivePoll()?.id))
})

test('a start that fails blocks no later one, and a stop is repeated once the school is back', async () => {
  const { dropBus, manager, PollService, ClassroomSessionService, stored } = await present()
  // The unknown type passes the page's own checks and is refused by the school. The service must
  // then forget the poll, or the next start would be turned away as a second one.
  await expect(PollService._startPoll({ activityType: { id: 'essay' } })).rejects.toBe('presenter.error.invalidPoll')
  await manager.startPoll({ pollType: 'text' })
  await vi.waitFor(() => expect(manager.state.sessionActivity).toBeTruthy())

  // A refusal isn't a lost connection, so the stop isn't repeated and the poll stays started.
  const send = vi.spyOn(ClassroomSessionService, 'sendMessageToServer').mockRejectedValueOnce('refused')
  await expect(manager.stopActivity()).rejects.toBe('refused')
  expect(stored()).toMatchObject([{ status: 'STARTED' }])
  // The spy fails once more and then calls the real method, so the repeated stop reaches the
  // server.
  send.mockRejectedValueOnce('NotConnected')
  const stopping = manager.stopActivity()
  // The connection is dropped only after the failing attempt was made, so that the repetition
  // hangs on the reconnection.
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  await dropBus()
  await stopping
  expect(stored()).toMatchObject([{ status: 'STOPPED' }])
  // With no current poll, stopPoll rejects without a reason.
  await expect(PollService.stopPoll()).rejects.toBeUndefined()
})

test('a poll that is pressed without a network starts neither then nor later', async () => {
  const { dropBus, manager, stored } = await present()
  const { ConnectionManager } = await import('#foundation/collab/ConnectionManager.ts')
  await dropBus()
  await vi.waitFor(() => expect(ConnectionManager.isLost).toBe(true))
  await expect(manager.startPoll({ pollType: 'text' })).rejects.toBe('NotConnected')
  // The table is read only after the connection is back, since a start that had been kept for
  // later would show up then.
  await vi.waitFor(() => expect(ConnectionManager.isLost).toBe(false), 10_000)
  expect(stored()).toEqual([])
})

test('a poll that names handsets starts and stops without the school', async () => {
  const { PollService, stored } = await present()
  // Such a poll returns before anything is asked of the school, so it never gets an id.
  await PollService._startPoll({ registerRoskelq: true })
  expect(PollService.getActivePoll()).toMatchObject({ registerRoskelq: true })
  await PollService.stopPoll()
  // No poll is current and no row was written.
  expect([PollService.getActivePoll(), stored()]).toEqual([undefined, []])
})
