// @vitest-environment jsdom
import { runInAction } from 'mobx'
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import { createPollCard } from '#lesson/model/createCards.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { cardPage } from '#lesson/stage/card/testCard.tsx'
import { PollLookups } from '../service/PollLookups.ts'
import { POLL_KINDS } from '../service/pollKinds.ts'
import { PollingCard } from './PollingCard.tsx'

const { draw, find, handlers } = cardPage()

test('an answer’s menu stays open when a page that has just loaded hears only then that the poll is running', async () => {
  const responses = [{ id: 'first', from: 'ada', userName: 'Ada', answer: 'Frog' }]
  const poll = { id: 'poll', activityType: { id: POLL_KINDS.text.typeId }, responses }
  vi.spyOn(PollLookups.prototype, 'findPollByIdAll').mockResolvedValue(poll)
  const { cards } = openLesson({ cards: [{ type: 'SEGMENT' }, createPollCard(1, { id: 'card' }, 'poll')] })
  await draw(<PollingCard model={cards[1]} {...handlers} />)
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })
  await act(async () => find('.bubble')!.dispatchEvent(enter))
  expect(find('.bubble-menu')).not.toBeNull()
  await act(async () => runInAction(() => Object.assign(LessonSessionStore, { sessionActivity: poll })))
  expect(find('.bubble-menu')).not.toBeNull()
})
