// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { root } from '#strings/root.ts'
import { POLL_REFUSALS } from '#tenant-server/contract/polls.ts'
import { LearnerChannelService, type LearnerMessageHandler } from '../session/LearnerChannelService.ts'
import { LearnerQuestionNavigation } from './LearnerQuestionNavigation.tsx'
import { PollOutbox } from './PollOutbox.ts'
import { type ListedQuestion, toQuestionRow } from './questionRows.ts'

// Filled in place, since the modules under test hold the same `lang` object by their own imports.
Object.assign(lang, root)
// Without this flag React warns at each `act` that the environment doesn't support it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Runs after a failed test too, so that fake time from `openOutbox` can't reach the tests that use
// the real clock.
afterEach(() => void vi.useRealTimers())

describe('an answer', () => {
  function openOutbox() {
    vi.useFakeTimers()
    const communicator = new LearnerChannelService({})
    const send = vi.spyOn(communicator, 'sendPollResponse').mockResolvedValue(undefined)
    const listen = vi.spyOn(communicator, 'listen')
    // Reads the spy's calls anew each time, so a test sees what has gone out up to that moment,
    // oldest first.
    const sent = () => send.mock.calls.map(([{ data }]) => data)
    // Plays the school's reply to the latest send. It goes to the listener registered last, under
    // the id of the last data sent, so a test has to let a send happen before it confirms it.
    const confirm = (refusal?: string) => {
      const hear = listen.mock.lastCall?.[0] as LearnerMessageHandler
      hear('userSession', { type: 'pollResponseSaved', data: { id: sent().at(-1)?.id, refusal } })
    }
    return { outbox: Object.assign(new PollOutbox(), { communicator }), communicator, send, sent, confirm }
  }

  test('goes out again under its id until it is confirmed, and the next one waits for it', async () => {
    const { outbox, sent, confirm } = openOutbox()
    const first = outbox.send({ data: { answer: 'A' } }, true)
    const second = outbox.send({ data: { answer: 'C' } }, true)
    // Sends fall at 0, 3000 and 6000 ms. The next would come at 9000, so 7000 leaves exactly
    // three.
    await vi.advanceTimersByTimeAsync(7000)
    const { id } = sent()[0]!
    expect(sent()).toEqual([0, 3000, 6000].map((waited) => ({ answer: 'A', id, waited, written: waited })))
    confirm()
    await first
    // Lets the second answer go out before it is confirmed. Otherwise `confirm` would still find
    // the first one's id at the end of the list.
    await vi.advanceTimersByTimeAsync(0)
    confirm(POLL_REFUSALS.paused)
    await expect(second).rejects.toBe(POLL_REFUSALS.paused)
    // The second answer names the first one's id in `basedOn`.
    expect(sent().at(-1)).toMatchObject({ answer: 'C', basedOn: id })
  })

  test('that was written on without a network counts as it stood when the poll ended', async () => {
    const { outbox, communicator, send, sent } = openOutbox()
    const now = schoolNow()
    // Oldest first, as `addVersion` keeps them.
    const versions = [40_000, 30_000, 20_000].map((ago) => ({ answer: `${ago} ago`, writtenAt: now - ago }))
    const find = vi.spyOn(communicator, 'findPollEnd').mockRejectedValueOnce(new TypeError('Failed to fetch'))
    // The first lookup fails and the second says that the poll ended 25 seconds ago. Of the
    // versions from 40, 30 and 20 seconds ago, the one from 30 is the last written before that
    // end.
    find.mockResolvedValue(now - 25_000)
    const give = (isDraft: boolean, written = versions) => {
      // Only the next send is refused, so an earlier version sent after it gets through.
      send.mockRejectedValueOnce(POLL_REFUSALS.stopped)
      const data = { answer: 'Now', writtenAt: now, isOffline: true, isDraft, activityId: 'poll' }
      return outbox.send({ data }, false, written)
    }
    const given = give(true)
    // The time until the end is asked for again after the failed lookup. It also adds to the age
    // of the version: 30,000 + 3,000 gives the 33,000 expected below.
    await vi.advanceTimersByTimeAsync(3000)
    await given
    const { id } = sent()[0]!
    expect(sent()).toMatchObject([
      { id, isOffline: true },
      { id, answer: '30000 ago', written: 33_000, isDraft: true },
    ])
    expect(sent()[1]!.isOffline).toBe(false)
    // Only the version from 20 seconds ago is left, written after the end. Nothing can stand in
    // for the refused answer, so the refusal comes back and just one send joins the earlier two.
    await expect(give(true, versions.slice(2))).rejects.toBe(POLL_REFUSALS.stopped)
    expect(sent()).toHaveLength(3)
    // Whoever has submitted something else hears that it came too late.
    await expect(give(false)).rejects.toBe(POLL_REFUSALS.stopped)
    // The earlier version is still sent as a draft, although the promise rejects.
    expect(sent().at(-1)).toMatchObject({ answer: '30000 ago', isDraft: true })
    communicator.closeChannels()
  })

  test('of a child who has left a shared tablet never goes out as that of the next one', async () => {
    const { outbox, communicator, send } = openOutbox()
    send.mockRejectedValue(new TypeError('Failed to fetch'))
    // The expectation is attached before the rejection happens, so that it never counts as
    // unhandled.
    const drawing = expect(outbox.send({ data: {} }, false)).rejects.toBe(POLL_REFUSALS.stopped)
    await vi.advanceTimersByTimeAsync(0)
    communicator.closeChannels()
    const next = new LearnerChannelService({ userToken: 'next' })
    const sendAsNext = vi.spyOn(next, 'sendPollResponse').mockResolvedValue(undefined)
    outbox.communicator = next
    // Passes the moment of the next try, when the outbox already holds the next child's
    // communicator.
    await vi.advanceTimersByTimeAsync(3000)
    expect(sendAsNext).not.toHaveBeenCalled()
    await drawing
  })

  test('by request outlasts a lost network, but not the end of the session', async () => {
    const { outbox, communicator, send, sent } = openOutbox()
    send.mockRejectedValueOnce(new TypeError('Failed to fetch'))
    const drawing = outbox.send({ data: {} }, false)
    await vi.advanceTimersByTimeAsync(3000)
    await drawing
    // Matching an array also checks its length: two sends, both under one id. No `confirm` is
    // needed here, because with `false` as second argument a send that succeeds settles the
    // promise.
    expect(sent()).toMatchObject(Array(2).fill({ id: sent()[0]?.id }))
    communicator.closeChannels()
    await expect(outbox.send({ data: {} }, false)).rejects.toBe(POLL_REFUSALS.stopped)
  })
})

const FEEDBACK = { showFeedback: true, showAnswerOnIncorrectResponse: true }

// Each case gives what differs from a plain question, the feedback settings and the part of the
// row to check. Skipped wins over answered, and a correct answer reads only as 'Answered' when
// `showFeedback` stands alone.
test.each<[Partial<ListedQuestion>, object, object]>([
  [{}, {}, { questionText: 'You haven’t seen this question yet', statusLabel: '', flagged: null }],
  [{ seen: true }, {}, { questionText: 'Why?', status: 'UNANSWERED', statusLabel: 'Unanswered', flagged: false }],
  [{ seen: true, skipped: true, answered: true }, {}, { statusLabel: 'Skipped' }],
  [{ questionStatus: 'CORRECT' }, { showFeedback: true }, { statusLabel: 'Answered' }],
  [{ questionStatus: 'NOT_SCORED' }, FEEDBACK, { statusLabel: 'Answered' }],
  [
    { questionStatus: 'INCORRECT', numberOfRetriesRemaining: 1 },
    FEEDBACK,
    { statusLabel: 'Incorrect', retries: '1 more try' },
  ],
  [{ questionStatus: 'INCORRECT', numberOfRetriesRemaining: 0 }, FEEDBACK, { retries: '0 more tries' }],
])('the row of %j with %j', (question, feedback, row) => {
  // The spread comes last, so a case can override the defaults. The row is expected to show the
  // text without its tags.
  const listed = { questionNumber: 1, questionText: '<p>Why?</p>', ...question }
  expect(toQuestionRow(listed, feedback, () => false)).toMatchObject(row)
})

test('the question list filters by status and bookmark, and returns only to a chosen question', async () => {
  const holder = document.createElement('div')
  const onReturn = vi.fn()
  const activities = (['ANSWERED', 'ANSWERED', 'SKIPPED'] as const).map((status, index) => ({
    questionNumber: index + 1,
    status,
  }))
  const list = (
    <LearnerQuestionNavigation
      showFilters
      sourceSystem="Scriboraq"
      scriboraqActivities={activities}
      onReturnToQuestionDidClick={onReturn}
    />
  )
  document.body.append(holder)
  await act(async () => createRoot(holder).render(list))
  // Wrapped in `act`, so the list is drawn anew before the next click looks for its element.
  const click = (selector: string) => act(async () => holder.querySelector<HTMLElement>(selector)!.click())
  await click('[aria-label="Bookmark 2"]')
  await click('.button-primary')
  await click('input')
  // Question 1, answered and without a bookmark, is gone. Question 2 stays with its bookmark, and
  // question 3 as skipped.
  expect(Array.from(holder.querySelectorAll('td.ov-num'), (cell) => cell.textContent)).toEqual(['2', '3'])
  await click('.ov-question-list__choose')
  await click('.button-primary')
  // Exactly one call: the first click on the button, with nothing chosen yet, returned to no
  // question.
  expect(onReturn.mock.calls).toEqual([[2]])
})
