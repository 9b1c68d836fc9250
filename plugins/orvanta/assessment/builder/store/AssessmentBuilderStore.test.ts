// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { QUESTION_LEVELS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { cardsLeft } from '#lesson/model/cardsLeft.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { root } from '#strings/root.ts'
import {
  dataOf,
  loadAssessment,
  makeAssessment,
  outlineOf,
  questionsOf,
} from '#tenant-server/src/resources/assessments/testAssessments.ts'
import type { Passage } from '../../model/Question.ts'
import { Essay, MultipleChoice, ShortAnswer, Sort } from '../../model/QuestionTypes.ts'
import { Multiselection } from '../page/Multiselection.ts'
import { AssessmentBuilderStore } from './AssessmentBuilderStore.ts'
import { INVALID_QUESTION } from './AssessmentSaver.ts'

// Fills the shared texts, so that the notices in the page can be compared with the entries of
// root.
Object.assign(lang, root)

/** Each text is a section with a question for each of its letters; without any, the assessment is new. */
async function open(...sections: string[]) {
  const { server, signIn } = await openTestPage()
  await signIn()
  // Requests through teacher go past the store, which lets a test act as another window would.
  const teacher = await server.signIn('teacher')
  const store = new AssessmentBuilderStore()
  if (sections.length > 0) await store.loadAssessment((await makeAssessment(teacher, ...sections)).id)
  else store.createAssessment()
  // Many tests provoke failures, and their warnings would only clutter the output.
  vi.spyOn(console, 'warn').mockReturnValue()
  // Notices stand in the document that the tests share; one left behind would be found by the next
  // test's query.
  onTestFinished(clearNotices)
  // The id is read at each call because a new assessment has none from the school until its first
  // save.
  const stored = () => loadAssessment(teacher, store.assessmentSchema.id)
  return {
    ...{ server, teacher, store, stored },
    // Looks for the present text, so a question is found under its new letter after a change: once
    // x is written in a, at('x') finds it and at('a') doesn't.
    at: (letter: string) => store.questionList.find(({ record }) => record.instructions === letter)!,
    write(instructions: string) {
      const entry = store.currentQuestion!
      // A question needs filled options to be valid. Where the first option has no text yet, those
      // of the sample are put in; otherwise its own stay.
      const { activityOptions } = entry.record.activityOptions?.[0]?.optionText ? entry.record : SAMPLES.choice
      store.updateQuestion(entry, { ...entry.questionData, instructions, activityOptions })
    },
    /** What the page shows, once it is known to be what the school has. */
    async outline() {
      // The outline has one string for each section, made of its questions' texts: ['ab', 'c'] is
      // a section of two and one of one. Comparing both sides here means that each use also proves
      // page and school equal.
      const shown = outlineOf(store.assessmentSchema)
      expect(outlineOf(await stored())).toEqual(shown)
      return shown
    },
  }
}

/** The next request of that path reaches the school, and `then` decides what becomes of its answer. */
function intercept(path: string, then: () => unknown): void {
  // Taken before the spy replaces it, so that the mock can still send the real request.
  const post = FetchClient.post.bind(FetchClient)
  const spy = vi.spyOn(FetchClient, 'post').mockImplementation(async (...request) => {
    const answer = await post(...request)
    if (request[0] !== path) return answer
    // Restored before then runs, so that requests made within it go out normally and aren't
    // intercepted again.
    spy.mockRestore()
    // The answer is held back until this is done, and a rejection takes its place.
    await then()
    return answer
  })
}

/**
 * The school has carried out the request, but the page sees a broken connection. That differs from
 * a request that never arrived: a careless repeat would store the thing twice.
 */
const loseAnswer = (path: string) => intercept(path, () => Promise.reject(new TypeError('Failed to fetch')))

test('a new assessment is stored with its first change, once, however quickly the next ones follow', async () => {
  const { server, store, write, outline } = await open()
  const count = () => server.db.all("SELECT 1 FROM drive_entry WHERE name = 'Untitled Assessment'").length
  // Without a change there is nothing to store, so not even the name reaches the Drive.
  await store.saveActivity()
  expect(count()).toBe(0)
  // Whoever gives up an unfinished question at Exit leaves nothing in the Drive.
  const entry = store.currentQuestion!
  // Text without filled options makes the question started but invalid, and then the assessment
  // isn't created for it either.
  store.updateQuestion(entry, { ...entry.questionData, instructions: 'a' })
  await expect(store.saveActivity()).rejects.toBe(INVALID_QUESTION)
  expect(count()).toBe(0)
  write('a')
  // Three operations start together while the assessment is still unstored, and each needs it to
  // be there. One Drive entry may result. The added questions are untouched, so the outline shows
  // 'a' and an empty second section.
  await Promise.all([store.addActivity(), store.addActivity(), store.addSection()])
  expect(count()).toBe(1)
  expect(await outline()).toEqual(['a', ''])
  expect(store.sections.map(({ questionCount }) => questionCount)).toEqual([1, 0])
  expect(store.isSaved).toBe(true)
})

test('coming back shows what another window has changed, and never takes away what is being written', async () => {
  const { store, write, at, outline } = await open('ab', 'c')
  write('A')
  await store.saveActivity()
  const { sections } = store
  await store.catchUp()
  // Compared by identity: where nothing has changed elsewhere, catching up doesn't even replace
  // the list of sections.
  expect(store.sections).toBe(sections)

  const other = new AssessmentBuilderStore()
  await other.loadAssessment(store.assessmentSchema.id)
  // The other window sees A, b, c. Deleting index 1 removes b, which moves c to index 1, so the
  // next line copies c.
  await other.deleteAssessmentItem(other.questionList[1]!)
  await other.duplicateNode(other.questionList[1]!)
  await store.selectQuestion(at('c'))
  write('C')
  // C is still unsaved here, so catching up leaves the whole list alone, the deleted b included.
  await store.catchUp()
  expect(store.questionList.map(({ record }) => record.instructions)).toEqual(['A', 'b', 'C'])
  await store.saveActivity()
  const { currentQuestion } = store
  store.toggleSection(store.sections[0]!)
  await store.catchUp()
  // With everything saved, the deletion and the copy come in: b is gone, and the copied c stands
  // behind C.
  expect(await outline()).toEqual(['A', 'Cc'])
  // The reload must neither exchange the current question nor open the section that was closed.
  expect([store.currentQuestion, store.sections[0]?.expanded]).toEqual([currentQuestion, false])
})

// The first save of a new assessment sends these three requests for the assessment, its section
// and its question. Losing the answer to any of them has to leave a state that can be repeated.
test.each(['assessment/saveProperties', 'assessmentSection/saveProperties', 'activity/save'])(
  'when the answer to %s is lost, the operation stops and the next save makes nothing twice',
  async (path) => {
    const { server, store, write, outline } = await open()
    write('a')
    loseAnswer(path)
    await expect(store.addActivity()).rejects.toThrow()
    // The question that addActivity was to add isn't there: it stops when the save before it
    // fails.
    expect([store.isSaved, store.questionList.length]).toEqual([false, 1])
    expect(document.querySelector('.ov-notice')?.textContent).toContain('could not be saved')
    // The repeat meets parts that the school already has. The outline and the single Drive entry
    // show that they were recognized.
    await store.saveActivity()
    expect([store.isSaved, await outline()]).toEqual([true, ['a']])
    expect(server.db.all("SELECT 1 FROM drive_entry WHERE name = 'Untitled Assessment'")).toHaveLength(1)
  },
)

test('a question that is deleted after the answer to its first save was lost stays deleted', async () => {
  const { store, write, outline } = await open('a')
  await store.addActivity()
  write('b')
  // The school now has b, while the page believes that the save failed. Deleting it only on the
  // page would let it come back with the next load.
  loseAnswer('activity/save')
  await expect(store.saveActivity()).rejects.toThrow()
  await store.deleteAssessmentItem(store.currentQuestion!)
  await store.saveActivity()
  expect(await outline()).toEqual(['a'])
})

test('a question that somebody has written in since isn’t deleted, but shown as it is now', async () => {
  const { server, store, at, outline } = await open('ab')
  const other = new AssessmentBuilderStore()
  await other.loadAssessment(store.assessmentSchema.id)
  const theirs = other.questionList[1]!
  const { activityOptions } = SAMPLES.choice
  other.updateQuestion(theirs, { ...theirs.questionData, instructions: 'B', activityOptions })
  server.wait(1000)
  await other.saveActivity()

  await expect(store.deleteAssessmentItem(at('b'))).rejects.toMatchObject({})
  expect(document.body.textContent).toContain(root.lesson.error.changedSince)
  // The refusal brings the other window's text into the page. From then on the deleter has seen
  // it, which is why the same deletion succeeds below.
  expect(await outline()).toEqual(['aB'])
  await store.deleteAssessmentItem(at('B'))
  expect(await outline()).toEqual(['a'])
})

test('a section with something that its deleter hasn’t seen stays, and shows it', async () => {
  const { server, store, at, outline } = await open('ab', 'cd')
  const other = new AssessmentBuilderStore()
  await other.loadAssessment(store.assessmentSchema.id)
  server.wait(1000)
  const theirs = other.questionList.at(-1)!
  const { activityOptions } = SAMPLES.choice
  other.updateQuestion(theirs, { ...theirs.questionData, instructions: 'D', activityOptions })
  await other.selectQuestion(theirs)
  // The new question follows d, which was selected just before, so the section reads c, D, e
  // afterwards.
  await other.addActivity(other.sections[1])
  other.updateQuestion(other.currentQuestion!, {
    ...other.currentQuestion!.questionData,
    instructions: 'e',
    activityOptions,
  })
  await other.saveActivity()

  await store.selectQuestion(at('d'))
  await expect(store.deleteAssessmentItem(store.sections[1]!)).rejects.toMatchObject({})
  expect(await outline()).toEqual(['ab', 'cDe'])
  // The question that was open stays open with its new text, and the refused deletion leaves
  // nothing waiting to be saved.
  expect([store.currentQuestion, store.isSaved]).toEqual([at('D'), true])
  // D and e are on the page now, so deleting the section no longer removes anything unseen.
  await store.deleteAssessmentItem(store.sections[1]!)
  expect(await outline()).toEqual(['ab'])
})

test('what is typed while a save runs stays, and is saved too', async () => {
  const { store, write, stored } = await open('a')
  await store.addActivity()
  write('b')
  // The longer text is written after the school has taken b but before the page has the answer,
  // the moment in which an answer could overwrite it.
  intercept('activity/save', () => write('bc'))
  await store.saveActivity()
  const [, saved] = questionsOf(await stored())
  expect(saved?.instructions).toBe('bc')
  // The page takes the id from the school's answer but keeps its own newer words.
  expect(store.currentQuestion?.record).toMatchObject({ id: saved?.id, instructions: 'bc' })
})

test('an unfinished question holds the selection and the structure, but not a title or its own deletion', async () => {
  const { store, at, write, outline, stored } = await open('ab')
  const [a, b] = [at('a'), at('b')]
  // Without text the question is invalid, though the school still has its earlier version.
  write('')
  for (const refused of [store.selectQuestion(b), store.addSection(), store.duplicateNode(b), store.moveNode(a, 1)])
    await expect(refused).rejects.toBe(INVALID_QUESTION)
  expect(a).toMatchObject({ isCurrent: true, showFaults: true, isWanted: true })
  await store.saveAssessmentProperties({ title: 'Angles' })
  // The title went through alone: the school's question still reads a, so the emptied text wasn't
  // sent along.
  expect(await stored()).toMatchObject({
    title: 'Angles',
    assessmentSections: [{ activities: [{ instructions: 'a' }, {}] }],
  })
  // Deleting the invalid question is the way out of the block, and its neighbour becomes the
  // current one.
  await store.deleteAssessmentItem(a)
  expect([b.isCurrent, store.isSaved, await outline()]).toEqual([true, true, ['b']])
})

// A step past the end of a section leads into the next one: b moved down leaves 'ab' and becomes
// the first of 'cd', giving 'a' and 'bcd'. Within a section, two neighbours change places.
test.each([
  ['b', 1, ['a', 'bcd']],
  ['c', -1, ['abc', 'd']],
  ['b', -1, ['ba', 'cd']],
  ['c', 1, ['ab', 'dc']],
] as const)('question %s moves by %d', async (letter, step, expected) => {
  const { store, at, outline } = await open('ab', 'cd')
  // Only the very first and the very last question have nowhere to go.
  expect([store.canMove(at('a'), -1), store.canMove(at('d'), 1)]).toEqual([false, false])
  await store.moveNode(at(letter), step)
  expect(await outline()).toEqual(expected)
})

test('sections are moved, copied and deleted, and an emptied one offers a new question', async () => {
  const { store, at, write, outline } = await open('a', 'bc')
  write('x')
  await store.duplicateNode(at('x').section)
  // Without a target the section goes to the front. Before this the order was x, its copy, bc.
  await store.insertNodeAfter(at('b').section)
  expect(await outline()).toEqual(['bc', 'x', 'x'])
  // Two questions read x now; at finds the first, in the middle section, which is left empty.
  await store.insertNodeAfter(at('x'), at('b'))
  expect(await outline()).toEqual(['bxc', '', 'x'])
  // A section as the target takes the question in, even when it is empty.
  await store.insertNodeAfter(at('c'), store.sections[1])
  expect(store.sections[1]?.questions).toEqual([at('c')])
  // The deletion is asked for each of the three sections, yet the last one is expected to remain,
  // with its x as the current question.
  for (const section of store.sections) await store.deleteAssessmentItem(section)
  expect([await outline(), store.currentQuestion]).toEqual([['x'], at('x')])
})

test('of several quick moves each starts from where the last one has led', async () => {
  const { store, at, outline } = await open('abc', 'd')
  const shown = () => outlineOf(store.assessmentSchema)
  // While the first ordering request is under way, b is moved as well. It must start from 'cab',
  // which the page already shows, and not from the order that the request was sent with.
  intercept('activity/updateActivityOrdering', () => {
    store.insertNodeAfter(at('b'), at('d'))
    expect(shown()).toEqual(['ca', 'db'])
  })
  const moving = [store.moveNode(at('c'), -1), store.moveNode(at('c'), -1)]
  // Both steps show before any answer has come: abc becomes acb, then cab.
  expect(shown()).toEqual(['cab', 'd'])
  await Promise.all(moving)
  // The move of b isn't among the awaited ones, so another save comes before page and school are
  // compared.
  await store.saveActivity()
  expect(await outline()).toEqual(['ca', 'db'])
})

test('a move that failed is sent with the next save', async () => {
  const { store, at, outline } = await open('ab', 'c')
  // This request never reaches the school, unlike one whose answer is lost, so the later save has
  // to send the order itself.
  vi.spyOn(FetchClient, 'post').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await expect(store.insertNodeAfter(at('a'), at('c'))).rejects.toThrow()
  await store.saveActivity()
  expect(await outline()).toEqual(['b', 'ca'])
})

test('imports follow the current question in their order, or end another section', async () => {
  const { teacher, store, outline } = await open('ab', 'c')
  const source = await makeAssessment(teacher, 'xyz')
  const [first, second] = store.sections
  // One has been deleted since it was chosen.
  expect(await store.importActivities(first!, [{ id: 'gone' }, ...questionsOf(source).slice(0, 2)])).toBe(2)
  // The third one lands behind the two before it, not directly behind a: the section reads axyzb
  // in the end.
  await store.importActivities(first!, questionsOf(source).slice(2))
  // Five are asked for but the source has three, so three come. The current question is in the
  // other section, so they go to the end of this one.
  expect(
    await store.importActivitiesRandomly(second!, { count: 5, sourceId: source.id, sourceType: 'ASSESSMENT' }),
  ).toBe(3)
  await store.saveActivity()
  expect(await outline()).toEqual(['axyzb', 'cxyz'])
})

test('an import that fails says so, and leaves nothing unsaved', async () => {
  const { store } = await open('a')
  vi.spyOn(FetchClient, 'post').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await expect(store.importActivities(store.sections[0]!, [{ id: 'x' }])).rejects.toThrow()
  expect(document.body.textContent).toContain(root.assessmentImport.modal.failed)
  // A failed import isn't kept for the next save, as a failed move is.
  expect(store.isSaved).toBe(true)
})

test('a change of level sorts a leveled section and lowers a threshold that can no longer be reached', async () => {
  const { store, at, outline, stored } = await open('abc')
  // Every level asks for 3 correct answers, which the first can meet as long as it holds all three
  // questions.
  const levels = QUESTION_LEVELS.map((level) => ({ level, correctAnswersForNextLevel: 3 }))
  await store.saveSectionProperties(store.sections[0]!, { leveled: true, levels })
  await store.setLevel(at('a'), QUESTION_LEVELS[1])
  // With a on the second level, b and c come before it. The first level has two questions left, so
  // its threshold falls from 3 to 2.
  expect(await outline()).toEqual(['bca'])
  const [section] = (await stored()).assessmentSections
  expect(section?.levels?.map((one) => one.correctAnswersForNextLevel)).toEqual([2, 0, 0, 0, 0])
  expect(section?.activities[2]?.level?.name).toBe('2')
})

test('another type keeps the text, and the options only of a saved question', async () => {
  const { store, write } = await open('a')
  const texts = () => store.currentQuestion?.record.activityOptions?.map(({ optionText }) => optionText)
  store.changeQuestionType(store.currentQuestion!, ShortAnswer.id)
  // The question came from the school with the options of the sample, and they survive the change
  // of type.
  expect(texts()).toContain('Yes')
  store.changeQuestionType(store.currentQuestion!, Essay.id)
  await store.addActivity()
  // A new question takes over the type of the one that was open.
  expect(store.currentQuestion?.questionType).toBe(Essay.id)
  write('b')
  store.changeQuestionType(store.currentQuestion!, ShortAnswer.id)
  // Joining the texts shows that all options are blank, however many the type offers.
  expect([store.currentQuestion?.record.instructions, texts()?.join('')]).toEqual(['b', ''])
})

test('a type that was chosen by mistake takes nothing from a new question', async () => {
  const { store } = await open('a')
  await store.addActivity()
  const entry = store.currentQuestion!
  // These options exist only on the page. An essay has no use for them, so going there and back
  // would lose them unless they were remembered.
  const written = {
    ...entry.questionData,
    activityOptions: ['Sun', 'Moon'].map((optionText) => ({ id: optionText, optionText })),
  }
  store.updateQuestion(entry, written)
  store.changeQuestionType(entry, Essay.id)
  store.changeQuestionType(entry, MultipleChoice.id)
  expect(entry.record.activityOptions?.map(({ optionText }) => optionText)).toEqual(['Sun', 'Moon'])
})

test('a type that was only tried takes no options from a saved question, and leaves none of its own', async () => {
  const { store, at, stored } = await open('ab')
  const entry = at('a')
  const options = () => entry.record.activityOptions?.map(({ optionText, correct }) => [optionText, correct ?? false])
  // Includes which option is correct, as bringing back the texts alone wouldn't be enough. A
  // missing mark counts as false.
  const before = options()
  for (const type of [Sort, Essay]) store.changeQuestionType(entry, type.id)
  store.updateQuestion(entry, { ...entry.questionData, instructions: 'A?' })
  // Selecting another question saves this one as an essay.
  await store.selectQuestion(at('b'))
  // Neither the options from before nor any that the sorting type brought are stored with the
  // essay.
  expect(questionsOf(await stored())[0]?.activityOptions).toEqual([])
  await store.selectQuestion(entry)
  // Even after that save, going back to the first type restores its options, while the text
  // changed in between stays.
  store.changeQuestionType(entry, MultipleChoice.id)
  expect([entry.record.instructions, options()]).toEqual(['A?', before])
})

test('a new question is untouched again once everything has been taken back, and holds nobody up', async () => {
  const { store, at } = await open('ab')
  await store.addActivity()
  const entry = store.currentQuestion!
  // One letter is enough to make the question count as begun, and as it is invalid it can't be
  // left.
  store.updateQuestion(entry, { ...entry.questionData, instructions: '<p>x</p>' })
  await expect(store.selectQuestion(at('b'))).rejects.toBe(INVALID_QUESTION)
  // Empty markup counts as no text, and another type alone doesn't count as writing.
  store.updateQuestion(entry, { ...entry.questionData, instructions: '<p></p>' })
  store.changeQuestionType(entry, Essay.id)
  expect([store.questionCount, store.isSaved]).toEqual([2, true])
  await store.selectQuestion(at('b'))
  // Leaving an untouched question removes it from the list.
  expect(store.questionList).toHaveLength(2)
})

test('a new question that nobody has touched is neither stored nor counted, and makes way for the next', async () => {
  const { store, at, outline, stored } = await open('ab')
  await store.addActivity()
  await store.addActivity()
  // The second call replaced the first untouched question, so the list has three entries and not
  // four. Only the two stored ones count for number and points.
  expect([store.questionList.length, store.questionCount, store.totalPoints, store.isSaved]).toEqual([3, 2, 2, true])
  expect(await outline()).toEqual(['ab'])
  // A tag is enough to make it count as touched. It is still invalid, so it holds the selection
  // and isn't stored.
  await store.changeQuestion(store.currentQuestion!, { tags: 'sea' })
  await expect(store.selectQuestion(at('b'))).rejects.toBe(INVALID_QUESTION)
  expect(questionsOf(await stored())).toHaveLength(2)
  await store.deleteAssessmentItem(store.currentQuestion!)
  await store.addActivity()
  await store.selectQuestion(at('b'))
  expect(store.questionList).toEqual([at('a'), at('b')])
})

test('what was deleted in another window goes here too, and what is being written is kept as new', async () => {
  const { teacher, store, at, write, outline } = await open('abc', 'de', 'f')
  const [a, d] = [at('a'), at('d')]
  for (const { id } of [a, at('c')]) await teacher('POST /activity/delete', { id })
  for (const { id } of [d.section, at('f').section]) await teacher('POST /assessmentSection/delete', { id })
  // The open question is one of those deleted elsewhere, so its words now exist only on this page.
  write('x')
  // The save before the selection finds out what is gone. The wanted d has vanished with its
  // section, while x is stored as a new question in front of b.
  await store.selectQuestion(d)
  expect(await outline()).toEqual(['xb'])
  expect(document.querySelector('.ov-notice')?.textContent).toBe(root.assessmentBuilder.restored)

  await store.selectQuestion(at('b'))
  await teacher('POST /activity/delete', { id: at('b').id })
  // Deleting what the school no longer has counts as done and leaves nothing unsaved.
  await store.deleteAssessmentItem(at('b'))
  expect([await outline(), store.isSaved]).toEqual([['x'], true])
})

test('an assessment that another window has deleted is there again with all its parts once somebody writes in it', async () => {
  const { server, teacher, store, at, write, outline, stored } = await open('ab', 'cd')
  const { id: assessmentId } = store.assessmentSchema
  const passage = await dataOf<Passage>(teacher, 'POST /passage/save', {
    assessmentId,
    title: 'Sea',
    passageText: 'Deep',
  })
  // One question in each section gets the passage, to show that it comes back wherever it was
  // used.
  for (const letter of ['b', 'd']) await store.changeQuestion(at(letter), { passage, passageId: passage.id })
  // The Drive knows the assessment under an id of its own, which moving it and loading it by that
  // entry need.
  const { id } = server.db.one<{ id: string }>('SELECT id FROM drive_entry WHERE object_id = ?', assessmentId)!
  const folder = await dataOf(teacher, 'POST /drive/createFolder', { name: 'Last year' })
  await dataOf(teacher, 'POST /drive/move', [{ id, categoryId: folder.id }])
  await store.loadAssessment(id)
  // The assessment goes with the folder that it lies in.
  await dataOf(teacher, 'POST /drive/delete', [{ id: folder.id }])
  write('x')
  await store.saveActivity()
  expect([await outline(), store.isSaved]).toEqual([['xb', 'cd'], true])
  // In the order x, b, c, d: the two that had the passage have its text again.
  expect(questionsOf(await stored()).map((question) => question.passage?.passageText)).toEqual([
    undefined,
    'Deep',
    undefined,
    'Deep',
  ])
  expect(document.querySelector('.ov-notice')?.textContent).toBe(root.core.restored)
})

test('an empty assessment that another window has deleted can still be saved, and get sections', async () => {
  const { teacher, store, stored } = await open()
  const made = await dataOf<Record<'id' | 'categoryObjectId', string>>(teacher, 'POST /assessment/saveProperties', {
    title: 'Quiz',
  })
  await store.loadAssessment(made.id)
  // Each of the three is tried as the first change after a deletion, so each has to bring the
  // assessment back by itself.
  for (const change of [
    () => store.saveAssessment(),
    () => store.addSection(),
    () => store.duplicateNode(store.sections[0]!),
  ]) {
    await dataOf(teacher, 'POST /drive/delete', [{ id: made.categoryObjectId }])
    await change()
  }
  // One section to begin with, one added and one copied make three; none was lost over the
  // deletions.
  expect((await stored()).assessmentSections).toHaveLength(3)
})

test('properties are pasted onto all that is ticked; a section is ticked with its last question', async () => {
  const { server, store, at, stored } = await open('a', 'bc')
  // The store itself serves as the state whose list of questions the selection reads.
  const selection = new Multiselection(store)
  selection.toggle(at('b'))
  expect(selection.has(at('b').section)).toBe(false)
  selection.toggle(at('c'))
  expect(selection.has(at('b').section)).toBe(true)
  await store.changeQuestion(at('a'), { tags: 'sea' })
  store.copyQuestionProperties(at('a'))
  server.wait(1000)
  await store.pasteQuestionProperties(selection.questions)
  for (const assessment of [store.assessmentSchema, await stored()])
    expect(questionsOf(assessment).map(({ tags }) => tags)).toEqual(['sea', 'sea', 'sea'])
  // Nobody else has changed them.
  await store.changeQuestion(at('b'), { tags: 'lake' })
  // Only b changes. Its paste must not be taken for a change from another window, or this save
  // would be refused.
  expect(questionsOf(await stored()).map(({ tags }) => tags)).toEqual(['sea', 'lake', 'sea'])
})

test('in a lesson only the section that is worked on is stored', async () => {
  const { teacher, store, stored } = await open()
  // Of the three cards, the two of type TEACHER become sections; S has none.
  const cards = [{ id: 'S' }, ...['one', 'two'].map((id) => ({ id, type: 'TEACHER' }))]
  await teacher('POST /lesson/saveLesson', { id: 'lesson', name: 'Angles', cards })
  await store.getLBA('lesson')
  await store.saveSectionProperties(store.sections[1]!, { title: 'Check' })
  // The page shows two sections, but the school has just the one whose title was changed, tied to
  // its card.
  expect(await stored()).toMatchObject({ title: 'Angles', assessmentSections: [{ cardId: 'two', title: 'Check' }] })
  await store.getLBA('lesson')
  // On loading again, the section that was never stored is offered afresh in its place before the
  // stored one.
  expect(store.sections.map(({ record }) => record.title)).toEqual(['Question Set 1', 'Check'])

  const other = new AssessmentBuilderStore()
  await other.getLBA('lesson')
  const { currentQuestion } = store
  const [first] = other.questionList
  // The id is set last, so that nothing in the sample can replace the question's own.
  other.updateQuestion(first!, { ...first!.questionData, ...SAMPLES.choice, id: first!.id })
  await other.saveActivity()
  await store.catchUp()
  // The question from the other window arrives in the first section without exchanging the one
  // that is open here.
  expect(store.sections.map(({ questionCount }) => questionCount)).toEqual([1, 0])
  expect(store.currentQuestion).toBe(currentQuestion)

  // The card that was left decides which section is open after loading.
  cardsLeft.set('lesson', 'two')
  await other.getLBA('lesson')
  expect(other.currentSection?.record.title).toBe('Check')
})

test('options that nobody filled in fall away on saving, while one that is written meanwhile stays', async () => {
  const { store, stored } = await open()
  const texts = async () => questionsOf(await stored())[0]!.activityOptions!.map(({ optionText }) => optionText)
  const writeOptions = (...options: string[]) => {
    const entry = store.currentQuestion!
    // Each text goes into the option that stands at its index, which keeps the option's id and
    // needs four options to be there.
    const activityOptions = options.map((optionText, index) => ({
      ...entry.record.activityOptions![index]!,
      ...{ optionText, correct: index === 0 },
    }))
    store.updateQuestion(entry, { ...entry.questionData, instructions: 'a', activityOptions })
  }
  writeOptions('57', '', '67', '')
  // The fourth option gets its text after the school has been sent it blank. Dropping by the state
  // that was sent would lose 77.
  intercept('activity/save', () => writeOptions('57', '', '67', '77'))
  await store.saveActivity()
  expect(await texts()).toEqual(['57', '67', '77'])
  // The blank second option is gone from the page as well, so page and school agree on three.
  expect(store.currentQuestion!.record.activityOptions).toHaveLength(3)
})
