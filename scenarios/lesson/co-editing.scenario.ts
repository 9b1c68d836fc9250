/*
 * Drives one or two real pages against a school to show that a shared lesson ends up the same
 * everywhere: on the teacher's page, on her colleague's and in what the school has stored. A
 * script loaded into the page puts `editing` on its window; edits are raised through it, and the
 * lesson is read back as plain data. The scenarios mostly start with startTogether and use
 * expectEqual as their resting point, which waits for saves to drain before it compares. Around
 * that they vary the trouble: undo, crossing edits, lost networks, a restart, conflicts, held
 * cards and the end of sharing.
 */
import type { Page } from 'playwright-core'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { LESSON_EVENT, TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import type { EditData } from '#lesson/editing/EditEvent.ts'
import { findCardById, findComponentById } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { box, sampleLesson } from '#lesson/model/testing/sampleLesson.ts'
import { DEFAULT_THEME_ID } from '#lesson/themes/theme.ts'
import texts from '#strings/en-US/lesson.json'
import { loadModule } from '../support/bundleScript.ts'
import { expect, scenario, type Visit } from '../support/harness.ts'
import type { Editing } from './editingPage.ts'

/**
 * Exists in the page alone. It may be used inside functions given to evaluate, which run there,
 * but not in the scenario's own code.
 */
declare const editing: Editing

/**
 * Long enough for a page to find its way back after the network was gone.
 */
const PATIENCE = { timeout: 45_000, interval: 100 }
/**
 * Browser errors that a broken connection brings with it. Scenarios that break it on purpose
 * tolerate these.
 */
const NETWORK_ERRORS = /ERR_(INTERNET_DISCONNECTED|CONNECTION|EMPTY_RESPONSE|NETWORK)|WebSocket/

/** Playwright needn't know how deep these types go. */
const raise = (page: Page, type: string, data: EditData = {}, more = {}) =>
  page.evaluate((text) => editing.raise(...(JSON.parse(text) as [string])), JSON.stringify([type, data, more]))
/**
 * What comes back is a copy made for this call, so a test may change it without touching the page.
 */
const shown = (page: Page): Promise<Lesson> => page.evaluate(() => editing.shown())
/**
 * fill('x', 'blue') names component x and sets its style `fill` to blue, the form that both single
 * and batch style updates take.
 */
const fill = (id: string, value: string) => ({ component: { id }, changes: { styles: [{ property: 'fill', value }] } })
/**
 * The flag travels in the fourth argument of raise, beside the edit's data and not within it.
 */
const share = (page: Page, openCollaboration: boolean) =>
  raise(page, LESSON_EVENT.OPEN_COLLAB_CHANGED, {}, { openCollaboration })

async function arrive(visit: (visit: Visit) => Promise<Page>, as: Visit['as']): Promise<Page> {
  const page = await visit({ as })
  await loadModule(page, '../lesson/editingPage.ts')
  // The script sets up `editing` in its own time, so nothing may call it before it is on the
  // window.
  await page.waitForFunction(() => 'editing' in window)
  await page.evaluate(() => editing.signIn())
  return page
}

/** The teacher has made a lesson and shared it, and her colleague has it open too. */
async function startTogether(visit: (visit: Visit) => Promise<Page>) {
  // The two arrive side by side, as neither needs the other until there is a lesson.
  const [a, b] = await Promise.all([arrive(visit, 'teacher'), arrive(visit, 'teacher2')])
  const { id, cards } = await a.evaluate(() => editing.createLesson())
  await a.evaluate((id) => editing.open(id), id)
  await share(a, true)
  // Sharing has to be stored before the colleague opens the lesson, or she might come to one that
  // isn't shared yet.
  await expectEqual(a)
  await b.evaluate((id) => editing.open(id), id)
  // The new lesson has two cards, and `first` is the id of the second of them, the one that most
  // edits go to.
  return { a, b, first: cards[1]!.id }
}

/** All is saved, and every page shows what the school holds. */
async function expectEqual(...pages: [Page, ...Page[]]): Promise<Lesson> {
  // Two counts are read for each page, the manager's and that of `editing` itself. Both must reach
  // zero, for a comparison made with edits still under way would prove nothing.
  const read = () =>
    Promise.all(pages.map((page) => page.evaluate(() => [editing.manager.pendingSaves, editing.pendingSaves])))
  await expect.poll(read, PATIENCE).toEqual(pages.map(() => [0, 0]))
  // Read once, from the first page, after the saves are done. The pages are then polled, since a
  // colleague's edits may still be on their way to them.
  const stored: Lesson = await pages[0].evaluate(() => editing.stored())
  for (const page of pages) await expect.poll(() => shown(page), PATIENCE).toEqual(stored)
  return stored
}

scenario(
  "every kind of edit is stored, and undone exactly, while a colleague's text stays",
  async ({ visit, tolerate }) => {
    // No class session runs that its poll card could belong to.
    tolerate(/bindToSession error.access.denied/)
    const { a, b, first } = await startTogether(visit)
    const card = (id: string) => ({ card: { id } })
    // Borrowed from the sample lesson so that the drawing is a real one. The same `ink` is added
    // here and cleared in a later step.
    const { blob } = findComponentById(sampleLesson(), 'ink')!
    const ink = { id: 'ink', type: 'scribble', styles: {}, blob }
    const picture = { id: 'file', objectType: 'PNG', componentType: 'IMAGE', url: 'images/defaultbg.jpg' }
    // A background of one's own makes the theme 'Custom', which is checked below. A later step
    // goes back to the default theme, so that step makes a real change.
    await raise(a, LESSON_EVENT.THEME_CHANGED, {
      themeId: { blankThemeId: DEFAULT_THEME_ID, backgroundColor: '#fffbe6', backgroundImage: '' },
    })
    await raise(a, LESSON_EVENT.CARD_RATIO_CHANGED, { cardAspectRatio: '21:9' })
    await raise(a, LESSON_EVENT.LESSON_PROPERTIES_CHANGED, { changes: { name: 'Angles', description: 'Week 2' } })
    await raise(a, LESSON_EVENT.CARD_NOTE_CHANGED, { cardId: first, notes: '<p>Begin slowly</p>' })
    await raise(a, LESSON_EVENT.ADD_DRIVE_ITEM_IN_NEW_CARD, { item: picture })
    await raise(a, CARD_EVENT.ADD_DRIVE_ITEM, { cardId: first, item: picture })
    await raise(a, CARD_EVENT.ANNOTATIONS_ADDED, { cardId: first, annotations: [ink] })
    // The title is 5 × 20,000 = 100,000 characters long, so one large edit has to get through as
    // well.
    await raise(a, COMPONENT_EVENT.CREATE_DUPLICATE, {
      cardId: first,
      components: [box('copy', { blob: { title: 'long '.repeat(20_000) } })],
    })
    await raise(a, CARD_EVENT.ANCHOR_ALL, card(first))
    await raise(a, CARD_EVENT.UNANCHOR_ALL, card(first))
    await raise(a, CARD_EVENT.UPDATE, { cardId: first, properties: { name: 'Start' } })
    // raise gives back the new card's id, which later steps need to move cards next to the poll
    // and to remove it.
    const poll = (await raise(a, CARD_EVENT.ADD_POLL, { pollId: 'p' }))!
    // The ground on which the steps are undone: the edits above are stored but not taken back.
    const start = await expectEqual(a, b)
    expect(start).toMatchObject({
      name: 'Angles',
      theme: { name: 'Custom' },
      cards: [{}, { name: 'Start' }, {}, { type: 'POLL' }],
    })

    // The order matters, as steps use what earlier ones made: x and y must exist to be grouped,
    // and card u becomes a student card before it is moved as one. Each step must also change the
    // lesson, since undo is checked against one state per step.
    const steps: [string, EditData][] = [
      [CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, templateName: 'bullet', ...card('t') }],
      [CARD_EVENT.ADD, { cardType: 'TEACHER', index: 3, ...card('u') }],
      [CARD_EVENT.ADD, { cardType: 'SEGMENT', index: 3 }],
      [CARD_EVENT.ADD, { cardType: 'STUDENT', parentId: first }],
      [COMPONENT_EVENT.CREATE, { cardId: 't', component: box('x') }],
      [COMPONENT_EVENT.BATCH_CREATE, { cardId: 't', components: [box('y'), box('z')] }],
      [COMPONENT_EVENT.STYLES_UPDATE, fill('x', 'blue')],
      [
        COMPONENT_EVENT.UPDATE,
        { component: { id: 'x' }, changes: { blob: [{ property: 'content', value: '<p>x</p>' }] } },
      ],
      [COMPONENT_EVENT.BATCH_STYLES_UPDATE, { components: [fill('y', 'green'), fill('z', 'green')] }],
      [
        COMPONENT_EVENT.BATCH_UPDATE,
        { components: [{ componentId: 'y', changes: { blob: [{ property: 'url', value: 'star' }] } }] },
      ],
      [COMPONENT_EVENT.GROUP, { cardId: 't', component: { id: 'g', type: 'group', blob: { components: ['x', 'y'] } } }],
      [CARD_EVENT.DUPLICATE, card('t')],
      [COMPONENT_EVENT.UNGROUP, { component: { id: 'g' } }],
      [CARD_EVENT.REORDER_COMPONENTS, { cardId: 't', order: [{ id: 'z', ordinal: 1 }] }],
      [COMPONENT_EVENT.REMOVE, { component: { id: 'x' } }],
      [COMPONENT_EVENT.BATCH_REMOVE, { components: ['y', 'z'] }],
      [CARD_EVENT.ANNOTATIONS_CLEARED, { cardId: first, annotations: [ink] }],
      [CARD_EVENT.ADD_TOOL_ITEM, { cardId: 'u', item: { toolType: 'ruler' } }],
      [CARD_EVENT.VISIBILITY_TOGGLE, card('t')],
      [CARD_EVENT.AUTO_SEND_TOGGLE, card('t')],
      [CARD_EVENT.CHANGE_BACKGROUND, { ...card('t'), styles: { backgroundColor: 'pink' } }],
      [CARD_EVENT.COVER_CARD_SET, { cardId: 't' }],
      [CARD_EVENT.REORDER_CARD, { ...card('t'), to: poll }],
      [CARD_EVENT.SWAP_TEACHER_TO_STUDENT, { ...card('u'), to: 't' }],
      [CARD_EVENT.MOVE_STUDENT_CARD, { ...card('u'), to: start.cards[2]!.id }],
      [CARD_EVENT.SWAP_STUDENT_TO_TEACHER, { ...card('u'), to: first }],
      [CARD_EVENT.REMOVE, card(poll)],
      [LESSON_EVENT.CARD_RATIO_CHANGED, { cardAspectRatio: '4:3' }],
      [LESSON_EVENT.THEME_CHANGED, { themeId: DEFAULT_THEME_ID }],
      [LESSON_EVENT.LESSON_PROPERTIES_CHANGED, { changes: { name: 'Angles and sides' } }],
    ]
    // Holds the start and the state after each step, so it is one longer than the steps.
    const states = [start]
    for (const [type, data] of steps) {
      await raise(a, type, data)
      states.push(await expectEqual(a))
      // A step without effect would leave two equal states and show nothing when undone. The
      // event's type is given as the message, to tell which step it was.
      expect(states.at(-1), type).not.toEqual(states.at(-2))
    }
    // The colleague writes after the teacher's last step. Her text is in none of the recorded
    // states and must outlive everything the teacher undoes.
    await raise(b, COMPONENT_EVENT.CREATE, {
      cardId: first,
      component: { id: 'text', type: 'text', blob: { content: '<p>Mine</p>' } },
    })
    await expectEqual(b, a)
    // Takes the colleague's text off a copy of the lesson, after checking that it is still the
    // last component of its card. What remains can be compared with states recorded before the
    // text existed.
    const withoutText = async () => {
      const lesson = await shown(a)
      expect(findCardById(lesson, first)?.components.pop()?.id).toBe('text')
      return lesson
    }
    // Goes backwards without the last state, which is the one shown now. With states 0, 1 and 2,
    // the first undo must give 1 and the second 0.
    for (const state of states.slice(0, -1).reverse()) {
      await raise(a, CARD_EVENT.HISTORY_CHANGE)
      expect(await withoutText()).toEqual(state)
    }
    await expectEqual(a, b)
    // Redo goes forwards and skips the start: after states 0, 1 and 2, the first redo must give 1
    // and the second 2.
    for (const state of states.slice(1)) {
      await raise(a, CARD_EVENT.HISTORY_CHANGE, { isRedo: true })
      expect(await withoutText()).toEqual(state)
    }
    await expectEqual(a, b)
  },
)

scenario('two who edit at once over a slow network that breaks end with one lesson', async ({ visit, tolerate }) => {
  tolerate(NETWORK_ERRORS)
  const { a, b, first } = await startTogether(visit)
  await raise(a, COMPONENT_EVENT.CREATE, { cardId: first, component: box('shape') })
  await expectEqual(a, b)
  // Returns the delay and not `editing`, because the result of evaluate has to be sent back from
  // the page as data.
  for (const page of [a, b]) await page.evaluate(() => Object.assign(editing, { delay: 300 }).delay)
  // Both set the same property at the same time. Either colour may win, but the two pages and the
  // school must agree on which.
  await Promise.all([
    raise(a, COMPONENT_EVENT.STYLES_UPDATE, fill('shape', 'blue')),
    raise(b, COMPONENT_EVENT.STYLES_UPDATE, fill('shape', 'green')),
  ])
  expect(findComponentById(await expectEqual(a, b), 'shape')?.styles.fill).toMatch(/blue|green/)

  // The seed is passed as an argument because a function sent to the page can't see the scenario's
  // variables.
  const play = (page: Page, firstSeed: number) =>
    page.evaluate(async (firstSeed) => {
      for (let seed = firstSeed; seed < firstSeed + 250; seed++) {
        // Not awaited, so an edit can start while earlier ones are still on their way.
        void editing.raise(...editing.randomEdit(editing.manager.lesson, seed))
        // With the seeds from 1 the link is cut at 90 and 180, with those from 1001 at 1080 and
        // 1170, so each page loses it twice and not in the same place.
        if (seed % 90 === 0) editing.cut()
        // Spread over time, so that edits, echoes and cuts cross.
        await new Promise((resolve) => setTimeout(resolve, 25))
      }
    }, firstSeed)
  await Promise.all([play(a, 1), play(b, 1001)])
  // The lesson began with two cards. More than that shows that the random edits really added to
  // it, so the equality isn't that of an untouched lesson.
  expect((await expectEqual(a, b)).cards.length).toBeGreaterThan(2)
})

scenario(
  'a board is the same once it is loaded again, and knows what of it is written in the lesson',
  async ({ visit }) => {
    const page = await arrive(visit, 'teacher')
    // Everything happens within one call in the page, since the managers can't be handed over to
    // the scenario. Only the readings come back, in this order.
    const [onBoard, reloaded, kept, written] = await page.evaluate(async () => {
      const { id } = await editing.createLesson()
      // Plays 250 random edits on a new connection, as the builder or as the presenter. The same
      // seeds choose in the same way, which helps in finding a failure again.
      const open = async (isPresenter: boolean, firstSeed: number) => {
        const manager = await editing.connect(id, { isPresenter })
        editing.manager = manager
        for (let seed = firstSeed; seed < firstSeed + 250; seed++) {
          const [type, data] = editing.randomEdit(manager.lesson, seed)
          // A drag clones, and nothing else that plays makes or writes anything.
          const isPlayed = (type === 'component:create' && seed % 3 === 0) || undefined
          // Edits to the lesson as a whole are left out here. Played clones are marked so; for the
          // rest the mark is undefined and not false.
          if (!type.startsWith('lesson')) await editing.raise(type, data, { isPlayed })
        }
        // Without this wait the next connection, or the reload, could miss edits that aren't
        // stored yet.
        while (manager.pendingSaves > 0) await new Promise((resolve) => setTimeout(resolve, 50))
        return manager
      }
      // Whatever came by playing lies above the rest once it is loaded.
      const read = ({ cards }: Lesson) =>
        cards
          .flatMap((card) => [card, ...(card.tracks ?? [])])
          .map(({ components }) =>
            components.map(({ id, ordinal, styles, blob }) => JSON.stringify([id, ordinal, styles, blob])).sort(),
          )
      // The builder goes first, so that the board has a written lesson beneath what is added on
      // it.
      const builder = await open(false, 1)
      builder.destroy()
      const board = await open(true, 1001)
      // Both are read before the reload, as the first is what the reloaded board is measured
      // against.
      const [shown, kept] = [read(board.lesson), read(board.keptLesson)]
      await board.link.reload()
      return [shown, read(board.lesson), kept, read(await editing.stored())]
    })
    expect(reloaded).toEqual(onBoard)
    expect(kept).toEqual(written)
    // Guards the two checks above: if nothing on the board differed from the written lesson, they
    // would hold without showing anything.
    expect(written).not.toEqual(onBoard)
  },
)

scenario(
  'what is done without the network arrives once, even after a restart of the school',
  async ({ visit, school, tolerate }) => {
    tolerate(NETWORK_ERRORS)
    const { a, b, first } = await startTogether(visit)
    await raise(a, COMPONENT_EVENT.CREATE, { cardId: first, component: box('echoed') })
    await expectEqual(a, b)

    // The page goes offline and the link is cut too, before anything is drawn, so the following
    // edits can't go out as they are made.
    await a.context().setOffline(true)
    await a.evaluate(() => editing.cut())
    for (let index = 0; index < 30; index++)
      await raise(a, COMPONENT_EVENT.CREATE, { cardId: first, component: box(`offline${index}`) })
    // Changes a shape that the school hasn't heard of yet, so the shape and its change must arrive
    // in the order in which they were made.
    await raise(a, COMPONENT_EVENT.STYLES_UPDATE, {
      component: { id: 'offline7' },
      changes: { styles: [{ property: 'left', value: 7 }] },
    })
    // The colleague goes on meanwhile. Her card must be there at the end beside the shapes made
    // offline.
    await raise(b, CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'colleagues' } })
    await expectEqual(b)
    await school.restart()
    // A locator looks anew at each use, so the same one later tells that the notice has gone.
    const notice = a.getByText('Your school can’t be reached')
    await notice.first().waitFor({ timeout: 30_000 })
    // dispatchEvent gives false when a listener has called preventDefault, which is how a page
    // asks before it is closed. Here it must ask, because work is still unsaved.
    expect(await a.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })))).toBe(false)

    await a.context().setOffline(false)
    const lesson = await expectEqual(a, b)
    // The middle card holds 'echoed' and the 30 shapes made offline, 31 in all. A shape sent twice
    // would make it more, a lost one fewer.
    expect(lesson.cards.map(({ components }) => components.length)).toEqual([0, 31, 0])
    expect(findComponentById(lesson, 'offline7')?.styles.left).toBe(7)
    await expect.poll(() => notice.count(), PATIENCE).toBe(0)
  },
)

scenario(
  'what one has written stays, whatever another has done to it without the network',
  async ({ visit, tolerate }) => {
    tolerate(NETWORK_ERRORS)
    const { a, b, first } = await startTogether(visit)
    // Replaces the whole content of a text, so two such edits to one text truly meet.
    const write = (id: string, value: string) => ({
      component: { id },
      changes: { blob: [{ property: 'content', value: `<p>${value}</p>` }] },
    })
    const text = (id: string) => ({ id, type: 'text', styles: {}, blob: { content: '<p>Our results</p>' } })
    // Three texts for three conflicts: 'both' is changed by both, 'kept' is removed by one and
    // changed by the other, and 'late' the other way round.
    await raise(a, COMPONENT_EVENT.BATCH_CREATE, {
      cardId: first,
      components: [text('both'), text('kept'), text('late')],
    })
    await raise(a, CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'empty' } })
    // Adding a card puts its maker on it, and a card that someone is on can't be removed. The
    // teacher steps back to the first card so that her colleague may remove 'empty'.
    await raise(a, CARD_EVENT.SELECTION_CHANGE, { card: { id: first }, replaceSelection: true })
    await expectEqual(a, b)

    await b.context().setOffline(true)
    await b.evaluate(() => editing.cut())
    // From here the colleague works without the network. Her card of her own has no conflict and
    // serves to check undo at the end.
    await raise(b, CARD_EVENT.ADD, { cardType: 'TEACHER', index: 3, card: { id: 'own' } })
    await raise(b, COMPONENT_EVENT.UPDATE, write('both', 'Our results (Dana)'))
    await raise(b, COMPONENT_EVENT.REMOVE, { component: { id: 'kept' } })
    await raise(b, CARD_EVENT.REMOVE, { card: { id: 'empty' } })
    await raise(b, COMPONENT_EVENT.UPDATE, write('late', 'By bus'))
    // The teacher's edits reach the school first, although they are made after the colleague's.
    await raise(a, COMPONENT_EVENT.UPDATE, write('both', 'Our results: twelve walk'))
    await raise(a, COMPONENT_EVENT.UPDATE, write('kept', 'Eight take the bus'))
    // Puts a text into the card that the colleague has removed offline, so the card must come back
    // or stay for it.
    await raise(a, COMPONENT_EVENT.CREATE, { cardId: 'empty', component: text('new') })
    await raise(a, COMPONENT_EVENT.REMOVE, { component: { id: 'late' } })
    // The teacher's side is stored before the colleague returns, so it is her edits that meet a
    // changed lesson.
    await expectEqual(a)
    await b.context().setOffline(false)

    // Both are told that something changed in the meantime, not just the one who was away.
    for (const page of [a, b]) await page.getByText(texts.error.changedSince).first().waitFor({ timeout: 45_000 })
    const lesson = await expectEqual(a, b)
    const contents = ['both', 'kept', 'late', 'new'].map((id) => findComponentById(lesson, id)?.blob.content)
    // The two changes to 'both' are merged: ': twelve walk' and ' (Dana)' were each added to 'Our
    // results'. For the others, writing wins over removal, whichever side removed.
    expect(contents).toEqual([
      '<p>Our results: twelve walk (Dana)</p>',
      '<p>Eight take the bus</p>',
      '<p>By bus</p>',
      '<p>Our results</p>',
    ])
    // Each takes back only their own words, and can still do so.
    await raise(b, CARD_EVENT.HISTORY_CHANGE)
    // After two undos the colleague's words are gone from 'both', though she made two removals in
    // between. Those were overruled and take up no undo of their own.
    await raise(b, CARD_EVENT.HISTORY_CHANGE)
    const undone = await expectEqual(b, a)
    // The space before '(Dana)' may stay behind, so the pattern allows for one.
    expect(findComponentById(undone, 'both')?.blob.content).toMatch(/^<p>Our results: twelve walk ?<\/p>$/)
    await raise(b, CARD_EVENT.HISTORY_CHANGE)
    // The third undo reaches her first offline edit and takes away the card she added.
    expect(findCardById(await expectEqual(b, a), 'own')).toBeUndefined()
  },
)

scenario("a card that a colleague is on stays, and a panel is its holder's until the tab closes", async ({ visit }) => {
  const { a, b, first } = await startTogether(visit)
  const background = { toolName: TOOL_NAME.CHANGE_BACKGROUND, card: { id: first } }
  // The colleague is on the card that she adds, without selecting it herself.
  await raise(b, CARD_EVENT.ADD, { cardType: 'TEACHER', index: 2, card: { id: 'second' } })
  const onSecond = () =>
    a.evaluate(() => editing.manager.getUsersCardSelections().second?.map(({ firstName }) => firstName))
  // Waits until the teacher's page knows who is on the card, for the refusal below rests on that.
  await expect.poll(onSecond, PATIENCE).toEqual(['Ravi'])
  // A refused edit is no exception: raise gives back the text that the user is told.
  expect(await raise(a, CARD_EVENT.REMOVE, { card: { id: 'second' } })).toBe(texts.error.removeCard.otherUser)

  await raise(a, CARD_EVENT.ACTIVATE_TOOL, background)
  // The colleague leaves and comes back after the panel was taken, so she has to learn on joining
  // that it is held.
  await b.evaluate(() => {
    editing.manager.destroy()
    return editing.open(editing.manager.lesson.id)
  })
  expect(await raise(b, CARD_EVENT.ACTIVATE_TOOL, background)).toBe(texts.error.cardBackground.otherUser)
  await expectEqual(a, b)
  // Leaving the page stands for closing the tab: the teacher does nothing to give the panel back.
  await a.goto('about:blank')
  // The colleague must be the last user left before she tries again, or the panel could still
  // count as held.
  await expect.poll(() => b.evaluate(() => editing.manager.getUsers().length), PATIENCE).toBe(1)
  await raise(b, CARD_EVENT.ACTIVATE_TOOL, background)
  expect(await b.evaluate(() => editing.tool)).toBe(TOOL_NAME.CHANGE_BACKGROUND)
})

scenario('when sharing ends, the colleague is sent home and changes nothing more', async ({ visit }) => {
  const { a, b, first } = await startTogether(visit)
  // Gives the address a mark that can be seen to vanish. replaceState sets it without any
  // navigation of its own.
  await b.evaluate(() => history.replaceState(null, '', '#!/elsewhere'))
  await share(a, false)
  await b.getByText(texts.openCollaboration.stopSharing).waitFor()
  expect(new URL(b.url()).hash).not.toContain('elsewhere')
  // She still tries an edit after being sent home, as a page that is slow to notice might.
  await raise(b, COMPONENT_EVENT.CREATE, { cardId: first, component: box('late') })
  await b.getByText(texts.error.notSaved).waitFor()
  // The school's lesson is what the teacher shows, and the colleague's page must match it: the
  // refused shape may not linger there either.
  expect(await expectEqual(a)).toEqual(await shown(b))
})
