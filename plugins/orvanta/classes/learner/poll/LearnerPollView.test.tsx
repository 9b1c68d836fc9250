// @vitest-environment jsdom
import { act } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import type { LearnerCardViewProps } from '#lesson/stage/card/LearnerCardView.tsx'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { root as texts } from '#strings/root.ts'
import { POLL_REFUSALS } from '#tenant-server/contract/polls.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { LearnerPollService } from '../session/LearnerPollService.ts'
import LearnerPollView from './LearnerPollView.tsx'

// The stub draws nothing but the card's name, so `.drawn` tells whether a card was rendered and
// which one.
vi.mock('#lesson/stage/card/LearnerCardView.tsx', () => ({
  LearnerCardView: ({ questionData }: LearnerCardViewProps) => <p className="drawn">{questionData.card?.name}</p>,
}))

// jsdom has no `matchMedia`. This one can be listened to like the real one and says that no query
// matches.
globalThis.matchMedia = () => Object.assign(new EventTarget(), { matches: false }) as MediaQueryList
Object.assign(lang, texts)
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

let page: Root | undefined
/**
 * Each test writes as a learner of its own. Answers outlive the view in a map and in localStorage,
 * both keyed by poll and user token, so tests that share a sample would otherwise find each
 * other's answers.
 */
let learner = 0
let submit: MockInstance<typeof LearnerPollService.submitPollResponse>

beforeEach(() => {
  learner += 1
  // A promise that never settles holds an answer in the state "sending" until a test mocks another
  // outcome.
  submit = vi.spyOn(LearnerPollService, 'submitPollResponse').mockReturnValue(new Promise(() => {}))
})

/** The poll comes on the screen, or comes back there. */
async function show(question: object, responses: object[] = []) {
  // The last view goes first, so the queries on the whole document find the new one, and what it
  // shows must come from the kept answers.
  act(() => page?.unmount())
  page = createRoot(document.body.appendChild(document.createElement('div')))
  const poll = { ...question, responses } as QuestionSession
  const place = { userToken: `learner ${learner}` }
  act(() => page!.render(<LearnerPollView {...{ poll, place }} userName="Dana" />))
  // Parts that the render imports on demand have to be there before a test looks for a field.
  await act(() => vi.dynamicImportSettled())
}

const field = () => document.querySelector('textarea')!
const write = (text: string) => act(() => typeText(field(), text))
/**
 * The async `act` lets a mocked reply settle and render before the next line checks it.
 */
const press = () => act(async () => document.querySelector<HTMLElement>('.button-primary')!.click())
const told = () => document.querySelector('[role=status] .alert')?.textContent?.trim()
/**
 * The first argument is the writer, the second the record that goes to the school.
 */
const sent = () => submit.mock.calls.map(([, record]) => record)
const canSubmit = () => !document.querySelector<HTMLButtonElement>('.button-primary')!.disabled

test('what is half typed outlasts the view, and can be sent', async () => {
  await show(SAMPLES.short)
  write('A heron')
  // Another poll id has its own answers, so its field is empty. Coming back to the first id finds
  // the same object with its `written`.
  await show(SAMPLES.wordSeed)
  expect(field().value).toBe('')
  await show(SAMPLES.short)
  expect(field().value).toBe('A heron')
  await press()
  expect(sent()).toMatchObject([
    { answer: 'A heron', activityId: SAMPLES.short.id, questionSetMode: 'Poll', userName: 'Dana' },
  ])
  expect([told(), canSubmit()]).toEqual([texts.learner.poll.sending, false])
  // Writing again clears `toldId`, so the line about the sent answer goes although its fate is
  // still open.
  write('A heron or a stork')
  expect([told(), canSubmit()]).toEqual([undefined, true])
})

test('what can’t be sent as a number isn’t taken for the submitted one, and says why', async () => {
  await show(SAMPLES.number, [{ id: 'first', answer: '4' }])
  const input = document.querySelector('input')!
  const fault = () => document.querySelector('[role=alert]')?.textContent
  expect(told()).toBe(texts.assessment.submittedLbl)
  // The empty text has to come first: it leaves `toldId` alone, while "-" and "x=5" count as typed
  // and clear it, and nothing here would set it again.
  for (const [text, shown] of [
    ['', texts.assessment.submittedLbl],
    ['-', undefined],
    ['x=5', undefined],
  ]) {
    act(() => typeText(input, text!))
    expect([told(), canSubmit()]).toEqual([shown, false])
  }
  expect(fault()).toContain('Write it like 0.5')
  act(() => typeText(input, '0.5'))
  expect([fault(), canSubmit()]).toEqual([undefined, true])
})

test('an answer that the school has is seen again, and is not sent once more', async () => {
  // The second option is the chosen one, hence false and then true among the first two inputs
  // below.
  const [, { id }] = SAMPLES.trueFalse.activityOptions as [unknown, { id: string }]
  await show(SAMPLES.trueFalse, [{ id: 'first', optionAnswers: [{ id, activityOptionId: id }] }])
  expect([...document.querySelectorAll('input')].map(({ checked }) => checked).slice(0, 2)).toEqual([false, true])
  expect([told(), canSubmit()]).toEqual([texts.assessment.submittedLbl, false])
})

test.each([
  ['text', 1],
  ['learningActivity', 0],
])('above the answers stands the card that is asked about, unless it is a game: %s', async (type, cards) => {
  await show({ ...SAMPLES.trueFalse, card: { components: [{ id: 'a', type, blob: {}, styles: {} }] } })
  expect(document.querySelectorAll('.drawn')).toHaveLength(cards)
})

test('a drawing that the school has is gone on with', async () => {
  await show(SAMPLES.creative, [{ id: 'first', jsonAnswer: { id: 'card', name: 'Frog and newt' } }])
  expect(document.querySelector('.drawn')?.textContent).toBe('Frog and newt')
  expect(told()).toBe(texts.assessment.submittedLbl)
})

test('words stand below the question once they are sent, and one that is refused comes back with the reason', async () => {
  const words = () => document.querySelector('.ov-learner-poll__words')?.textContent
  // A poll that takes several words doesn't put the last one into the field: "Frog" stands below,
  // and the field starts empty.
  await show(SAMPLES.wordSeed, [{ id: 'first', answer: 'Frog' }])
  write('  ')
  expect(canSubmit(), 'blanks are no word').toBe(false)
  submit.mockResolvedValue(undefined)
  write('Newt')
  await press()
  // Each word follows its icon and a space, which is why the joined text begins with a blank.
  expect([field().value, words(), told()]).toEqual(['', ' Frog Newt', texts.assessment.submittedLbl])
  // This refusal is final, so "Toad" isn't sent again by itself. It returns to the field, and the
  // list below leaves it out while it stands there.
  submit.mockRejectedValue(POLL_REFUSALS.tooMany)
  write('Toad')
  await press()
  expect([field().value, words(), told()]).toEqual(['Toad', ' Frog Newt', texts.learner.poll.refusals.tooMany])
  // A bare error code also ends the sending, and its text comes from the general error codes
  // instead of the poll's own refusals.
  submit.mockRejectedValue('error.too.much.sent')
  await press()
  expect(told()).toBe(texts.security.errorCodes['error.too.much.sent'])
  expect(canSubmit()).toBe(true)
})
