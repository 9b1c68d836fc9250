// @vitest-environment jsdom
import { runInAction } from 'mobx'
import { act } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import { createPollCard } from '#lesson/model/createCards.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { cardPage } from '#lesson/stage/card/testCard.tsx'
import { PollLookups } from '../service/PollLookups.ts'
import { POLL_KINDS } from '../service/pollKinds.ts'
import { PollingCard } from './PollingCard.tsx'

const { draw, find, handlers } = cardPage()

/**
 * The poll's card comes second, after a segment, hence the index 1. It carries the id 'poll',
 * which the records in these tests share.
 */
const openPollCard = () =>
  openLesson({ cards: [{ type: 'SEGMENT' }, createPollCard(1, { id: 'card' }, 'poll')] }).cards[1]
/**
 * Writes to the store that the card observes. Within act, the new render and its effects are done
 * before the test goes on.
 */
const tell = (sessionActivity: object | null) =>
  act(async () => runInAction(() => Object.assign(LessonSessionStore, { sessionActivity })))

// The store outlives each test, so a poll left in it would still be running in the next.
afterEach(() => tell(null))

test('an answer’s menu stays open when a page that has just loaded hears only then that the poll is running', async () => {
  const responses = [{ id: 'first', from: 'ada', userName: 'Ada', answer: 'Frog' }]
  const poll = { id: 'poll', activityType: { id: POLL_KINDS.text.typeId }, responses }
  vi.spyOn(PollLookups.prototype, 'findPollByIdAll').mockResolvedValue(poll)
  await draw(<PollingCard model={openPollCard()} {...handlers} />)
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })
  await act(async () => find('.bubble')!.dispatchEvent(enter))
  expect(find('.bubble-menu')).not.toBeNull()
  // The poll is now running as well as read. It is still the same anchor, and the view must not
  // turn to it anew, as that closes the menu.
  await tell(poll)
  expect(find('.bubble-menu')).not.toBeNull()
})

test('a poll that nobody has answered is as large when the school’s record comes before the session tells of it', async () => {
  // jsdom lays nothing out and reports sizes of 0, so the card is given one from which a scale can
  // be worked out.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(1920)
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(1080)
  const activityOptions = ['Yes', 'No'].map((optionText) => ({ id: optionText, optionText }))
  const poll = { id: 'poll', activityType: { id: POLL_KINDS['yes-no-other'].typeId }, activityOptions }
  vi.spyOn(PollLookups.prototype, 'findPollByIdAll').mockResolvedValue(poll)
  const readScale = () => find('.bubble-canvas')!.style.transform.split(' ')[0]
  const card = openPollCard()
  await tell(poll)
  await draw(<PollingCard key="told first" model={card} {...handlers} />)
  const usual = readScale()
  await tell(null)
  // Another key makes React mount a new card with a fresh canvas, so the scale of the first can't
  // carry over. The session is emptied before, which leaves the record to come first.
  await draw(<PollingCard key="read first" model={card} {...handlers} />)
  await tell(poll)
  expect(readScale()).toBe(usual)
})
