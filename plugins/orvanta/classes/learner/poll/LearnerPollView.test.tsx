// @vitest-environment jsdom
import { act } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { LearnerCardViewProps } from '#lesson/stage/card/LearnerCardView.tsx'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { root as texts } from '#strings/root.ts'
import { POLL_REFUSALS } from '#tenant-server/contract/polls.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { LearnerChannelService } from '../session/LearnerChannelService.ts'
import { LearnerAssessmentService } from './LearnerAssessmentService.ts'
import LearnerPollView from './LearnerPollView.tsx'
import { sendLeftAnswers } from './sendLeftAnswers.ts'

vi.mock('#lesson/stage/card/LearnerCardView.tsx', () => ({
  LearnerCardView: ({ questionData }: LearnerCardViewProps) => <p className="drawn">{questionData.card?.name}</p>,
}))

globalThis.matchMedia = () => Object.assign(new EventTarget(), { matches: false }) as MediaQueryList
Object.assign(lang, texts)
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

let page: Root | undefined
let communicator: LearnerChannelService
let submit: MockInstance<typeof LearnerAssessmentService.submitResponse>

beforeEach(() => {
  localStorage.clear()
  clearNotices()
  submit = vi.spyOn(LearnerAssessmentService, 'submitResponse').mockReturnValue(new Promise(() => {}))
})

/** The page is loaded, or loaded again. */
async function load(question: object, responses: object[] = []) {
  communicator?.closeChannels()
  act(() => page?.unmount())
  page = createRoot(document.body.appendChild(document.createElement('div')))
  const questionData = { ...question, responses } as QuestionSession
  communicator = new LearnerChannelService({})
  const listen = vi.spyOn(communicator, 'listen')
  act(() =>
    page!.render(<LearnerPollView {...{ questionData, communicator }} questionMode="Poll" studentName="Dana" />),
  )
  await act(() => vi.dynamicImportSettled())
  return (type: string) =>
    act(async () => {
      for (const [hear] of listen.mock.calls) hear('userSession', { type })
    })
}

const field = () => document.querySelector('textarea')!
const write = (text: string) => act(() => typeText(field(), text))
const press = () => act(async () => document.querySelector<HTMLElement>('.button-primary')!.click())
const told = () => document.querySelector('[role=status] .alert')?.textContent?.trim()
const sent = () => submit.mock.calls.map(([{ data }]) => ({ id: data.id, answer: data.answer }))

test('what is half typed outlasts a page that is loaded again, and can be sent', async () => {
  await load(SAMPLES.short)
  write('A heron')
  await load(SAMPLES.short)
  expect(field().value).toBe('A heron')
  await press()
  expect(sent()).toMatchObject([{ answer: 'A heron' }])
  await load(SAMPLES.wordSeed)
  expect(field().value).toBe('')
})

test('what is written is handed in whenever the teacher doesn’t come back, until something is submitted', async () => {
  const hear = await load(SAMPLES.short)
  await hear('teacherGone')
  for (const text of ['A heron', 'A heron or a stork']) {
    write(text)
    await hear('teacherGone')
  }
  const drafts = [{ answer: 'A heron' }, { answer: 'A heron or a stork' }]
  expect(sent()).toMatchObject(drafts)
  write('A stork')
  await press()
  write('A stork or')
  await hear('teacherGone')
  expect(sent()).toMatchObject([...drafts, { answer: 'A stork' }])
  expect(submit.mock.calls.map(([{ data }]) => data.isDraft)).toEqual([true, true, false])
})

test('what is written when the poll ends is handed in once, as of when it was written', async () => {
  await load(SAMPLES.short)
  write('A heron')
  const writtenAt = schoolNow()
  // Loaded again a minute later, it is no newer.
  vi.spyOn(Date, 'now').mockReturnValue(writtenAt + 60_000)
  await load(SAMPLES.short)
  submit.mockClear()
  act(() => {
    for (const [hear] of vi.mocked(communicator.listen).mock.calls) hear('userSession', { type: 'teacherGone' })
    page!.unmount()
  })
  expect(sent()).toMatchObject([{ answer: 'A heron' }])
  expect(submit.mock.lastCall?.[0].data.writtenAt).toBeLessThanOrEqual(writtenAt)
  vi.mocked(Date.now).mockRestore()

  submit.mockClear()
  await load(SAMPLES.wordSeed)
  write('Frog')
  await press()
  write('Newt')
  act(() => page!.unmount())
  expect(sent()).toMatchObject([{ answer: 'Frog' }, { answer: 'Newt' }])
})

test.each([
  ['is handed in when the teacher ends the class', true, [{ answer: 'A heron' }]],
  ['stays on the page of a learner who leaves', false, []],
])('what is written %s', async (_, isOver, expected) => {
  await load(SAMPLES.short)
  write('A heron')
  communicator.isOver = isOver
  communicator.closeChannels()
  act(() => page!.unmount())
  expect(sent()).toMatchObject(expected)
})

test('what is written when a phone throws the page out counts also if the poll ends meanwhile, but replaces no answer', async () => {
  const next = new LearnerChannelService({})
  next.isOver = true
  const send = vi.spyOn(next, 'sendPollResponse').mockRejectedValue(POLL_REFUSALS.stopped)
  for (const responses of [[], [{ id: 'first', answer: 'A stork' }]]) {
    await load(SAMPLES.short, responses)
    write('A heron')
    await load(SAMPLES.wordSeed)
    await sendLeftAnswers(next, SAMPLES.wordSeed.id)
  }
  const data = { answer: 'A heron', isDraft: true, activityId: SAMPLES.short.id }
  expect(send.mock.calls).toMatchObject([[{ data }, false]])
})

test('a sleeping tab that wakes up hands in the answer that a newer tab has handed in, not a second one', async () => {
  const next = new LearnerChannelService({})
  next.isOver = true
  const send = vi.spyOn(next, 'sendPollResponse').mockRejectedValue(POLL_REFUSALS.stopped)
  await load(SAMPLES.wordSeed)
  write('Frog')
  await sendLeftAnswers(next)
  act(() => page!.unmount())
  expect(sent()).toMatchObject([{ id: send.mock.lastCall?.[0].data.id, answer: 'Frog' }])
})

test('a word that a newer tab has submitted counts once when the tab in which it was written wakes up', async () => {
  await load(SAMPLES.wordSeed)
  write('Frog')
  const written = { ...localStorage }
  await load(SAMPLES.wordSeed)
  await press()
  Object.assign(localStorage, written)
  await load(SAMPLES.wordSeed)
  act(() => page!.unmount())
  const [submitted, handedIn, ...more] = sent()
  expect([submitted?.answer, handedIn, more]).toEqual(['Frog', submitted, []])
})

test('an answer that the school has is seen again on a page that is loaded again, and is not sent once more', async () => {
  const [, { id }] = SAMPLES.trueFalse.activityOptions as [unknown, { id: string }]
  await load(SAMPLES.trueFalse, [{ id: 'first', optionAnswers: [{ id, activityOptionId: id }] }])
  expect([...document.querySelectorAll('input')].map(({ checked }) => checked).slice(0, 2)).toEqual([false, true])
  expect(told()).toBe(texts.assessment.submittedLbl)
  expect(document.querySelector<HTMLButtonElement>('.button-primary')!.disabled).toBe(true)
})

test('a drawing that the school has is gone on with on a page that is loaded again', async () => {
  await load(SAMPLES.creative, [{ id: 'first', jsonAnswer: { id: 'card', name: 'Frog and newt' } }])
  expect(document.querySelector('.drawn')?.textContent).toBe('Frog and newt')
  expect(told()).toBe(texts.assessment.submittedLbl)
})

test('words that were on their way go on under their ids, except those that the school has', async () => {
  await load(SAMPLES.wordSeed)
  for (const word of ['Frog', 'Newt']) {
    write(word)
    await press()
  }
  const [frog, newt] = sent()
  submit.mockClear()
  await load(SAMPLES.wordSeed, [frog!])
  expect(sent()).toEqual([newt])
  expect(document.querySelector('.ov-learner-poll__words')?.textContent).toBe(' Frog Newt')
})

test('a word that is half typed outlasts each time that the page is loaded while the one before it is on its way', async () => {
  await load(SAMPLES.wordSeed)
  write('Frog')
  await press()
  write('Newt')
  for (const _ of [1, 2]) {
    await load(SAMPLES.wordSeed)
    expect(field().value).toBe('Newt')
  }
})

test('an answer that is refused after the page was loaded again comes back with the reason', async () => {
  await load(SAMPLES.short)
  write('A heron')
  await press()
  submit.mockRejectedValue(POLL_REFUSALS.paused)
  await load(SAMPLES.short)
  expect(field().value).toBe('A heron')
  expect(told()).toBe(texts.learner.poll.refusals.paused)
})

test('a refusal is told also when the teacher has gone on, and after the page was loaded again', async () => {
  const notices = () => document.body.textContent?.split(texts.learner.poll.refusals.stopped).length
  await load(SAMPLES.short)
  write('A heron')
  submit.mockRejectedValue(POLL_REFUSALS.stopped)
  await press()
  expect(notices()).toBe(2)
  await load(SAMPLES.wordSeed)
  expect(told()).toBeUndefined()
  expect(notices()).toBe(2)

  clearNotices()
  write('Frog')
  submit.mockReturnValue(new Promise(() => {}))
  await press()
  await load(SAMPLES.short)
  const next = new LearnerChannelService({})
  const listen = vi.spyOn(next, 'listen')
  const send = vi.spyOn(next, 'sendPollResponse').mockImplementation(async ({ data: { id } }) => {
    const data = { id, refusal: POLL_REFUSALS.stopped }
    listen.mock.lastCall?.[0]('userSession', { type: 'pollResponseSaved', data })
  })
  for (const pollOnScreen of [SAMPLES.short.id, undefined]) await sendLeftAnswers(next, pollOnScreen)
  expect(send.mock.calls).toMatchObject([[{ data: { answer: 'Frog', activityId: SAMPLES.wordSeed.id } }, true]])
  expect(notices()).toBe(2)
})
