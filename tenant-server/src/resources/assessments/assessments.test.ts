/*
 * Tests the requests for assessments, sections, questions and passages on a test server, along
 * with copying and removing them in the drive. Each test calls start for a server, two signed-in
 * members of staff and a way to share an entry. Small assessments are written as strings, one for
 * each section with a letter for each question, and outlineOf reads them back in the same form, so
 * that 'abc', 'de' stands for two sections with five questions. Other tests use the demo, which
 * also has passages and options.
 */
import { expect, test } from 'vitest'
import type { Passage, Question } from '#assessment/model/Question.ts'
import { QUESTION_LEVELS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { validateQuestion } from '#question-types/rules/validateQuestion.ts'
import { root } from '#strings/root.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { RoutePath } from '../../http/resource.ts'
import { startTestServer } from '../../testServer.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { actorFor } from '../drive/testDrive.ts'
import { loadLesson } from '../lessons/testLessons.ts'
import {
  dataOf,
  demoAssessmentId,
  loadAssessment,
  makeAssessment,
  outlineOf,
  questionsOf,
  saveQuestion,
} from './testAssessments.ts'

type Copies = { activities: Question[] }

async function start() {
  const server = await startTestServer()
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  // Changes the drive entry directly, as the teacher and without a request. Flags such as
  // protected are added to the sharing.
  const share = (id: string, flags: object = {}) =>
    updateEntry(actorFor(server.db, 'teacher'), findEntry(server.db, id)!, { sharing: 'EVERYONE', ...flags })
  return { server, db: server.db, teacher, colleague, share }
}

/**
 * Gathers the ids of a question, its options and, going down, its parts. A question q with option
 * o and a part p that has option r gives q, o, p, r.
 */
const idsOf = (question: Question): string[] => [
  question.id,
  ...(question.activityOptions ?? []).map(({ id }) => id),
  ...(question.activities ?? []).flatMap(idsOf),
]

test('saves change only what was sent, and a repeated first save makes nothing twice', async () => {
  const { db, teacher } = await start()
  // The draftId stands in for an id the client doesn't have yet. It is how the server can tell a
  // repeated first save from a second assessment.
  const first = { title: 'Angles', tags: 'shape', allowedTime: 20, showFeedback: '', draftId: '_tmp1' }
  const { id } = await dataOf(teacher, 'POST /assessment/saveProperties', first)
  expect(await dataOf(teacher, 'POST /assessment/saveProperties', first)).toMatchObject({ id })
  const section = { assessmentId: id, title: 'One', leveled: true, draftId: '_tmp2' }
  const { id: sectionId } = await dataOf(teacher, 'POST /assessmentSection/saveProperties', section)
  // Sent twice with the same draftId. The expected result below has one section, so a second one
  // would fail the test.
  await teacher('POST /assessmentSection/saveProperties', section)
  await saveQuestion(teacher, sectionId, 'a', { draftId: '_tmp3' })
  // The same draft with another text replaces the question, which is why the count stays 1 and the
  // text is 'b'.
  await saveQuestion(teacher, sectionId, 'b', { draftId: '_tmp3' })

  await teacher('POST /assessment/saveProperty', { id, title: 'Angles', property: 'title', value: 'Triangles' })
  await teacher('POST /assessmentSection/saveProperty', { id: sectionId, property: 'title', value: 'First' })
  // Tags and time were sent only at first and must survive the change of title. scored was never
  // sent, so true is what an assessment has by default.
  expect(await loadAssessment(teacher, id)).toMatchObject({
    ...{ id, title: 'Triangles', tags: 'shape', allowedTime: 20, scored: true, questionCount: 1 },
    assessmentSections: [{ title: 'First', leveled: true, activities: [{ instructions: 'b' }] }],
  })
  // The drive entry has to take on the new name as well.
  expect(findEntry(db, id)).toMatchObject({ name: 'Triangles', objectType: 'ASSESSMENT' })

  await dataOf(teacher, 'POST /drive/delete', [{ id: findEntry(db, id)!.id }])
  // Once the assessment is deleted, its draftId must not lead back to it. The new one is called
  // 'Angles' as sent, not 'Triangles' like the deleted one.
  const { id: another } = await dataOf(teacher, 'POST /assessment/saveProperties', first)
  expect(await loadAssessment(teacher, another)).toMatchObject({ title: 'Angles' })
})

test('a question keeps its ids, formulas and blanks over saves, and loses what could run', async () => {
  const { teacher } = await start()
  const [section] = (await makeAssessment(teacher, '')).assessmentSections
  const formula = '<span class="mathquill-embedded-latex">x^2</span>'
  // The sample's own id is left out, so that the question is saved as a new one.
  const { id: _, ...blanks } = SAMPLES.dropdownBlanks
  const instructions = `${blanks.instructions}${formula}`
  const saved = await saveQuestion(teacher, section!.id, '', {
    ...blanks,
    instructions: `${instructions}<script>alert(1)</script>`,
    categoryObjectId: 'entry',
    correctAnswer: 'R&D',
    activities: blanks.activities?.map((slot) => ({ ...slot, id: '_tmp1' })),
  })
  // The script must be gone while the formula's markup stays, and the ampersand in the answer must
  // come back as typed instead of escaped.
  expect(saved).toMatchObject({ instructions, correctAnswer: 'R&D', maxScore: 2 })
  expect(saved).not.toHaveProperty('categoryObjectId')
  // Every part was sent with the same '_tmp1'. Ten different ids show that question, parts and
  // options each got one of their own.
  expect(new Set(idsOf(saved)).size).toBe(10)
  expect(idsOf(saved).join()).not.toContain('_tmp')
  // Saving again exactly what the server returned must not give out new ids.
  expect(idsOf(await dataOf<Question>(teacher, 'POST /activity/save', saved))).toEqual(idsOf(saved))
})

test('the order has no gaps, whatever is inserted, copied, moved or deleted', async () => {
  const { teacher } = await start()
  const made = await makeAssessment(teacher, 'abc', 'de')
  const [one, two] = made.assessmentSections.map(({ id }) => id)
  const [a, b, c, d] = questionsOf(made).map(({ id }) => id)
  const outline = async () => outlineOf(await loadAssessment(teacher, made.id))

  // Traced from abc and de: x at position 1 gives axbc, and y at 99 goes to the end as dey. The
  // copy of d lands beside it as ddey, and deleting a leaves xbc.
  await saveQuestion(teacher, one!, 'x', { sortSeq: 1 })
  await saveQuestion(teacher, two!, 'y', { sortSeq: 99 })
  await teacher('POST /activity/clone', { id: d })
  await teacher('POST /activity/delete', { id: a })
  expect(await outline()).toEqual(['xbc', 'ddey'])

  // The first two entries name no stored question and must be passed over. b and c are sent in
  // reverse, yet land at 1 and 2 of ddey, which makes dbcdey and leaves x alone in its section.
  await teacher('POST /activity/updateActivityOrdering', [
    { id: '_tmp7', sortSeq: 0, assessmentSectionId: two },
    { id: '', sortSeq: 0 },
    { id: c, sortSeq: 2, assessmentSectionId: two, levelId: QUESTION_LEVELS[1].id },
    { id: b, sortSeq: 1, assessmentSectionId: two, levelId: null },
  ])
  // The copy of the first section stands right behind it, hence x twice.
  const copy = await dataOf(teacher, 'POST /assessmentSection/clone', { id: one })
  expect(await outline()).toEqual(['x', 'x', 'dbcdey'])
  // The second section moves to the front and the copied one goes. What remains are six questions
  // numbered 0 to 5 and one numbered 0, without gaps.
  await teacher('POST /assessmentSection/updateSectionOrdering', [{ id: two, sortSeq: 0 }])
  await teacher('POST /assessmentSection/delete', copy)
  const { assessmentSections } = await loadAssessment(teacher, made.id)
  expect(assessmentSections.map(({ activities }) => activities.map(({ sortSeq }) => sortSeq).join(''))).toEqual([
    '012345',
    '0',
  ])
  // The level was set by the ordering request, through levelId, and not by a save of the question.
  expect(assessmentSections[0]?.activities[2]).toMatchObject({ id: c, level: { name: '2' } })
})

test('no request moves a question or a passage into another assessment', async () => {
  const { db, teacher } = await start()
  const [made, demo] = [await makeAssessment(teacher, 'a'), await loadAssessment(teacher, demoAssessmentId(db))]
  const [[question], [foreign]] = [questionsOf(made), questionsOf(demo)]
  // Takes the teacher's own question and aims it at a section of the demo. The teacher can change
  // both assessments, so what is refused is the move itself.
  const moved = { ...question, assessmentSectionId: foreign?.assessmentSectionId }
  expect(await teacher('POST /activity/updateActivityOrdering', [moved])).toMatchObject({ status: 403 })
  expect(await teacher('POST /activity/save', moved)).toMatchObject({ status: 403 })
  // A passage from elsewhere is treated differently from a section: the save succeeds, but the
  // passage is left off.
  const saved = await dataOf<Question>(teacher, 'POST /activity/save', { ...question, passageId: foreign?.passageId })
  expect(saved.passage).toBeUndefined()
  expect(outlineOf(await loadAssessment(teacher, made.id))).toEqual(['a'])
})

test('the questions of the demo are finished', async () => {
  Object.assign(lang, root)
  const { db, teacher } = await start()
  // validateQuestion returns a list for each question. Joined together they must be empty, so a
  // failure shows what is still to be done.
  expect(questionsOf(await loadAssessment(teacher, demoAssessmentId(db))).flatMap(validateQuestion)).toEqual([])
})

test('answers are for staff with a share; changing needs more', async () => {
  const { server, db, teacher, colleague, share } = await start()
  const demo = await loadAssessment(teacher, demoAssessmentId(db))
  // The first question of the demo has a passage, which the passage requests below need.
  const [{ id, passageId, assessmentSectionId }] = questionsOf(demo) as [Question]
  // These need no more than a share.
  const reading: [RoutePath, object?][] = [
    ['POST /assessment/fullyLoaded', { id: demo.id }],
    ['POST /assessment/fullyLoadedActivity', { assessmentId: demo.id, id }],
    ['POST /activity/fullyLoaded', { id }],
    ['POST /activity/findBySource', { sourceId: demo.id, sourceType: 'ASSESSMENT' }],
    [`GET /passage?assessmentId=${demo.id}`],
    [`GET /passage/${passageId}`],
  ]
  // These need more than a share. Some of them delete, but since each one has to be refused, the
  // demo stays whole for the requests that follow.
  const writing: [RoutePath, object?][] = [
    ['POST /assessment/saveProperties', { id: demo.id, title: 'Mine' }],
    ['POST /assessmentSection/saveProperties', { assessmentId: demo.id }],
    ['POST /assessmentSection/delete', { id: assessmentSectionId }],
    ['POST /assessmentSection/updateSectionOrdering', [{ id: assessmentSectionId, sortSeq: 1 }]],
    ['POST /activity/save', { id }],
    ['POST /activity/save', { assessmentSectionId }],
    ['POST /activity/clone', { id }],
    ['POST /activity/delete', { id }],
    ['POST /activity/updateActivityOrdering', [{ id, sortSeq: 1 }]],
    ['POST /activity/cloneAndSave', { activityIds: [id], assessmentSectionId }],
    ['POST /activity/pasteQuestionProperties', { originalId: id, updateIds: [id] }],
    ['POST /passage/save', { id: passageId }],
    ['POST /passage/delete', { passageId }],
  ]
  // Sends all requests and keeps each status once. A result of [403] therefore means that not one
  // of them got through.
  const statuses = async (ask: typeof teacher, requests: typeof reading) => [
    ...new Set(await Promise.all(requests.map(async ([path, body]) => (await ask(path, body)).status))),
  ]
  expect(await statuses(colleague, [...reading, ...writing])).toEqual([403])
  share(demo.id)
  // The same requests as before the share: those that read now succeed, while those that write are
  // still refused.
  expect(await statuses(colleague, reading)).toEqual([200])
  expect(await statuses(colleague, writing)).toEqual([403])
  // The demo is shared with everyone by now, and still a student gets neither the questions nor
  // their answers.
  expect(await statuses(await server.signIn('student1'), [...reading, ...writing])).toEqual([403])
})

test('a passage that was written at one question is neither undone nor deleted by who has opened it at another', async () => {
  const { server, db, teacher } = await start()
  const read = async () => questionsOf(await loadAssessment(teacher, demoAssessmentId(db))).find((one) => one.passage)!
  const { passage } = await read()
  // The date as the page first saw it, which plays the part of the other question's page, opened
  // before the change.
  const { lastUpdatedOn } = passage!
  // Lets a second pass on the server, so that the save below gets a later date than the one held
  // here.
  server.wait(1000)
  await dataOf(teacher, 'POST /passage/save', { ...passage, passageText: '<p>Whales sing.</p>' })
  const remove = (date?: number) => teacher('POST /passage/delete', { passageId: passage!.id, lastUpdatedOn: date })
  // This still has the old date, so it must not overwrite the new text.
  expect(await teacher('POST /passage/save', passage)).toMatchObject({ status: 409 })
  expect(await remove(lastUpdatedOn)).toMatchObject({ status: 409, errorMsgKeys: [MESSAGE_KEYS.changedSince] })
  // With the date read after the change, the same deletion goes through.
  expect(await remove((await read()).passage?.lastUpdatedOn)).toMatchObject({ status: 200 })
})

test('imported questions are copies of their own, in order, and bring their passage once', async () => {
  const { db, teacher } = await start()
  const demo = await loadAssessment(teacher, demoAssessmentId(db))
  const made = await makeAssessment(teacher, 'a')
  const assessmentSectionId = made.assessmentSections[0]?.id
  // The first three questions, and one with parts of its own, so that nested ids are covered as
  // well.
  const originals = [...questionsOf(demo).slice(0, 3), questionsOf(demo).find((one) => one.activities?.length)!]
  const activityIds = originals.map(({ id }) => id)
  // An id that no longer exists must not stop the import. The others arrive in the order in which
  // they were asked for.
  const { activities } = await dataOf<Copies>(teacher, 'POST /activity/cloneAndSave', {
    activityIds: ['deleted meanwhile', ...activityIds],
    assessmentSectionId,
  })
  expect(activities.map(({ instructions }) => instructions)).toEqual(originals.map(({ instructions }) => instructions))
  // Looks for any id, down to options and parts, that a copy has in common with an original.
  expect(activities.flatMap(idsOf).filter((id) => originals.flatMap(idsOf).includes(id))).toEqual([])
  const passages = await dataOf<Passage[]>(teacher, `GET /passage?assessmentId=${made.id}`)
  // The expected list has one entry, so a passage copied once for each question would fail here.
  expect(passages).toMatchObject([activities[2]!.passage!])

  // Deleting the copied passage has to clear it from the questions that used it, and must leave
  // the demo exactly as it was.
  await teacher('POST /passage/delete', { passageId: passages[0]?.id })
  expect(questionsOf(await loadAssessment(teacher, made.id)).filter(({ passageId }) => passageId)).toEqual([])
  expect(await loadAssessment(teacher, demo.id)).toEqual(demo)

  const source = await makeAssessment(teacher, 'xy', 'z')
  const draw = async (count: number) => {
    const body = { sourceId: source.id, sourceType: 'ASSESSMENT', assessmentSectionId, count }
    const drawn = await dataOf<Copies>(teacher, 'POST /activity/importRandomByCriteria', body)
    return drawn.activities.map(({ instructions }) => instructions).join('')
  }
  // Two of the three questions are drawn, and they come in the order of their source whichever
  // they are.
  const first = await draw(2)
  expect(first).toMatch(/^(xy|xz|yz)$/)
  // Saves each copy with another score. The next draw must still know which questions were taken,
  // even though the copies have been changed since.
  for (const copy of questionsOf(await loadAssessment(teacher, made.id)))
    await dataOf(teacher, 'POST /activity/save', { ...copy, score: 5 })
  // If xz was drawn first, y is missing, and the second draw has to begin with y. Only then may
  // one that was used already fill the second position.
  const missing = [...'xyz'].filter((letter) => !first.includes(letter)).join('')
  expect(await draw(2)).toMatch(new RegExp(`^${missing}[xyz]$`))
  // Asking for more than the source has gives each question once, not five with repeats.
  expect(await draw(5)).toBe('xyz')
})

test('of a copy from a protected source only level and feedback change', async () => {
  const { db, teacher, colleague, share } = await start()
  const [original] = questionsOf(await loadAssessment(teacher, demoAssessmentId(db)))
  // Shared for everyone, but protected: the colleague may import from it, and the copy stays bound
  // to that.
  share(demoAssessmentId(db), { protected: true })
  const assessmentSectionId = (await makeAssessment(colleague, '')).assessmentSections[0]?.id
  const body = { activityIds: [original?.id], assessmentSectionId }
  const [copy] = (await dataOf<Copies>(colleague, 'POST /activity/cloneAndSave', body)).activities as [Question]
  // Tries to change everything at once: the protection, the text, the passage and which options
  // are correct, along with level and feedback.
  const saved = await dataOf<Question>(colleague, 'POST /activity/save', {
    ...copy,
    ...{ isProtected: false, instructions: 'Mine', passage: null, passageId: null, level: QUESTION_LEVELS[2] },
    activityOptions: copy.activityOptions?.map((option) => ({ ...option, correct: true, feedback: 'Think' })),
  })
  // The request succeeds, but only the level and the feedback are taken over. The rest must equal
  // the copy as it was before.
  expect(saved).toMatchObject({
    ...{ isProtected: true, instructions: copy.instructions, passageId: copy.passageId, level: { name: '3' } },
    activityOptions: copy.activityOptions?.map((option) => ({ ...option, feedback: 'Think' })),
  })
  // The passage that came along can't be rewritten either, and a copy of the copy is still
  // protected.
  expect(await colleague('POST /passage/save', { id: copy.passageId, title: 'Mine' })).toMatchObject({ status: 403 })
  expect(await dataOf(colleague, 'POST /activity/clone', copy)).toMatchObject({ isProtected: true })
})

test('pasting takes the classification and nothing else', async () => {
  const { teacher } = await start()
  const [a, b] = questionsOf(await makeAssessment(teacher, 'ab'))
  const taxonomyCategories = [{ taxonomyId: 't', taxonomyCategoryId: 'c' }]
  // The score is there to show what pasting must leave alone. The level is sent under
  // educationLevels, while gradeLevels is empty.
  const filed = { tags: 'x,y', educationLevels: [{ id: 'g' }], gradeLevels: [], score: 5 }
  await teacher('POST /activity/save', {
    ...a,
    ...filed,
    taxonomyCategories: [...taxonomyCategories, { taxonomyId: 'u' }],
  })
  // Question b keeps its own text and its score of 1. The level sent as educationLevels arrives as
  // gradeLevels, and the taxonomy without a category is gone.
  expect(
    await dataOf(teacher, 'POST /activity/pasteQuestionProperties', { originalId: a?.id, updateIds: [b?.id] }),
  ).toMatchObject([
    { id: b?.id, instructions: 'b', score: 1, tags: 'x,y', gradeLevels: [{ id: 'g' }], taxonomyCategories },
  ])
})

test('a copy in the drive is deep, and outlives the original', async () => {
  const { db, teacher } = await start()
  const actor = actorFor(db, 'teacher')
  const original = await loadAssessment(teacher, demoAssessmentId(db))
  const entry = findEntry(db, original.id)!
  const { objectId } = copyEntry(actor, entry)
  // The demo's course would keep what it links.
  db.run('DELETE FROM drive_entry WHERE link_to = ?', entry.id)
  // The original goes before the copy is read, so anything the two still shared would be missing
  // below.
  removeEntry(actor, entry)
  const copy = await loadAssessment(teacher, objectId)
  expect(outlineOf(copy)).toEqual(outlineOf(original))
  // The passage must belong to the copy's own assessment, not to the one that was removed.
  expect(questionsOf(copy)[0]?.passage).toMatchObject({ title: 'Giants of the sea', assessmentId: objectId })
  // Removing the entry has to take the original's questions and passages with it.
  expect(db.all('SELECT 1 FROM question WHERE id = ?', questionsOf(original)[0]!.id)).toEqual([])
  expect(db.all('SELECT 1 FROM passage WHERE assessment_id = ?', original.id)).toEqual([])
})

test('a lesson has one assessment and a card one section, which go along with their copies', async () => {
  const { db, teacher, colleague } = await start()
  const cards = [{ id: 'S' }, ...['one', 'two'].map((id) => ({ id, type: 'TEACHER' }))]
  await teacher('POST /lesson/saveLesson', { id: 'lesson', name: 'Angles', cards })
  // The lesson belongs to the teacher, so a colleague can't attach an assessment to it.
  expect(await colleague('POST /assessment/saveProperties', { lessonId: 'lesson' })).toMatchObject({ status: 403 })
  const { id } = await dataOf(teacher, 'POST /assessment/saveProperties', { lessonId: 'lesson' })
  // The lesson takes the place of a draftId here: a second save finds the assessment it already
  // has.
  expect(await dataOf(teacher, 'POST /assessment/saveProperties', { lessonId: 'lesson' })).toMatchObject({ id })
  const sectionOf = (cardId: string) =>
    dataOf(teacher, 'POST /assessmentSection/saveProperties', { assessmentId: id, cardId })
  // The section for the second card is made first. The outline below is still a, b, which shows
  // that sections follow the order of the cards and not that of their making.
  const [two, one] = [await sectionOf('two'), await sectionOf('one')]
  expect((await sectionOf('two')).id).toBe(two.id)
  await saveQuestion(teacher, two.id, 'b')
  await saveQuestion(teacher, one.id, 'a')
  // Renames only the assessment. The lesson's entry must still be called 'Angles' further down.
  await teacher('POST /assessment/saveProperties', { id, title: 'Check' })

  const outline = async ({ assessment, cards }: Lesson) => {
    const whole = await loadAssessment(teacher, assessment!.id)
    const linked = cards.flatMap((card) => card.assessmentSection?.id ?? [])
    // The cards' links and the assessment's sections must name the same ids in the same order; the
    // outline alone wouldn't show a wrong link.
    expect(whole.assessmentSections.map((section) => section.id)).toEqual(linked)
    return outlineOf(whole)
  }
  expect(await outline(await loadLesson(teacher))).toEqual(['a', 'b'])
  expect(findEntry(db, 'lesson')).toMatchObject({ name: 'Angles', hasAssessment: true })

  const { objectId } = copyEntry(actorFor(db, 'teacher'), findEntry(db, 'lesson')!)
  // The copied lesson has a and b. Card one is added with its assessment and brings a second a,
  // while card two comes without and adds nothing, hence a, b, a.
  await teacher('POST /card/copyToLesson', { cardId: 'one', lessonId: objectId, copyAssessment: true })
  await teacher('POST /card/copyToLesson', { cardId: 'two', lessonId: objectId })
  removeEntry(actorFor(db, 'teacher'), findEntry(db, 'lesson')!)
  expect(await outline(await loadLesson(teacher, objectId))).toEqual(['a', 'b', 'a'])
  // The lesson's assessment must go when the lesson is removed.
  expect(db.all('SELECT 1 FROM assessment WHERE id = ?', id)).toEqual([])
})
