/*
 * Tests item banks through the server's routes, its bus and, where needed, its database: saving,
 * searching, access, deletion, copying and editing side by side. Each test opens a server of its
 * own with the demo's data, so changes don't carry over. Several expected numbers, such as 40 and
 * 43, follow from the demo's banks and change with them.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import type { Passage, Question } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { BANK_MESSAGE } from '../../../contract/itemBanks.ts'
import { openBus, readCollaborationToken } from '../../bus/testBus.ts'
import { readFields } from '../../http/readFields.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { copyQuestions } from '../assessments/copyQuestions.ts'
import { listPassages } from '../assessments/passageRecords.ts'
import { dataOf } from '../assessments/testAssessments.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { actorFor } from '../drive/testDrive.ts'
import { addQuiz } from '../reports/pastWork.ts'
import { CRITERIA, findQuestions } from './findQuestions.ts'
import { demoBankIds, findItems } from './testBanks.ts'

interface Bank {
  objectId: string
  categoryObjectId: string
  name: string
  activityCount: number
}

/**
 * Returns the ids of both demo banks beside the signed-in teacher: `own` is hers, `shared` is her
 * colleague's.
 */
async function open() {
  const server = await startTestServer()
  return { server, teacher: await server.signIn('teacher'), ...demoBankIds(server.db) }
}

const saveBank = (ask: Ask, bank: object) => dataOf<Bank>(ask, 'POST /activityBank/', bank)
/**
 * Compares by plain text, so that markup in the instructions, such as a `<b>`, doesn't matter.
 */
const textsOf = (questions: Question[]) => questions.map(({ instructions }) => plainText(instructions))

test('a bank is made once in its folder, and read and changed by either id', async () => {
  const { server, teacher } = await open()
  const folder = server.db.one<{ id: string }>("SELECT id FROM drive_entry WHERE name = 'Science'")!
  // The spaces around the name are there to be trimmed; the entry is later expected as "Plants".
  const sent = { name: ' Plants ', tags: 'leaf', draftId: '_tmp1', parentCategoryObjectId: folder.id }
  const { objectId, categoryObjectId } = await saveBank(teacher, sent)
  // The same draft id leads the second request to the bank that the first one made, so it is
  // updated and not doubled.
  expect((await saveBank(teacher, sent)).objectId).toBe(objectId)
  expect(findEntry(server.db, categoryObjectId)).toMatchObject({ objectId, parentId: folder.id, name: 'Plants' })

  // Once by the entry's id and once by the bank's. Neither request sends `tags`, and "leaf" must
  // survive both.
  await saveBank(teacher, { id: categoryObjectId, name: 'Trees' })
  await saveBank(teacher, { id: objectId, name: 'Trees', description: 'Tall ones' })
  for (const id of [objectId, categoryObjectId]) {
    const bank = await dataOf(teacher, `GET /activityBank/${id}`)
    expect(bank).toMatchObject({ name: 'Trees', description: 'Tall ones', tags: 'leaf', activityCount: 0 })
  }
  // The colleague's shared bank is missing from the expected list because this route looks in the
  // caller's own drive.
  const all = await dataOf<Bank[]>(teacher, 'POST /activityBank/findUserActivityBanks', { sortDirection: 'DESC' })
  expect(all.map(({ name, activityCount }) => [name, activityCount])).toEqual([
    ['Trees', 0],
    ['Grade 5 questions', 40],
  ])
  expect(await dataOf(teacher, 'POST /activityBank/searchUserActivityBanks', { searchString: 'TREE' })).toHaveLength(1)

  // A name of nothing but spaces, a name of 51 characters and a description of 2,001 are each
  // refused.
  for (const wrong of [{ name: '  ' }, { name: 'x'.repeat(51) }, { name: 'x', description: 'x'.repeat(2001) }])
    expect((await teacher('POST /activityBank/', wrong)).status).toBe(400)
})

test('a question is found by its words behind a large picture that stands in the text itself', async () => {
  const { teacher } = await open()
  const { objectId: activityBankId } = await saveBank(teacher, { name: 'Plants' })
  // The picture's data adds more than 300,000 characters to the HTML in front of the words. The
  // search reads the stored plain text, which must still contain "leaf".
  const picture = `data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAoAAAAKCAYAAACNMs+9${'A'.repeat(300_000)}`
  const instructions = `<p><img src="${picture}"></p><p>Whose leaf is it?</p>`
  await dataOf(teacher, 'POST /activity/save', { activityBankId, activityType: QUESTION_TYPES.LONG_TEXT, instructions })
  expect(await findItems(teacher, { itemBankIds: [activityBankId], searchString: 'leaf' })).toHaveLength(1)
})

test('questions are found by words and filters, the newest first', async () => {
  const { teacher, own, shared } = await open()
  // The bank's own subject and grade level stand in for questions that name none, which the cases
  // for "art" and "g6" rely on.
  const { objectId: activityBankId } = await saveBank(teacher, {
    name: 'Mixed',
    subject: { id: 'art' },
    gradeLevels: [{ id: 'g6' }],
  })
  const passage = await dataOf(teacher, 'POST /passage/save', { activityBankId, title: 'Sale' })
  const questions = {
    'Take 5% off': { tags: 'Money,sale', passageId: passage.id, gradeLevels: [{ id: 'g5' }] },
    'Take 5 <b>ÄPFEL</b>': { tags: 'fruit', subject: { id: 'maths' }, gradeLevels: [{ id: 'g6' }] },
    'Name a coin': { tags: 'money', subject: { id: 'maths' }, learningStandardItems: [{ id: 's1' }] },
  }
  // Saved one after the other, so that the order of creation is certain: the coin is the newest
  // and the sale the oldest.
  for (const [instructions, filed] of Object.entries(questions)) {
    const activityType = QUESTION_TYPES.LONG_TEXT
    await dataOf(teacher, 'POST /activity/save', { activityBankId, activityType, instructions, ...filed })
  }
  const [sale, apples, coin] = ['Take 5% off', 'Take 5 ÄPFEL', 'Name a coin']
  // Each case gives the criteria and the texts expected, in order. Pages count from 0, so page 1
  // of size 2 holds just the third question. "5%" must be taken literally, and "<b>" finds nothing
  // because markup isn't searched. "art" finds the sale alone, the one question without a subject
  // of its own, and "g6" finds the coin through the bank.
  const cases: [object, string[]][] = [
    [{}, [coin, apples, sale]],
    [{ pageSize: 2, pageNumber: 1 }, [sale]],
    [{ searchString: '5%' }, [sale]],
    [{ searchString: 'äpfel take' }, [apples]],
    [{ searchString: '<b>' }, []],
    [{ searchString: 'MONEY' }, [coin, sale]],
    [{ tags: ['mon'] }, []],
    [{ tags: ['money', 'fruit'], subjectId: 'maths' }, [coin, apples]],
    [{ gradeLevelIds: ['g5', 'g6'], searchString: 'off' }, [sale]],
    [{ gradeLevelIds: ['g6'] }, [coin, apples]],
    [{ subjectId: 'art' }, [sale]],
    [{ standardIds: ['s1'] }, [coin]],
    [{ passageIds: [passage.id] }, [sale]],
    [{ languageIds: ['any'] }, []],
  ]
  // The criteria serve as the message, so that a failure tells which case it was.
  for (const [criteria, found] of cases)
    expect(
      textsOf(await findItems(teacher, { itemBankIds: [activityBankId], ...criteria })),
      JSON.stringify(criteria),
    ).toEqual(found)

  // The 40 questions of the demo bank and the three saved above. They fit on one page because
  // `findItems` asks for 100.
  expect(await findItems(teacher)).toHaveLength(43)
  expect((await findItems(teacher, { includedAssessments: true })).length).toBeGreaterThan(43)
  // Listing the shared folders and naming the shared bank must give the same questions: a named
  // bank is found wherever it lies.
  const inShared = await findItems(teacher, { searchSourceType: 'SHARED_CATEGORY' })
  expect(inShared).toEqual(await findItems(teacher, { itemBankIds: [shared] }))
  expect(inShared[0]).toMatchObject({ activityBankName: 'Shapes and angles', lastUpdatedOn: expect.any(Number) })
  // The demo bank has to contain each question type at least once.
  const types = new Set((await findItems(teacher, { itemBankIds: [own] })).map(({ activityType }) => activityType?.id))
  expect(types.size).toBe(Object.keys(QUESTION_TYPES).length)
})

test('a search through many questions lets other work through', async () => {
  const { server } = await open()
  const actor = actorFor(server.db, 'teacher')
  // With 450 questions the search needs at least five batches, and so at least four pauses.
  addQuiz(actor, 'Long', Array(450).fill(SAMPLES.choice))
  let isDone = false
  const criteria = readFields(CRITERIA, { searchString: 'a', includedAssessments: true })
  // The search is started without being awaited, so that the loop below can run beside it and
  // `isDone` ends that loop.
  const search = Promise.resolve(findQuestions(actor, criteria)).finally(() => {
    isDone = true
  })
  let turns = 0
  // Each round waits for one turn of the event loop. A search that never paused would leave the
  // loop hardly any rounds to count.
  for (; !isDone; turns++) await setImmediate()
  // No page size was sent, so the default page of 20 comes back although far more questions were
  // searched.
  expect((await search).envelope.data).toHaveLength(20)
  expect(turns).toBeGreaterThan(3)
})

test('a student and a teacher without a share get neither the bank nor its questions', async () => {
  const { server, own } = await open()
  for (const login of ['student1', 'teacher2'] as const) {
    const ask = await server.signIn(login)
    // Reading, changing and deleting the bank and listing its passages are each refused with 403.
    const answers = [
      await ask(`GET /activityBank/${own}`),
      await ask('POST /activityBank/', { id: own, name: 'Mine' }),
      await ask('POST /activityBank/delete', { id: own }),
      await ask(`GET /passage?activityBankId=${own}`),
    ]
    expect(answers.map(({ status }) => status)).toEqual([403, 403, 403, 403])
    // The search doesn't name the bank as forbidden but leaves it out; `?? []` also accepts an
    // answer without data.
    expect((await findItems(ask, { itemBankIds: [own] })) ?? []).toEqual([])
  }
})

test('a deleted bank takes its questions and passages along, and an earlier copy keeps its own', async () => {
  const { server, teacher, own } = await open()
  const before = await findItems(teacher, { itemBankIds: [own] })
  // The copy has to be made before the deletion, to show that it doesn't lean on the original's
  // rows.
  const { objectId } = copyEntry(actorFor(server.db, 'teacher'), findEntry(server.db, own)!)
  await dataOf(teacher, 'POST /activityBank/delete', { id: own })

  // Looks in the tables themselves, since the routes no longer lead to rows of a deleted bank.
  for (const table of ['question', 'passage'])
    expect(server.db.one(`SELECT 1 FROM ${table} WHERE bank_id = ?`, own)).toBeUndefined()
  const copies = await findItems(teacher, { itemBankIds: [objectId] })
  expect(textsOf(copies)).toEqual(textsOf(before))
  const [passage] = await dataOf<Passage[]>(teacher, `GET /passage?activityBankId=${objectId}`)
  // The three questions about bees must point to the passage of the copy, which has an id of its
  // own.
  expect(copies.filter(({ passageId }) => passageId === passage?.id)).toHaveLength(3)
})

test('a bank whose questions have a thousand texts is copied without holding anybody up', {
  timeout: 20_000,
}, async () => {
  // The time limit above covers the whole test, with both the filling of the bank and the copying.
  const { server, own } = await open()
  const actor = actorFor(server.db, 'teacher')
  const entry = findEntry(server.db, own)!
  const passageText = 'word '.repeat(800)
  // Titles repeat after 1,000, so the 2,000 questions use 1,000 different passages, each of them
  // twice and 4,000 characters long.
  const questions = Array.from({ length: 2000 }, (_, at) => ({
    ...SAMPLES.essay,
    passage: { id: '', title: `${at % 1000}`, passageText },
  }))
  copyQuestions(actor, questions, { entry, activityBankId: own })
  const { objectId } = copyEntry(actor, entry)
  const count = (id: string) => listPassages(server.db, { activityBankId: id }).length
  // Compared with the original and not with 1,000, because the demo bank already had a passage of
  // its own.
  expect(count(objectId)).toBe(count(own))
})

test('an entry is held by the editor who chose it first, until she moves on or goes', async () => {
  const { server, shared, own } = await open()
  // Opens one connection to a bank's address for a login. `held` gives the latest list that this
  // connection heard, or undefined if it heard none.
  const attend = async (login: 'teacher' | 'teacher2', bankId: string) => {
    const collaborationToken = await readCollaborationToken(await server.signIn(login))
    const { bus, heard, listen } = await openBus(server, { collaborationToken })
    const address = `/item-bank/${bankId}`
    listen(address)
    // Waits for the bus to confirm, so that the choices of several editors follow in a known
    // order.
    const choose = async (itemId: string) => {
      bus.send(address, { type: BANK_MESSAGE.SELECT, data: { itemId } })
      await bus.confirm()
    }
    return { bus, choose, held: () => heard.at(-1)?.body.data }
  }
  const [maya, ravi] = [await attend('teacher', shared), await attend('teacher2', shared)]
  await maya.choose('one')
  await ravi.choose('one')
  // A second connection of the same teacher. Her own hold on "one" isn't shown to her there, hence
  // the empty list, while Ravi still sees her name.
  const phone = await attend('teacher', shared)
  await phone.choose('two')
  await phone.choose('one')
  expect([ravi.held(), phone.held()]).toEqual([[{ itemId: 'one', name: 'Maya Lindqvist' }], []])
  phone.bus.close()
  // Leaving "one" passes it to Ravi, who had chosen it in the meantime. When Maya comes back to
  // it, she finds him holding it.
  await maya.choose('two')
  await maya.choose('one')
  expect(maya.held()).toEqual([{ itemId: 'one', name: 'Ravi Moreau' }])
  ravi.bus.close()
  // Closing a connection isn't confirmed like a choice, so the test waits until the news arrives.
  await vi.waitFor(() => expect(maya.held()).toEqual([]))

  const [owner, stranger] = [await attend('teacher', own), await attend('teacher2', own)]
  await stranger.choose('one')
  await owner.choose('two')
  // The teacher without access hears nothing at all, and his choice doesn't reach the owner's
  // list.
  expect([owner.held(), stranger.held()]).toEqual([[], undefined])
})

test('whoever pastes properties into a question is named to the colleague who has it open', async () => {
  const { server, teacher, shared } = await open()
  const colleague = await server.signIn('teacher2')
  const [question] = await findItems(colleague, { itemBankIds: [shared] })
  // Gives back the raw answer, because the last save is meant to end in a 409.
  const save = (sent: unknown) => colleague('POST /activity/save', sent)
  server.wait(1)
  const { data: loaded } = await save(question)
  server.wait(1)
  const { id } = question!
  // The question is both source and target. The paste still counts as a change by the teacher, so
  // the colleague's `loaded` version is out of date and saving it again is refused with her name.
  await dataOf(teacher, 'POST /activity/pasteQuestionProperties', { originalId: id, updateIds: [id] })
  expect(await save(loaded)).toMatchObject({ status: 409, data: { lastUpdatedBy: 'Maya Lindqvist' } })
})
