// @vitest-environment happy-dom
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { openSessionPage } from '../../session/testSession.ts'
import { PollService } from '../service/PollService.ts'
import PollCardResults from './PollCardResults.tsx'

test('a card shows its latest poll that hasn’t been deleted, and says when none is left', async () => {
  await openSessionPage('teacher')
  const manager = new PresenterSessionManager({ sessionType: 'adhoc' })
  await manager.ready
  const { id } = await PollService.startText()
  await PollService.stopPoll()
  const holder = document.createElement('div')
  const root = createRoot(holder)
  onTestFinished(() => {
    root.unmount()
    manager.destroy()
  })
  const show = (...pollIds: string[]) => {
    const toAnchor = (pollId: string) => ({ type: COMPONENT_TYPE.POLL, blob: { bubbleMetadata: { pollId } } })
    const card = openCard({ id: 'card', type: 'POLL', components: pollIds.map(toAnchor) })
    root.render(<PollCardResults key={pollIds.length} card={card} />)
  }
  show(id, 'deleted')
  await vi.waitFor(() => expect(holder.querySelector('header')).not.toBeNull())
  show('deleted')
  await vi.waitFor(() => expect(holder.textContent).toBe(lang.pollingCard.pollGone))
})
