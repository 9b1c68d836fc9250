/*
 * Measures an edit twice over: first changeLesson alone, called in this process on the school's
 * database, then the whole way from one editor to another in a browser page. Both parts work on
 * the same two stored lessons and move the same component, the last one of the last card. The page
 * must have loaded the editing module and signed in before timeEdits, which runs there, can
 * connect its two editors.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { NewLesson } from '#lesson/model/Lesson.ts'
import { box } from '#lesson/model/testing/sampleLesson.ts'
import { findUserByLogin } from '#tenant-server/src/auth/users.ts'
import { changeLesson } from '#tenant-server/src/resources/lessons/changeLesson.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import type { Editing } from '../scenarios/lesson/editingPage.ts'
import { loadModule } from '../scenarios/support/bundleScript.ts'
import { launchBrowser } from '../scenarios/support/launchBrowser.ts'
import { PASSWORD, StorySchool } from '../scenarios/support/StorySchool.ts'
import { inTurns, median, report, timeInTurns } from './support/compare.ts'

/**
 * An edit in a lesson of 200 cards beside one in a lesson of 2, with 10 components on each card: from the call until a
 * co-editor's `onChange`, and the server's part of it. Both editors are in one page, so that one clock times them.
 */

declare const editing: Editing

const MOST_TIMES = 2

const school = await StorySchool.open({})
const browser = await launchBrowser({ full: false })
try {
  const { db, bus } = school.server
  const editor = {
    db,
    bus,
    now: Date.now(),
    user: findUserByLogin(db, 'teacher')!,
    newId: generateHouseId,
    session: { id: '' },
  }
  const [long, short] = [storeLesson(editor, lessonOf(200)), storeLesson(editor, lessonOf(2))]

  // The component's id is built from the entry's objectId, so this counts on that being the id
  // which lessonOf gave the lesson. The random position makes one edit differ from the next.
  const store = (entry: typeof long) => () => {
    const data = { id: `${entry.objectId}-last-9`, styles: { left: Math.random() } }
    changeLesson(editor, entry, [{ type: 'componentStylesUpdate', data }], { _uid: generateHouseId() })
  }
  // The result is dropped: these runs only warm up the code before the ones that are reported.
  await timeInTurns(200, store(long), store(short))
  report("the server's work, 200 cards beside 2", await timeInTurns(400, store(long), store(short)), MOST_TIMES)

  const page = await browser.newPage()
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  await page.goto(`${school.url}/orvanta/`)
  await loadModule(page, '../lesson/editingPage.ts')
  await page.waitForFunction(() => 'editing' in window)
  await page.evaluate(() => editing.signIn())
  for (const [name, pause] of [
    ['one edit after the other', 0],
    ['50 edits a second', 20],
  ] as const) {
    // Playwright sends timeEdits to the page as source text, so it may use its argument and the
    // page's globals, but nothing else from this module.
    const time = (entry: typeof long) => () => page.evaluate(timeEdits, { lessonId: entry.objectId, pause })
    // Three turns of 100 edits give 300 times for each lesson, which are flattened before the
    // median is taken.
    const times = await inTurns(3, { ours: time(long), bare: time(short) })
    report(
      `${name}, 200 cards beside 2`,
      { ours: median(times.ours.flat()), bare: median(times.bare.flat()) },
      MOST_TIMES,
    )
  }
} finally {
  await browser.close()
  await school.close()
}

/** The edited component is the lesson's last, which takes longest to find. */
function lessonOf(count: number): NewLesson {
  // The same id goes into the lesson and its components. With 200 cards the components run from
  // card 0 to card 198, and then from last-0 to last-9.
  const id = generateHouseId()
  const cards = Array.from({ length: count }, (_, card) => ({
    type: 'TEACHER' as const,
    components: Array.from({ length: 10 }, (_, index) => box(`${id}-${card === count - 1 ? 'last' : card}-${index}`)),
  }))
  return { id, cards }
}

/** Runs in the page. Without a pause each edit waits until the one before has arrived. */
async function timeEdits({ lessonId, pause }: { lessonId: string; pause: number }): Promise<number[]> {
  // The edits still under way, by the value they set, in the order in which they were sent.
  const arrivals = new Map<unknown, () => void>()
  const a = await editing.connect(lessonId, {})
  const b = await editing.connect(lessonId, {
    // Edits that come quickly are shown together.
    onChange: ({ cards }) => {
      const shown = cards.at(-1)?.components.at(-1)?.styles.left
      const values = [...arrivals.keys()]
      // A value also settles those sent before it: with 0.1, 0.5 and 0.9 waiting, a shown 0.5
      // settles the first two. A value that isn't waiting has index -1, so the slice is empty and
      // nothing is settled.
      for (const value of values.slice(0, values.indexOf(shown) + 1)) {
        arrivals.get(value)!()
        arrivals.delete(value)
      }
    },
  })
  const times: Promise<number>[] = []
  for (let edit = 0; edit < 100; edit++) {
    const value = Math.random()
    const start = performance.now()
    // The entry is in the map before the edit goes out, so even an immediate arrival finds it.
    times.push(new Promise((resolve) => arrivals.set(value, () => resolve(performance.now() - start))))
    const data = { component: { id: `${lessonId}-last-9` }, changes: { styles: [{ property: 'left', value }] } }
    void a.handleComponentEvent({ type: 'component:styles_update', data })
    // A pause of 20 milliseconds sends up to 50 edits a second, whether or not earlier ones have
    // arrived.
    await (pause ? new Promise((resolve) => setTimeout(resolve, pause)) : times.at(-1))
  }
  const measured = await Promise.all(times)
  // The editors go only after all edits have arrived, since the second one reports them.
  for (const manager of [a, b]) manager.destroy()
  return measured
}
