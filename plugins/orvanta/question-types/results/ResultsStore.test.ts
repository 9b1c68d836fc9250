// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import '#builder/testing/render.ts'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ENGINE_REFUSALS, type QuestionResult } from '#tenant-server/contract/assessmentEngine.ts'
import { ResultsStore } from './ResultsStore.ts'

test('whoever hasn’t started stands below those who struggle least and most', async () => {
  const studentResults = [
    { id: 'absent', struggleFactor: 0, hasStarted: false, responses: [] },
    { id: 'struggling', struggleFactor: 0.8, hasStarted: true, responses: [] },
    { id: 'sure', struggleFactor: 0, hasStarted: true, responses: [] },
  ]
  // The school's order puts the absent student first, and the factor of 0 equals that of the sure
  // one. Only `hasStarted` can therefore move that row to the end.
  vi.spyOn(AssessmentEngineService, 'getAssessmentResultSnapshot').mockResolvedValue({ studentResults } as never)
  const store = new ResultsStore('token', false)
  const ids = () => store.students.map(({ id }) => id)
  await store.load()
  expect(ids()).toEqual(['sure', 'struggling', 'absent'])
  // `struggleFactor` is the field from the start, so this call already turns the order to falling.
  store.sortBy('struggleFactor')
  expect(ids()).toEqual(['struggling', 'sure', 'absent'])
  // The first call changes the field but keeps the falling direction, and the second turns it to
  // rising. That is the order in which the school sent them: by name, nobody is put last for not
  // having started.
  store.sortBy('name')
  store.sortBy('name')
  expect(ids()).toEqual(['absent', 'struggling', 'sure'])
})

test('a crowd of newcomers has the results read once at a time, with a pause between', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const read = vi.spyOn(AssessmentEngineService, 'getAssessmentResultSnapshot')
  read.mockResolvedValue({ studentResults: [] } as never)
  const store = new ResultsStore('token', true)
  await store.load()
  // Forgets the call of the first load, so that only reads for newcomers are counted; the mocked
  // answer stays.
  read.mockClear()
  // None of these ids is in the results, so each call ends in `store.follow`.
  const come = (count: number) => store.onSetCurrentQuestion({ studentId: `guest-${count}`, questionId: 'a' })
  for (let count = 0; count < 100; count++) come(count)
  await vi.advanceTimersByTimeAsync(1000)
  // The first newcomer starts a read at once. After one second the pause of 3000 milliseconds
  // still holds back the next.
  expect(read).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(10_000)
  // The other 99 came during that first run and share a single further read. Nobody comes after
  // it, so the rest of the ten seconds brings no third.
  expect(read).toHaveBeenCalledTimes(2)
})

test('an answer that comes while the results are being read stays on show', async () => {
  const given = { studentId: 'amara', questionId: 'a', responseStatus: 'CORRECT' } as QuestionResult
  const responses = [{ ...given, responseStatus: 'NOT_ATTEMPTED' }]
  const before = { studentResults: [{ id: 'amara', responses }] } as never
  const { promise: late, resolve: answer } = withResolvers<never>()
  const read = vi.spyOn(AssessmentEngineService, 'getAssessmentResultSnapshot')
  read.mockResolvedValueOnce(before).mockReturnValueOnce(late)
  const store = new ResultsStore('token', true)
  await store.load()
  // Not awaited: this read has begun, and emptied the list of what was heard, before the student's
  // answer comes in.
  const reading = store.load()
  store.updateStudentResponse(given)
  // The school answers with the old state, in which nothing was attempted. `take` applies the
  // answer heard meanwhile on top of it; otherwise the row would fall back.
  answer(before)
  await reading
  expect(store.students[0]!.responses).toEqual([given])
})

/** Two students who have written essays. */
function openEssays(essays = ['essay']) {
  // Handed to the tests, which change a `scoreStatus` in it. The mock builds its snapshot anew for
  // each read, so the next load sees the change.
  const school = ['amara', 'ben'].map((id) => ({ id, scoreStatus: 'SCORABLE' }))
  vi.spyOn(AssessmentEngineService, 'getAssessmentResultSnapshot').mockImplementation(async () => {
    const studentResults = school.map(({ id, scoreStatus }) => {
      const given = { studentId: id, studentAssessmentToken: id, responseStatus: 'ANSWERED', scoreStatus, score: '' }
      return { id, responses: essays.map((questionId) => ({ ...given, questionId })) }
    })
    return { activities: essays.map((id) => ({ id, maxScore: 5 })), studentResults } as never
  })
  return school
}

test('typed scores are there again after a phone has thrown the page away, but for answers that are gone', async () => {
  const school = openEssays()
  const open = async () => {
    // The same token each time, so every store opened here finds the same draft.
    const store = new ResultsStore('kept', false)
    const leave = store.keepTyped()
    await store.load()
    return { store, leave, texts: store.students.map(({ responses }) => store.scoreTextOf(responses[0]!)) }
  }
  // `leave` isn't taken from this first store, as a page that is thrown away runs no cleanup and
  // its draft must remain.
  const { store } = await open()
  await store.select({ questionId: 'essay' })
  for (const { responses } of store.students) store.typeScore(responses[0]!, '3')
  // Ben's work counts as not scored from now on, so the next load drops the score typed for it.
  school[1]!.scoreStatus = 'NOT_SCORED'
  const again = await open()
  expect([again.texts, again.store.selected]).toEqual([['3', ''], { questionId: 'essay' }])
  // Ending it properly deletes the draft, and the third store starts with empty fields.
  again.leave()
  expect((await open()).texts).toEqual(['', ''])
})

test('an answer that is gone meanwhile holds up no scores of others', async () => {
  const school = openEssays()
  const store = new ResultsStore('token', false)
  await store.load()
  for (const { responses } of store.students) store.typeScore(responses[0]!, '3')
  school[1]!.scoreStatus = 'NOT_SCORED'
  const save = vi.spyOn(AssessmentEngineService, 'scoreStudentActivity')
  // The first save sends both scores and is refused as a whole. That refusal makes the store load
  // again, which drops Ben's score, so the second save sends Amara's alone.
  save.mockRejectedValueOnce(ENGINE_REFUSALS.invalidScore).mockResolvedValueOnce([])
  await store.saveStudentScore()
  await store.saveStudentScore()
  expect(save).toHaveBeenLastCalledWith([expect.objectContaining({ studentAssessmentToken: 'amara', score: 3 })])
  expect(store.isDirty).toBe(false)
})

test('whoever types points and Enter faster than the school saves them loses none, and gets from question to question', async () => {
  openEssays(['first', 'second'])
  const { promise, resolve: answer } = withResolvers<[]>()
  const save = vi.spyOn(AssessmentEngineService, 'scoreStudentActivity').mockReset()
  // The first save hangs until `answer` is called, so the later points are typed while it is under
  // way.
  save.mockReturnValueOnce(promise).mockResolvedValue([])
  const store = new ResultsStore('token', false)
  await store.load()
  await store.toggleScoring()
  const places: unknown[] = []
  // Waiting answers go question by question: Amara and Ben in the first, then both in the second.
  let next = store.waiting[0]
  for (const points of ['1', '2', '6', '3']) {
    store.typeScore(next!, points)
    // For the 6 `scoreNext` gives undefined, so `next` stays on the same answer and the 3 replaces
    // it.
    next = store.scoreNext(next!) ?? next
    places.push([next!.studentId, store.selected])
  }
  const [first, second] = [{ questionId: 'first' }, { questionId: 'second' }]
  // Of 5 points nobody gets 6.
  expect(places).toEqual([
    ['ben', first],
    ['amara', second],
    ['amara', second],
    ['ben', second],
  ])
  // Scores are still pending here, but as they are being saved nobody is asked.
  expect(await store.select()).toBe(true)
  answer([])
  await vi.waitFor(() => expect(store.isDirty).toBe(false))
  // The scores may be spread over several calls, so they are gathered first. Each valid one was
  // sent exactly once, and the 6 never.
  expect(save.mock.calls.flatMap(([scores]) => scores.map(({ score }) => score)).sort()).toEqual([1, 2, 3])
})
