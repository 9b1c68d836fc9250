// @vitest-environment happy-dom
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { openSessionPage } from '../../session/testSession.ts'
import { PollingCard } from '../card/PollingCard.tsx'
import { PollService } from '../service/PollService.ts'
import PollCardResults from './PollCardResults.tsx'

test('a card shows its latest poll that is left, and says when none is, or when its answers are a colleague’s', async () => {
  const { server } = await openSessionPage('teacher')
  const manager = new PresenterSessionManager({ sessionType: 'adhoc' })
  // The session has to be ready before a poll can be started in it.
  await manager.ready
  const { id } = await PollService.startText()
  await PollService.stopPoll()
  const holder = document.createElement('div')
  const root = createRoot(holder)
  // The clean-up runs after a failed expectation too.
  onTestFinished(() => {
    root.unmount()
    manager.destroy()
  })
  const cardOf = (...pollIds: string[]) => {
    // Only the type and the poll's id are given, as the card finds its polls by these.
    const toAnchor = (pollId: string) => ({ type: COMPONENT_TYPE.POLL, blob: { bubbleMetadata: { pollId } } })
    return openCard({ id: 'card', type: 'POLL', components: pollIds.map(toAnchor) })
  }
  const { pollGone } = lang.pollingCard
  // The id without a poll stands last and so counts as the latest. The header can appear only if
  // the card falls back to the one before it.
  root.render(<PollCardResults card={cardOf(id, 'deleted')} />)
  await vi.waitFor(() => expect(holder.querySelector('header')).not.toBeNull())
  // Another key mounts the component afresh, so nothing of the previous card's state is carried
  // over.
  root.render(<PollCardResults key="deleted" card={cardOf('deleted')} />)
  await vi.waitFor(() => expect(holder.textContent).toBe(pollGone))

  // The statement has no condition and changes every poll, which is enough here as the test has
  // started just one.
  server.db.run(
    `UPDATE poll SET teacher_id = (SELECT id FROM account WHERE login = 'teacher2'),
       lesson_id = (SELECT object_id FROM drive_entry WHERE object_type = 'LESSON' LIMIT 1)`,
  )
  root.render(<PollCardResults key="colleague" card={cardOf(id)} />)
  await vi.waitFor(() => expect(holder.textContent).toBe(pollGone))
  // The whole polling card has to give the same explanation, in its own error element.
  root.render(<PollingCard model={cardOf(id)} />)
  await vi.waitFor(() => expect(holder.querySelector('.poll-error-wrapper')?.textContent).toBe(pollGone))
})
