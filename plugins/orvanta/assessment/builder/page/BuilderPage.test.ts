// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { root } from '#strings/root.ts'
import {
  dataOf,
  loadAssessment,
  makeAssessment,
  questionsOf,
} from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { PassageController } from '../../services/PassageController.ts'
import { BuilderPage } from './BuilderPage.ts'

// Fills the shared object in place before any test runs, so modules that have already imported
// lang see the texts too.
Object.assign(lang, root)

/** Each letter is a question. */
async function open(letters: string) {
  // A teacher makes the assessment through the test server, and the page then loads it by id.
  // 'abc' gives three questions whose instructions are a, b and c.
  const { server, signIn } = await openTestPage()
  await signIn()
  const teacher = await server.signIn('teacher')
  const { id } = await makeAssessment(teacher, letters)
  const page = new BuilderPage([id], false)
  await page.open()
  return {
    page,
    // The letter has to exist: the ! only quiets the type check, and a missing question would be
    // passed on as undefined.
    choose: (letter: string) =>
      page.store.selectQuestion(page.store.questionList.find(({ record }) => record.instructions === letter)!),
    // Begins a passage only when none is current. After passages.edit it therefore changes the
    // edited passage, and otherwise it writes a new one.
    async write(title: string) {
      if (!page.passages.currentPassage) page.beginPassage()
      page.passages.change({ title })
    },
    // Deletes behind the page's back. The drive deletes by entry, so the entry's id is first
    // looked up by the assessment's.
    deleteAssessment: () => {
      const sql = 'SELECT id FROM drive_entry WHERE object_id = ?'
      return dataOf(teacher, 'POST /drive/delete', [server.db.one(sql, id)])
    },
    untitled: () => server.db.all("SELECT 1 FROM drive_entry WHERE name = 'Untitled Assessment'"),
    // Works on the server alone, so the open page isn't told that the passage is gone.
    deletePassage: (passageId?: string) => teacher('POST /passage/delete', { passageId }),
    /** The title of each question's passage, as the school has it. */
    passages: async () =>
      questionsOf(await loadAssessment(teacher, page.store.assessmentSchema.id)).map(({ passage }) => passage?.title),
  }
}

/** The page is gone before the answer to what it sends comes. */
function close(page: BuilderPage, arrives: boolean, send: () => unknown = page.handleUnload): Promise<unknown> {
  // Bound before the spy takes its place, so that a request can still reach the server. Only the
  // next post is caught: close resolves with the server's answer, or with false if the request is
  // not to arrive, while the page waits on a promise that never settles.
  const post = FetchClient.post.bind(FetchClient)
  return new Promise((resolve) => {
    vi.spyOn(FetchClient, 'post').mockImplementationOnce((...request) => {
      resolve(arrives && post(...request))
      return new Promise(() => {})
    })
    // Has to come after the spy is set. If it posts nothing, close never resolves and the test
    // times out.
    send()
  })
}

test('a passage goes to the question that it was begun for, and an edited one to no other', async () => {
  const { page, choose, write, deletePassage, deleteAssessment, passages } = await open('abc')
  await write('One')
  // Moves on before the save, so the passage has to remember a, the question it was begun for.
  await choose('b')
  expect(await page.save()).toBe(true)
  expect(await passages()).toEqual(['One', undefined, undefined])
  // The chosen b has no passage yet, so the current item mustn't carry the id of the one just
  // stored for a.
  expect(page.passages.passageSchemaItem.id).toBeUndefined()

  await write('Two')
  await page.save()
  await choose('a')
  page.passages.edit(page.store.currentQuestion?.record.passage)
  await write('First')
  await choose('b')
  await page.save()
  expect(await passages()).toEqual(['First', 'Two', undefined])
  expect(page.passages.passageSchemaItem.title).toBe('Two')

  page.passages.edit(page.store.currentQuestion?.record.passage)
  // The passage vanishes while it is being edited. The save must still succeed and leave the text
  // with b.
  await deletePassage(page.currentPassageId)
  await write('Second')
  expect(await page.save()).toBe(true)
  expect(await passages()).toEqual(['First', 'Second', undefined])

  page.passages.edit(page.store.currentQuestion?.record.passage)
  // Now the whole assessment is gone. The titles are read by the id that the store holds after the
  // save, so a changed id would be followed.
  await deleteAssessment()
  await write('Third')
  expect(await page.save()).toBe(true)
  expect(await passages()).toEqual(['First', 'Third', undefined])
})

test('a new passage is stored once, however often its save is asked for meanwhile', async () => {
  const { page, write } = await open('a')
  await write('One')
  expect(page.draft).toMatchObject({ passages: [{ title: 'One' }] })
  // Both saves start before either has ended. Storing the passage twice would give a list of 2
  // below.
  expect(await Promise.all([page.save(), page.save()])).toEqual([true, true])
  expect(page.draft).toBeUndefined()
  await page.passages.loadPassages(String(page.store.assessmentSchema.id))
  expect(page.passages.passageSchema).toHaveLength(1)
})

test('what is written in a passage while it is stored is stored too', async () => {
  const { page, write, passages } = await open('a')
  await write('One')
  // Taken before the spy is set, so that the mock can still call the real method.
  const { savePassage } = PassageController
  const sending = vi.spyOn(PassageController, 'savePassage').mockImplementationOnce((passage) => {
    // Changes the title once the save is already under way, when an edit could most easily be
    // lost.
    page.passages.change({ title: 'One day' })
    return savePassage(passage)
  })
  // Runs even if an expectation fails, so the spy doesn't reach into later tests.
  onTestFinished(() => sending.mockRestore())
  expect(await page.save()).toBe(true)
  expect([await passages(), page.passages.currentPassage]).toEqual([['One day'], undefined])
  expect(page.passages.passageSchema).toHaveLength(1)
})

test('a passage that is begun while another is stored is one of its own', async () => {
  const { page, write } = await open('a')
  await write('One')
  const { savePassage } = PassageController
  const sending = vi.spyOn(PassageController, 'savePassage').mockImplementationOnce((passage) => {
    // Begins Two in the middle of storing One. The list must end with both, not with One renamed.
    page.beginPassage()
    page.passages.change({ title: 'Two' })
    return savePassage(passage)
  })
  onTestFinished(() => sending.mockRestore())
  expect(await page.save()).toBe(true)
  expect(page.passages.passageSchema.map(({ title }) => title)).toEqual(['One', 'Two'])
})

test('a passage that is being written waits on the device when its tab is closed, and goes to its question', async () => {
  const { page, choose, write, passages } = await open('ab')
  // keepUnsaved returns the function that stops it, which is run when the test is over.
  onTestFinished(page.keepUnsaved())
  await choose('b')
  await write('One')
  // This spy calls through and merely records: closing the tab must write to localStorage and send
  // nothing.
  const post = vi.spyOn(FetchClient, 'post')
  page.handleUnload()
  expect(post).not.toHaveBeenCalled()
  expect(Object.values(localStorage)).toEqual([expect.stringContaining('One')])
  // A second page with the same params plays the reopened tab. It must find question 2 and its
  // passage before anything is saved.
  const again = new BuilderPage(page.params, false)
  await again.open()
  expect([again.showsPassages, again.store.currentQuestion]).toMatchObject([
    true,
    { questionNumber: 2, isWanted: true },
  ])
  // Array elements are evaluated in order, so the save has ended before the titles are read.
  expect([await again.save(), await passages()]).toEqual([true, [undefined, 'One']])
})

test('a passage is stored once, though its tab is closed in the middle of that and another window has it too', async () => {
  const { page, choose, write, passages } = await open('ab')
  onTestFinished(page.keepUnsaved())
  const reopen = async () => {
    const again = new BuilderPage(page.params, false)
    await again.open()
    return again
  }
  await choose('b')
  await write('One')
  // Opened while the title is still One, so it holds an older text than the page that goes on
  // writing.
  const earlier = await reopen()
  await write('One day')
  // The server stores the passage but the page never hears of it, so the next one has to find out
  // by itself.
  await close(page, true, () => page.save())
  const again = await reopen()
  expect([await again.save(), await passages()]).toEqual([true, [undefined, 'One day']])
  // The older text is turned down: its save gives false, and the newer title stays.
  expect([await earlier.save(), await passages()]).toEqual([false, [undefined, 'One day']])
  await again.passages.loadPassages(again.store.assessmentSchema.id)
  expect(again.passages.passageSchema).toHaveLength(1)
})

test('a passage that has outlasted its page goes to its question, even an untouched one, and to no other', async () => {
  const { page, choose, write } = await open('ab')
  onTestFinished(page.keepUnsaved())
  const reopen = async () => {
    const again = new BuilderPage(page.params, false)
    await again.open()
    return again
  }
  const titles = ({ store }: BuilderPage) => store.questionList.map(({ record }) => record.passage?.title)
  // The new question comes after the current a, which makes the order a, new, b. The passage is
  // written for the second, whose own fields stay untouched.
  await page.store.addActivity()
  await write('One')
  const again = await reopen()
  expect([await again.savePassage(), titles(again)]).toEqual([true, [undefined, 'One', undefined]])

  await choose('b')
  page.beginPassage()
  await write('Two')
  // Removes b while its passage Two is still unsaved. The one question that is left must not
  // receive it.
  await again.store.deleteAssessmentItem(again.store.questionList[2]!)
  const last = await reopen()
  expect([await last.savePassage(), titles(last)]).toEqual([true, [undefined]])
})

test('what is written in a question outlasts a page that the tablet has thrown away, until it is saved', async () => {
  const { page: stored, untitled } = await open('abc')
  const show = async (params: readonly string[]) => {
    const page = new BuilderPage(params, false)
    await page.open()
    onTestFinished(page.keepUnsaved())
    return page
  }
  // The instructions come last in the spread, so they replace the sample's and serve to recognise
  // the question in outlineOf.
  const write = ({ store }: BuilderPage, instructions: string) =>
    store.updateQuestion(store.currentQuestion!, {
      ...store.currentQuestion!.questionData,
      ...SAMPLES.choice,
      instructions,
    })
  const outlineOf = ({ store }: BuilderPage) => store.questionList.map(({ record }) => record.instructions)
  const { params } = stored

  const changing = await show(params)
  await changing.store.selectQuestion(changing.store.questionList[1]!)
  write(changing, 'B')
  const changed = await show(params)
  // Nothing has been saved yet, so B can only come from what the first page left on the device.
  expect([outlineOf(changed), changed.store.currentQuestion?.questionNumber]).toEqual([['a', 'B', 'c'], 2])
  expect(await changed.save()).toBe(true)

  // Question 2 is current here, so the new one lands between B and c.
  await changed.store.addActivity()
  write(changed, 'new')
  const added = await show(params)
  expect([outlineOf(added), added.hasUnsavedWork]).toEqual([['a', 'B', 'new', 'c'], true])
  expect(await added.save()).toBe(true)
  const last = await show(params)
  expect([outlineOf(last), last.hasUnsavedWork]).toEqual([['a', 'B', 'new', 'c'], false])

  await last.store.addActivity()
  write(last, 'sent')
  // The save arrives but its answer doesn't. The next page must show the question once and count
  // nothing as unsaved.
  await close(last, true)
  const loaded = await show(params)
  expect([outlineOf(loaded), loaded.hasUnsavedWork]).toEqual([['a', 'sent', 'B', 'new', 'c'], false])

  write(loaded, 'A')
  // This time the server gets nothing, so A has to come from the device.
  await close(loaded, false)
  const kept = await show(params)
  expect(outlineOf(kept)).toEqual(['A', 'sent', 'B', 'new', 'c'])

  await kept.store.addActivity()
  write(kept, 'begun')
  await close(kept, true)
  // Written after a save whose answer was lost: the next page must change that stored question,
  // not add a second one beside it.
  write(kept, 'ended')
  kept.beginPassage()
  kept.passages.change({ title: 'Its passage' })
  const twice = await show(params)
  expect(await twice.save()).toBe(true)
  expect(outlineOf(twice)).toEqual(['A', 'ended', 'sent', 'B', 'new', 'c'])
  expect(twice.store.questionList[1]?.record.passage?.title).toBe('Its passage')

  // UserStore is shared, so the user set for the new assessment is taken away again afterwards.
  UserStore.user = UserSchema({ permissions: ['ASSESSMENT_ACCESS'] })
  onTestFinished(() => {
    UserStore.user = null
  })
  const first = await show(['directory'])
  write(first, 'first')
  first.handleUnload()
  const begun = await show(['directory'])
  await close(begun, true, () => begun.save())
  const sent = await show(['directory'])
  expect([outlineOf(sent), await sent.save()]).toEqual([['first'], true])
  expect((await show(['directory'])).hasUnsavedWork).toBe(false)
  // One entry in all: neither the unload, the unanswered save nor the repeated one has made a
  // second assessment.
  expect(untitled()).toHaveLength(1)
})

test('whoever leaves on a lost connection is soon asked, and not only when the save has been given up', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const page = new BuilderPage(['42'], false)
  // A save that never settles plays the lost connection.
  vi.spyOn(page, 'save').mockReturnValue(new Promise(() => {}))
  // Back, and then Exit, as nothing seems to happen.
  const answers = Promise.all([page.mayGoOn(), page.mayGoOn()])
  // Fires the timers due within five seconds and lets promises go on between them, so the question
  // must be up by then.
  await vi.advanceTimersByTimeAsync(5000)
  // The throw also narrows the dialog's type, without which stay couldn't be called.
  if (page.dialog?.kind !== 'exit') throw new Error('Nothing is asked')
  page.dialog.stay()
  // A single answer has to settle both calls, so the second mustn't leave the first one waiting.
  expect(await answers).toEqual([false, false])
})

test('nobody writes a new assessment who could never save it', async () => {
  const { signIn } = await openTestPage()
  await signIn('student2')
  const page = new BuilderPage(['directory', 'folder'], false)
  await page.open()
  // The refusal comes with the opening, before anything can be written.
  expect(page.failure).toBe(lang.assessmentBuilder.loadFailure.denied)
})
