// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { withBlankSpans } from '#question-types/rules/blanks.ts'
import { fitToType } from '#question-types/rules/fitToType.ts'
import { grade } from '#question-types/rules/grade.ts'
import { keyOptions } from '#question-types/rules/keyOptions.ts'
import { maxPoints } from '#question-types/rules/maxPoints.ts'
import { changeOption, mapOptions, markOnly, optionsOf } from '#question-types/rules/options.ts'
import { mapRows, rowsOf } from '#question-types/rules/rows.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { root } from '#strings/root.ts'
import { dataOf, makeAssessment } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { findEntry } from '#tenant-server/src/resources/drive/core/findEntry.ts'
import { removeEntry } from '#tenant-server/src/resources/drive/core/removeEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { countBankQuestions } from '#tenant-server/src/resources/itemBanks/records.ts'
import { demoBankIds } from '#tenant-server/src/resources/itemBanks/testBanks.ts'
import type { Question } from '../../model/Question.ts'
import { editRow } from '../answers/slotEdits.ts'
import { openQuestion } from '../detail/editedQuestion.ts'
import { ItemBankManager, isQuestion } from './ItemBankManager.ts'

// Fills the shared `lang` object in place, so the modules that import it show the root texts and
// the notices can be compared with `root`.
Object.assign(lang, root)

/**
 * Opens a demo bank through the manager. `teacher` talks to the server directly, past the manager,
 * so a test can act as another window or look at what is really stored. The bank starts with 40
 * questions, from which the totals of 39 and 41 below are counted.
 */
async function open() {
  const { server, signIn } = await openTestPage()
  await signIn()
  const teacher = await server.signIn('teacher')
  const { own } = demoBankIds(server.db)
  const manager = new ItemBankManager({ entityId: own })
  await manager.open()
  vi.spyOn(console, 'warn').mockReturnValue()
  onTestFinished(clearNotices)
  return {
    ...{ server, teacher, own, manager },
    // Searches only the rows that are loaded so far. The `!` covers up that it gives undefined
    // where nothing matches, and the test of `catchUp` relies on that to see that a row is gone.
    listed: (text: string) => manager.activityPage.data.find(({ instructions }) => instructions?.includes(text))!,
    stored: (id: string) => dataOf<Question>(teacher, 'POST /activity/fullyLoaded', { id }),
    // Goes through `edit`, as a form would: it changes the entry on the stage and saves nothing.
    write: (instructions: string) => manager.edit((question: Question) => ({ ...question, instructions })),
  }
}

/**
 * Gives the texts as an array, so a comparison also catches a notice that is shown twice.
 */
const notices = () => [...document.querySelectorAll('.ov-notice')].map(({ textContent }) => textContent)

test('what was typed a moment ago is saved before another question is chosen', async () => {
  const { manager, listed, stored, write } = await open()
  const first = listed('smallest')
  await manager.fetchItem(first)
  write('<p>The least?</p>')
  // Stands for typing that is held back and hasn't reached `editingItem` yet. `fetchItem` has to
  // flush it through `saveAll` before it shows the next question, or the '1/9' would be dropped by
  // `show`.
  manager.waiting.wait('A', () =>
    manager.edit((question: Question) => changeOption(question, 0, { optionText: '1/9' })),
  )
  await manager.fetchItem(listed('closest'))
  expect((await stored(first.id)).activityOptions?.[0]?.optionText).toBe('1/9')
  expect([listed('The least?').id, manager.editingItem.id]).toEqual([first.id, listed('closest').id])
  // Undefined means that nothing was left to save: the switch had taken everything along.
  expect(await manager.savePendingChanges()).toBeUndefined()
})

test('what is written in a question outlasts a page that the tablet has thrown away, until it is saved', async () => {
  const { own, manager, listed, write, stored } = await open()
  // A second manager on the same bank plays the page as it loads again. The earlier one isn't
  // ended before the test finishes, just as a page that is thrown away gets no chance to clean up.
  const openAgain = async () => {
    const again = new ItemBankManager({ entityId: own })
    onTestFinished(again.keepQuestion())
    await again.open()
    return again
  }
  onTestFinished(manager.keepQuestion())
  const { id } = listed('smallest')
  await manager.fetchItem(listed('smallest'))
  write('<p>The least?</p>')
  const changed = await openAgain()
  expect(changed.editingItem).toMatchObject({ id, instructions: '<p>The least?</p>' })
  await changed.savePendingChanges()
  expect((await stored(id)).instructions).toBe('<p>The least?</p>')

  // A new question has only a temporary id. Its draft is found all the same, because `draftKey` is
  // made of the user and the bank, not of the question.
  await changed.addQuestion(QUESTION_TYPES.LONG_TEXT.id)
  changed.edit((question: Question) => ({ ...question, instructions: 'Why?' }))
  const added = await openAgain()
  expect(await added.savePendingChanges()).toMatchObject({ instructions: 'Why?' })
  expect((await openAgain()).isModified).toBe(false)
})

// The columns are the kind of question, whether the request reaches the server, and whether the
// draft has to come back. The last is the opposite of the second: a draft is needed only where the
// save was lost.
test.each([
  ['a new question', true, false],
  ['a new question', false, true],
  ['a changed question', true, false],
  ['a changed question', false, true],
])('%s that is sent as the page is closed comes back only if it was lost', async (what, arrives, comesBack) => {
  const { own, server, teacher, manager, listed, write } = await open()
  onTestFinished(manager.keepQuestion())
  if (what === 'a new question') await manager.addQuestion(QUESTION_TYPES.LONG_TEXT.id)
  else await manager.fetchItem(listed('smallest'))
  server.wait(1000)
  write('Why?')
  // Bound before the spy takes its place, so the mock can still send the real request.
  const post = FetchClient.post.bind(FetchClient)
  // The page is gone before an answer comes.
  const gone = new Promise((resolve) => {
    // If `arrives` is set, the request is really sent and `gone` waits for its answer; otherwise
    // `gone` resolves with false and nothing goes out. The manager gets a promise that never
    // settles in both cases, so its draft stays marked as sent.
    vi.spyOn(FetchClient, 'post').mockImplementationOnce((...request) => {
      resolve(arrives && post(...request))
      return new Promise(() => {})
    })
  })
  // Not awaited, because without an answer this save never ends.
  void manager.savePendingChanges()
  await gone
  // A colleague adds another one meanwhile.
  await dataOf(teacher, 'POST /activity/save', { ...SAMPLES.choice, id: null, activityBankId: own })
  // `findLeft` looks for a new question by its `draftId` and reads a changed one by its id, so the
  // colleague's question must not pass for the one that was sent.
  const again = new ItemBankManager({ entityId: own })
  await again.open()
  expect([again.isModified, isQuestion(again.editingItem) && again.editingItem.instructions === 'Why?']).toEqual([
    comesBack,
    comesBack,
  ])
})

test('of several quick presses only the last is read, and its row says so meanwhile', async () => {
  const { manager, listed } = await open()
  const post = vi.spyOn(FetchClient, 'post')
  // The three calls are made without waiting in between, so `openingId` already names the last
  // when the first gets its turn. The first two see that they are no longer wanted and return
  // before reading, hence the single post.
  const presses = ['smallest', 'capitals', 'closest'].map((text) => manager.fetchItem(listed(text)))
  expect(manager.openingId).toBe(listed('closest').id)
  await Promise.all(presses)
  expect([manager.editingItem.id, manager.openingId, post.mock.calls.length]).toEqual([
    listed('closest').id,
    undefined,
    1,
  ])
})

test('a question that fails its check keeps the stage, tells once, and sends nothing', async () => {
  const { manager, listed } = await open()
  const match = listed('capitals')
  await manager.fetchItem(match)
  // No option has the place -1, so the second row is left without a right answer and fails the
  // check.
  manager.edit((question: Question) => editRow(question, 1, (row) => markOnly(row, -1)))
  const post = vi.spyOn(FetchClient, 'post')
  // `check` shows the notice itself and throws `TOLD`. Its `hideToaster` keeps `inTurn` from
  // adding a second notice, and the switch ends there, before anything is sent.
  await expect(manager.fetchItem(listed('smallest'))).rejects.toEqual({ hideToaster: true })
  expect([manager.editingItem.id, manager.isModified, post.mock.calls]).toEqual([match.id, true, []])
  expect(notices()).toEqual([root.assessment.activityPanel.choiceListsOptions.errors.mustChooseMatch])
})

test('a new question is stored once, though an answer is lost and the teacher writes on during the save', async () => {
  const { server, own, manager, stored, write } = await open()
  await manager.addQuestion(QUESTION_TYPES.LONG_TEXT.id)
  write('one')
  const send = FetchClient.post.bind(FetchClient)
  // The first post reaches the server, but its answer is turned into a rejection. The second
  // succeeds, and 'one two' is written before the manager gets the answer, so `saveAll` finds the
  // question modified again and goes round once more.
  vi.spyOn(FetchClient, 'post')
    .mockImplementationOnce(async (...request) => Promise.reject(await send(...request)))
    .mockImplementationOnce((...request) => send(...request).finally(() => write('one two')))
  await expect(manager.savePendingChanges()).rejects.toBeDefined()
  expect([manager.saveState, notices().length]).toEqual(['failed', 1])
  await manager.savePendingChanges()
  expect((await stored(manager.editingItem.id)).instructions).toBe('one two')
  // 40 questions and a new one make 41, in the database as in the list, although the question was
  // sent again after the lost answer. The successful save has also cleared the notice of the
  // failure.
  expect([countBankQuestions(server.db, own), manager.activityPage.totalElements, notices()]).toEqual([41, 41, []])
})

test('the list misses no question and repeats none, whatever is added and deleted between its pages', async () => {
  const { teacher, own, manager } = await open()
  const { activityPage } = manager
  const [first, second, third] = activityPage.data
  await manager.fetchItem(second!)
  await manager.deleteQuestion()
  // `showNeighbourOf` prefers the entry after the deleted one and falls back on the one before
  // only where none follows.
  expect(manager.editingItem.id).toBe(third?.id)
  await manager.copyQuestion()
  await manager.copyQuestion()
  // One deleted and two copied: 40 - 1 + 2 = 41. The copies stand at the top, which moves the
  // first question to index 2.
  expect([activityPage.totalElements, activityPage.data[2]?.id]).toEqual([41, first?.id])
  // The rest is loaded only now, when the places on the server have shifted against the rows
  // already held. Comparing with one page of up to 99 then shows a gap, a repeat or a wrong order.
  while (!activityPage.isComplete) await activityPage.loadMore()
  const all = await dataOf<Question[]>(teacher, 'POST /activity/findItemByCriteria', {
    itemBankIds: [own],
    pageSize: 99,
  })
  expect(activityPage.data.map(({ id }) => id)).toEqual(all.map(({ id }) => id))
})

test('the question that was on the stage is copied or deleted, though another is on its way there', async () => {
  const { manager, listed, write } = await open()
  const { activityPage } = manager
  await manager.addQuestion(QUESTION_TYPES.LONG_TEXT.id)
  write('<p>Made here</p>')
  const next = listed('smallest')
  // Not awaited, so the new question is still on the stage when `copyQuestion` notes its id. That
  // id is temporary; by the time the copy has its turn the question is stored, and `storedIdOf`
  // finds it by its `draftId`.
  void manager.fetchItem(next)
  await manager.copyQuestion()
  expect(manager.editingItem).toMatchObject({ instructions: '<p>Made here</p>' })

  void manager.fetchItem(next)
  await manager.deleteQuestion()
  // The original and its copy made two, and the copy was on the stage when the delete was called.
  // By its turn `next` had arrived, so only the row is removed and no neighbour is chosen.
  expect(activityPage.data.filter(({ instructions }) => instructions?.includes('Made here'))).toHaveLength(1)
  expect(manager.editingItem.id).toBe(next.id)
})

test('a question that somebody has written in since isn’t deleted, but shown as it is now', async () => {
  const { teacher, manager, listed, stored } = await open()
  await manager.fetchItem(listed('smallest'))
  const { id } = manager.editingItem
  // Saved past the manager, which still holds the older `lastUpdatedOn`. That is what the delete
  // sends along, and it is refused.
  await teacher('POST /activity/save', { ...(await stored(id)), instructions: '<p>The least?</p>' })
  await expect(manager.deleteQuestion()).rejects.toBeDefined()
  expect(manager.editingItem).toMatchObject({ id, instructions: '<p>The least?</p>' })
  expect(notices()).toEqual([root.lesson.error.changedSince])
  // The second try sends the `lastUpdatedOn` that `showStored` has brought, so it goes through.
  await manager.deleteQuestion()
  expect(manager.editingItem.id).not.toBe(id)
})

test('a question that was deleted elsewhere is kept as new with what is being written, or goes for good', async () => {
  const { teacher, manager, listed, stored, write } = await open()
  const first = listed('smallest')
  await manager.fetchItem(first)
  write('<p>The least?</p>')
  await teacher('POST /activity/delete', { id: first.id })
  await manager.fetchItem(listed('closest'))
  // Found by its text, because `restoreQuestion` stores the work as a new question with another
  // id. One gone and one added leave the total at 40.
  const kept = listed('The least?')
  expect((await stored(kept.id)).activityOptions?.length).toBe(first.activityOptions?.length)
  expect([manager.activityPage.totalElements, notices()]).toEqual([40, [root.assessmentBuilder.restored]])

  const { id } = manager.editingItem
  await teacher('POST /activity/delete', { id })
  // A question that is gone already counts as deleted: `deleteQuestion` swallows `PartsGone` and
  // still removes the row, so 40 becomes 39.
  await manager.deleteQuestion()
  expect([manager.activityPage.totalElements, manager.editingItem.id === id]).toEqual([39, false])
})

test('a bank that another window has deleted is there again with all its questions and what is being written', async () => {
  const { teacher, own, manager, listed, stored, write } = await open()
  const first = listed('smallest')
  await manager.fetchItem(first)
  write('<p>The least?</p>')
  await teacher('POST /activityBank/delete', { id: own })
  await manager.save()
  // The question keeps its id, unlike one that was deleted on its own and is stored as a copy.
  expect([manager.editingItem.id, manager.isModified, notices()]).toEqual([first.id, false, [root.core.restored]])
  expect(await stored(first.id)).toMatchObject({ instructions: '<p>The least?</p>', activityBankId: own })
  expect(await stored(listed('closest').id)).toMatchObject({ activityBankId: own })

  await teacher('POST /activityBank/delete', { id: own })
  const { totalElements } = manager.activityPage
  await manager.deleteQuestion()
  // Reads the list from the server again. The bank may come back for the delete, but the deleted
  // question must not come back with it.
  await manager.search()
  expect(manager.activityPage.totalElements).toBe(totalElements - 1)
})

test('what was waiting to be saved when its page was left brings no deleted bank back', async () => {
  const { server, teacher, own, manager, listed, write } = await open()
  await manager.fetchItem(listed('smallest'))
  write('Given up')
  const { fetch: real } = globalThis
  // In the middle of the save the bank is deleted and the page is left; only then does the real
  // request go out, to a bank that is no longer there.
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await teacher('POST /activityBank/delete', { id: own })
    location.hash = '#!/classes'
    dispatchEvent(new PopStateEvent('popstate'))
    return real(...request)
  })
  // Whether the two saves succeed or reject doesn't matter here, so both outcomes are let through.
  // What counts is that the bank is still marked as deleted.
  await Promise.allSettled([manager.save(), manager.savePendingChanges()])
  expect(server.db.one('SELECT deleted FROM drive_entry WHERE object_id = ?', own)).toEqual({ deleted: 1 })
})

test('what is written in a bank that a colleague has deleted stays, and the failure says so', async () => {
  const { server, own, manager, listed, write } = await open()
  await manager.fetchItem(listed('smallest'))
  write('Mine')
  // Deleted by another user this time. The save then rejects and leaves the writing on the stage,
  // where a deletion by the teacher's own second client is undone.
  removeEntry(actorFor(server.db, 'teacher2'), findEntry(server.db, own)!, { trusted: true })
  await expect(manager.save()).rejects.toBeDefined()
  expect([manager.editingItem, manager.isModified]).toMatchObject([{ instructions: 'Mine' }, true])
  expect(notices()).toEqual([root.security.errorCodes['error.setup.gone']])
})

test('a question that a colleague has held is read afresh, or given up where she has deleted it', async () => {
  const { teacher, manager, listed, stored } = await open()
  const { id } = listed('smallest')
  // Plays one visit of a colleague, who takes the entry, works and lets go. The empty selection
  // starts `readAfresh` without giving back a promise, hence the `waitFor`.
  const afterColleague = async (work: () => Promise<unknown>) => {
    manager.handleUserSelection([{ itemId: id, name: 'Ravi' }])
    await work()
    expect(manager.isStale).toBe(true)
    manager.handleUserSelection([])
    await vi.waitFor(() => expect(manager.isStale).toBe(false))
  }
  await manager.fetchItem(listed('smallest'))
  await afterColleague(async () => teacher('POST /activity/save', { ...(await stored(id)), instructions: 'His' }))
  expect([listed('His').id, manager.editingItem]).toMatchObject([id, { instructions: 'His' }])
  // Reading again finds nothing now, so `read` removes the row, 40 becomes 39, and the bank's own
  // properties take the stage.
  await afterColleague(() => teacher('POST /activity/delete', { id }))
  expect([manager.editingItem.id, manager.activityPage.totalElements]).toEqual([manager.entity.id, 39])
})

test('every type is the same question in a bank, in an assessment, and back in a bank', async () => {
  const { teacher, own, manager, stored } = await open()
  const assessmentSectionId = (await makeAssessment(teacher, '')).assessmentSections[0]!.id
  const copy = async (id: string, target: object) =>
    (await dataOf<{ activities: Question[] }>(teacher, 'POST /activity/cloneAndSave', { activityIds: [id], ...target }))
      .activities[0]!

  for (const [name, sample] of Object.entries(SAMPLES)) {
    // Puts feedback and a picture on the options and feedback on the rows, so that a field lost on
    // the way shows up in the comparison.
    const withFeedback = mapOptions(sample, () => ({ feedback: 'Look again', metadata: { resourceUrl: '/a.png' } }))
    const written = fitToType(mapRows(withFeedback, (row) => ({ ...row, incorrectFeedback: 'Not this one' })))
    await manager.addQuestion(written.activityType!.id)
    // Keeps the id of the question that was just added, so the sample is saved as that question.
    manager.edit(({ id }: Question) => openQuestion({ ...written, id, activityBankId: own }))
    await manager.save()
    const inBank = await stored(manager.editingItem.id)

    const imported = await copy(inBank.id, { assessmentSectionId })
    const inBuilder = fitToType({ ...withBlankSpans(imported), tags: 'changed' })
    const changed = await dataOf<Question>(teacher, 'POST /activity/save', inBuilder)

    await manager.handleActivityAdded([await copy(changed.id, { activityBankId: own })])
    // Taking a question in is no change: `show` sets `editingItem` and `savedItem` to the same
    // record.
    expect(manager.isModified, name).toBe(false)
    // Without a change `save` would send nothing for a stored question, and the way back through
    // the editor would go untested.
    manager.edit((question: Question) => ({ ...question, tags: `${question.tags},again` }))
    await manager.save()
    const back = await stored(manager.editingItem.id)

    expect(back.tags, name).toBe('changed,again')
    for (const stop of [inBank, changed, back]) {
      expect(gistOf(stop), name).toEqual(gistOf(written))
      // Samples without a right answer can't be graded as correct, so for them only the content is
      // compared.
      const hasKey = [stop, ...rowsOf(stop)].some((part) => keyOptions(stop, part).length > 0)
      if (hasKey) expect(grade(stop, sampleAnswer(stop)).status, name).toBe('CORRECT')
    }
  }
}, 30_000)

/** All that a teacher has entered, in whichever form it is stored. */
function gistOf(question: Question) {
  // Evens out what may differ in form but not in meaning: the spans of blanks, a space before '>',
  // and an empty feedback against a missing one.
  const partOf = (part: Question) => ({
    text: withBlankSpans(part).instructions?.replaceAll(' >', '>'),
    styles: part.metadata?.styles,
    feedback: part.incorrectFeedback || undefined,
    options: optionsOf(part).map((one) => [
      one.optionText,
      Boolean(one.correct),
      one.feedback,
      one.metadata?.resourceUrl,
    ]),
  })
  return { points: maxPoints(question), parts: [question, ...rowsOf(question)].map(partOf) }
}

test('coming back shows what another window has changed in the bank, but leaves what is being written', async () => {
  const { teacher, own, manager, listed, stored, write } = await open()
  const { id } = listed('smallest')
  await manager.fetchItem(listed('smallest'))
  const change = async (instructions: string) =>
    dataOf(teacher, 'POST /activity/save', { ...(await stored(id)), instructions })
  await change('Which is least?')
  await dataOf(teacher, 'POST /activity/delete', { id: listed('closest').id })
  await dataOf(teacher, 'POST /activity/save', {
    ...SAMPLES.choice,
    id: null,
    activityBankId: own,
    instructions: 'New',
  })
  // Taken before `catchUp`, when the manager hasn't heard of the changes. One question deleted and
  // one added cancel out, so the total must be the same afterwards.
  const { totalElements } = manager.activityPage
  await manager.catchUp()
  expect((manager.editingItem as Question).instructions).toBe('Which is least?')
  expect([listed('New'), listed('Which is least?')].every(Boolean)).toBe(true)
  expect([listed('closest'), manager.activityPage.totalElements]).toEqual([undefined, totalElements])

  // With something unsaved on the stage `readQuestion` returns before it reads, so the other
  // window's text can't replace it.
  write('Mine')
  await change('Theirs')
  await manager.catchUp()
  expect((manager.editingItem as Question).instructions).toBe('Mine')
})
