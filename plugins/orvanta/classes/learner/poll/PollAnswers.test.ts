// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Answer } from '#question-types/rules/Answer.ts'
import { root } from '#strings/root.ts'
import { POLL_REFUSALS } from '#tenant-server/contract/polls.ts'

/**
 * What `fetch` throws without a network. It counts as a connection failure, so the answer stays in
 * "sending" and is tried again.
 */
const OFFLINE = new TypeError('Failed to fetch')
/**
 * Both are in the same class, so what is kept for them in one poll differs by the user token
 * alone.
 */
const ANA = { sessionToken: 'class', userToken: 'ana', userName: 'Ana' }
const BEN = { sessionToken: 'class', userToken: 'ben', userName: 'Ben' }

beforeEach(() => {
  // The wait of 3000 milliseconds between two tries passes by hand.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  localStorage.clear()
  // Notices are written into the body, and one left from an earlier test would be found by the
  // next.
  document.body.replaceChildren()
})

/** A page on which nothing is known but what the browser has kept. */
async function loadPage() {
  // A reload is played by loading the modules afresh: the map of known polls is empty again, while
  // localStorage stays. The texts and the service must be imported after this, or they would
  // belong to the page before and the spy would miss the calls.
  vi.resetModules()
  Object.assign((await import('#foundation/locale/lang.ts')).lang, root)
  const polls = await import('./PollAnswers.ts')
  const { LearnerPollService } = await import('../session/LearnerPollService.ts')
  const send = vi.spyOn(LearnerPollService, 'submitPollResponse').mockResolvedValue(undefined)
  const open = (writer = ANA, id = 'poll') => polls.openPollAnswers({ id }, writer)
  const sent = () => send.mock.calls.map(([{ userToken }, record]) => ({ from: userToken, ...record }))
  const end = (...userTokens: string[]) => polls.endPolls(new Set(userTokens))
  return { ...polls, open, send, sent, end }
}

/**
 * Even a wait of 0 lets pending promises run, which is enough for a reply that comes at once.
 */
const wait = (time = 0) => vi.advanceTimersByTimeAsync(time)

test('answers go out one after the other, each under its id until the school has it, also over a pause and a reload', async () => {
  const first = await loadPage()
  first.send.mockRejectedValue(OFFLINE)
  const answers = first.open()
  for (const answer of ['Frog', 'Newt']) answers.submit({ answer })
  // One try goes out at 0 and one at 3000 milliseconds, both with "Frog" under the same id. "Newt"
  // waits behind it and hasn't been sent at all.
  await wait(3000)
  const [id] = first.open().given.map((one) => one.id)
  expect(first.sent()).toMatchObject(Array(2).fill({ id, answer: 'Frog', from: 'ana', activityId: 'poll' }))

  const next = await loadPage()
  // A pause is no refusal: "Frog" goes out at 0, again at 3000 and is stored, and "Newt" follows
  // directly. That makes the three records below.
  next.send.mockRejectedValueOnce(POLL_REFUSALS.paused)
  next.resumePolls('ana')
  await wait(3000)
  expect(next.sent()).toMatchObject([{ id }, { id }, { answer: 'Newt' }])
  expect(next.open().given).toMatchObject([{ state: 'stored' }, { state: 'stored' }])
  // Once nothing is written or on its way, the entry in the browser is removed.
  expect(Object.keys(localStorage).filter((key) => key.startsWith('poll-'))).toEqual([])
})

const DRAWING: Answer = { jsonAnswer: { name: 'Pond' } }

// Each row gives what stands in the field at the end, what was submitted before, and what the
// school should get. Only content with a `jsonAnswer` is handed in, and only if no earlier answer
// is stored or on its way.
test.each<[string, Answer, Answer | undefined, object[]]>([
  ['typed words are dropped', { answer: 'Half ty' }, undefined, []],
  ['a choice that was only ticked is dropped', { optionAnswers: [{ activityOptionId: 'a' }] }, undefined, []],
  ['a drawing in progress is handed in', DRAWING, undefined, [{ ...DRAWING, isDraft: true }]],
  ['half a change of a drawing is dropped', { jsonAnswer: {} }, DRAWING, [DRAWING]],
])('when a poll ends, %s', async (_, written, submitted, expected) => {
  const { open, sent, end } = await loadPage()
  const answers = open()
  if (submitted) answers.submit(submitted)
  answers.write(written, true)
  // The end at another learner's place must leave this one's field alone.
  end('ben')
  expect(answers.written).toEqual(written)
  end('ana')
  // The first end has taken the poll out of the map, so a second one finds nothing and sends
  // nothing twice.
  end('ana')
  await wait()
  expect(sent()).toMatchObject(expected)
  expect(localStorage.getItem('poll-drafts/poll/ana')).toBeNull()
})

test('a drawing in progress is handed in also by a page that was loaded again after the end, and only as its own learner’s', async () => {
  const first = await loadPage()
  for (const writer of [ANA, BEN]) first.open(writer).write(DRAWING, true)
  const next = await loadPage()
  // Ben's drawing isn't resumed, so the end below doesn't know of it, although his token is named.
  // It stays in the browser until he is resumed himself.
  next.resumePolls('ana')
  next.end('ana', 'ben')
  await wait()
  expect(next.sent()).toMatchObject([{ from: 'ana', isDraft: true }])
  next.resumePolls('ben')
  expect(next.open(BEN).written).toEqual(DRAWING)
})

test('a refused answer stands in the field again unless something new does, and once the poll is gone a notice tells of it', async () => {
  const { open, send, end } = await loadPage()
  const { tooLong } = root.learner.poll.refusals
  const answers = open()
  send.mockRejectedValue(POLL_REFUSALS.tooLong)
  answers.submit({ answer: 'Long' })
  await wait()
  const [id] = answers.given.map((one) => one.id)
  expect(answers).toMatchObject({ written: { answer: 'Long' }, toldId: id, returnedId: id })
  answers.submit({ answer: 'Longer' })
  // This is written before the refusal of "Longer" arrives. A field in use isn't overwritten, so
  // `returnedId` still names the first answer.
  answers.write({ answer: 'New' }, true)
  await wait()
  expect(answers).toMatchObject({ written: { answer: 'New' }, returnedId: id })
  expect(document.body.textContent).not.toContain(tooLong)

  answers.submit({ answer: 'Last' })
  // The poll is over before the refusal comes, so there is no field to return "Last" to, and a
  // notice tells the reason instead.
  end('ana')
  await wait()
  expect(document.body.textContent).toContain(tooLong)
  expect(answers.written).toBeUndefined()
})

test('an answer that comes too late is told by a notice, also before the page knows of the end', async () => {
  const { open, send } = await loadPage()
  // This refusal itself marks the poll as over, so the notice appears without a call of
  // `endPolls`.
  send.mockRejectedValue(POLL_REFUSALS.stopped)
  open().submit({ answer: 'Late' })
  await wait()
  expect(document.body.textContent).toContain(root.learner.poll.refusals.stopped)
})
