/*
 * Lets two pages edit the same lesson and checks what becomes of changes made by a page that
 * hasn't seen the latest ones. startApart opens both pages, reads the revision they share and
 * returns two senders that put that revision and a page signature on each message. A test that
 * sends through `here` and then through `late` so plays a page that comes back with old knowledge.
 * The results are read from the answer to a message, from what the first page hears, and from the
 * lesson loaded afresh. Tests about limits and about selections on two devices open their pages
 * themselves.
 */
import { expect, test, vi } from 'vitest'
import { cloneCard } from '#lesson/model/cloneCard.ts'
import { findCardById, findComponentById } from '#lesson/model/findCardById.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { box, outline } from '#lesson/model/testing/sampleLesson.ts'
import { DEFAULT_THEME_ID } from '#lesson/themes/theme.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { DARK_THEME_ID } from '../themes/schoolThemes.ts'
import { loadLesson, openEditor, startWithLesson } from './testLessons.ts'

// With `spy`, the real function still runs and its calls are recorded. The other tests therefore
// get true cleaning, and one test below can count the calls.
vi.mock('../../richText/cleanRichText.ts', { spy: true })

/** Two pages that have seen the lesson as it is now; the second one's connection is then lost for a while. */
async function startApart() {
  // The order matters here: collaboration is opened before the colleague's page, and the revision
  // is read after both, so nothing done in this set-up counts as unseen.
  const { server, teacher, colleague } = await startWithLesson()
  const here = await openEditor(server, teacher)
  await here.send('lessonShareUpdate', { openCollaboration: true })
  const away = await openEditor(server, colleague)
  const { revision: seen } = await loadLesson(teacher)
  // Reading the bodies also uses them up. What `heard` returns later starts after the set-up.
  await Promise.all([here.bodies(), away.bodies()])
  return {
    // `seen` stays the same for all messages of a test, so a page's own earlier messages are newer
    // than it too. The signature keeps them apart: spareWritten looks only at what other pages
    // have written.
    here: (type: string, data: object) => here.send(type, data, { signature: 'here', seen }),
    // The connection isn't really cut. An old `seen` on a message that arrives now is what makes
    // the page late.
    late: (type: string, data: object) => away.send(type, data, { signature: 'away', seen }),
    heard: here.bodies,
    load: () => loadLesson(teacher),
    /** By which messages the lesson has something from that page in it. */
    findTaken: async (signature: string) => {
      // Asks with the same signature and revision as the senders use, so the answer covers just
      // what that page has written since startApart.
      const { data } = await teacher('POST /lesson/findById', { id: 'lesson', page: { signature, seen } })
      return (data as { taken: string[] }).taken
    },
  }
}

/**
 * `old` is the text that the sender began with, and the difference to `value` is what the sender
 * has changed. When it's left out, the message claims that the text was empty.
 */
const write = (id: string, value: string, old = '') => ({ id, blob: [{ property: 'content', old, value }] })

test('what two have written into one text stays, and both pages hear the whole of it', async () => {
  const { here, late, heard, load, findTaken } = await startApart()
  await here('componentUpdate', write('one', '<p>Our results</p>'))
  await here('componentUpdate', write('one', '<p>Our results: twelve walk</p>', '<p>Our results</p>'))
  // Both pages start from "Our results". One has added ": twelve walk" and this one adds "
  // (Dana)", so the joined text has to hold both additions.
  const echo = await late('componentUpdate', write('one', '<p>Our results (Dana)</p>', '<p>Our results</p>'))
  // The `old` text here was never stored as such, because the stored one has ": twelve walk" in
  // it. The addition ", Li" still has to find its place inside the brackets.
  await late('componentUpdate', write('one', '<p>Our results (Dana, Li)</p>', '<p>Our results (Dana)</p>'))

  expect(await findTaken('away')).toHaveLength(2)
  expect(await findTaken('away')).toContain(echo?._uid)
  const joined = '<p>Our results: twelve walk (Dana)</p>'
  expect(echo?.data).toMatchObject({ blob: [{ value: joined }] })
  // The last message heard is the second late update, so the one before it is the first. It must
  // carry the joined text, not the shorter one that was sent.
  expect((await heard()).at(-2)?.data).toMatchObject({ blob: [{ value: joined }] })
  expect(findComponentById(await load(), 'one')?.blob.content).toBe('<p>Our results: twelve walk (Dana, Li)</p>')

  await here('cardNoteUpdate', { id: 'a1', notes: '<p>Slowly</p>', old: '' })
  await late('cardNoteUpdate', { id: 'a1', notes: '<p>Bring chalk</p>', old: '' })
  // Both notes claim an empty text before them, so neither replaces the other, and the one that
  // arrived first stays in front.
  expect(findCardById(await load(), 'a1')?.notes).toBe('<p>Slowly</p><p>Bring chalk</p>')
  // Whoever takes back the first note had none before it.
  await late('cardUpdate', { id: 'a1', properties: [{ property: 'notes', old: '<p>Bring chalk</p>' }] })
  // The change names an old text and no new one, so just that paragraph is taken out and the other
  // page's note stays.
  expect(findCardById(await load(), 'a1')?.notes).toBe('<p>Slowly</p>')

  const old = { description: '', notes: '' }
  await here('lessonMetaUpdate', { properties: { description: 'For 5B', notes: '<p>Twice</p>' }, old })
  await late('lessonMetaUpdate', { properties: { description: 'Two hours', notes: '<p>Chalk</p>' }, old })
  // The description is plain text and is joined by a line break, while the notes are rich text and
  // follow each other as paragraphs.
  expect(await load()).toMatchObject({ description: 'For 5B\nTwo hours', notes: '<p>Twice</p><p>Chalk</p>' })
})

test('a change of thousands of components that are gone keeps nobody waiting', { timeout: 12_000 }, async () => {
  const { here } = await startApart()
  // Leaves five removed texts of 900,000 characters, 4.5 million in all. Reading them again for
  // each of the 2000 ids below would mean 9 billion characters, which the time limit is there to
  // catch.
  for (const id of ['r1', 'r2', 'r3', 'r4', 'r5']) {
    const component = { id, type: 'text', blob: { content: 'a'.repeat(900_000) } }
    await here('componentCreate', { cardId: 'a2', component })
    await here('componentRemove', { id })
  }
  const components = Array.from({ length: 2000 }, (_, index) => write(`gone${index}`, 'a'))
  expect(await here('componentBatchUpdate', { components })).toMatchObject({ errorMsg: LESSON_REFUSAL.GONE })
})

test('of what is removed only so much is kept, also where each removal follows something new', async () => {
  const { server, teacher } = await startWithLesson()
  const page = await openEditor(server, teacher)
  const sql = "INSERT INTO lesson_removed VALUES ('lesson', 0, 'page', ?, ?)"
  // Puts in one huge removal at revision 0, older than any that the page makes, so it has to be
  // the first to go.
  server.db.run(sql, server.now(), ' '.repeat(20_000_000))
  await page.send('componentRemove', { id: 'one' })
  // Removals are the 1st, 3rd, 5th and so on up to the 31st message. Tidying up that ran only at
  // even counts would never meet one.
  for (let count = 0; count < 15; count++) {
    const id = `new${count}`
    await page.send('componentCreate', { cardId: 'a2', component: { id, type: 'text', blob: { content: 'a' } } })
    await page.send('componentRemove', { id })
  }
  // The smallest revision left is 1, so the row at 0 is gone and the first real removal is still
  // kept.
  expect(server.db.one('SELECT min(revision) AS first FROM lesson_removed')).toEqual({ first: 1 })
})

test('a theme that somebody chooses while away takes no words of others', async () => {
  const { here, late, load } = await startApart()
  const coloured = (color: string, text: string) => `<p><span style="color:${color}">${text}</span></p>`
  const [white, violet] = ['#ffffff', '#3d2b57']
  const text = (id: string, more: object) => ({ id, type: 'text', elementType: 'title', ...more })
  await here('lessonThemeUpdate', { themeId: DARK_THEME_ID })
  await here('cardUpdate', { id: 'a2', properties: { layoutName: 'title' } })
  await here('componentCreate', {
    cardId: 'a2',
    component: text('t', { blob: { content: coloured(white, 'Results') } }),
  })
  // The template marks the text as a mere hint. Once somebody writes into it, the words replace
  // the hint and the style goes, as the next messages do.
  const hint = { template: { content: '<p></p>', placeholder: '<p>Title</p>' } }
  await here('componentCreate', {
    cardId: 'a2',
    component: text('h', { styles: hint, blob: { content: '<p>Title</p>' } }),
  })
  // The other page has seen all this before it lost its connection.
  await here('componentUpdate', write('t', coloured(white, 'Results: twelve walk'), coloured(white, 'Results')))
  await here('componentUpdate', write('h', coloured(white, 'Journeys'), '<p>Title</p>'))
  await here('componentStylesUpdate', { id: 'h', styles: [{ property: 'template' }] })
  // The page has worked out these changes from its old state: it recolours "Results" without the
  // added words and still takes `h` for an unfilled hint.
  await late('lessonThemeUpdate', {
    themeId: DEFAULT_THEME_ID,
    theme: { content: { title: { elements: { title: { fontColor: violet } } } } },
    componentStyleChanges: [{ id: 'h', styles: [{ property: 'template.content', value: '<p> </p>' }] }],
    componentBlobChanges: [
      write('t', coloured(violet, 'Results'), coloured(white, 'Results')),
      write('h', '<p>A title</p>', '<p>Title</p>'),
    ],
  })
  const [title, other] = ['t', 'h'].map((id) => load().then((lesson) => findComponentById(lesson, id)))
  // Only the colour is taken from the late change, and the words ": twelve walk" stay.
  expect((await title)?.blob.content).toBe(coloured(violet, 'Results: twelve walk'))
  expect(await other).toMatchObject({ styles: {}, blob: { content: coloured(white, 'Journeys') } })
  // An empty object in toMatchObject fits any styles, so the absence of the template needs a check
  // of its own.
  expect((await other)?.styles).not.toHaveProperty('template')
})

test('what one has written on is not removed by who was away, and what nobody has touched is', async () => {
  const { here, late, load } = await startApart()
  await here('componentUpdate', write('one', '<p>Bus</p>'))
  await here('componentCreate', { cardId: 'a2', component: box('new') })
  // Moving a component doesn't count as writing on it, which is why `b1`, the card of `four`, can
  // still be removed below.
  await here('componentStylesUpdate', { id: 'four', styles: { left: 7 } })
  await here('cardCreate', { id: 'b2', card: { id: 'b2', type: 'TEACHER', components: [] } })
  await here('studentCardMove', { cardId: 's1', to: 'b2' })

  const refused = { isError: true, errorMsg: LESSON_REFUSAL.CHANGED_SINCE }
  expect(await late('componentRemove', { id: 'one' })).toMatchObject(refused)
  expect(await late('cardRemove', { id: 'a2' })).toMatchObject(refused)
  expect(await late('cardRemove', { id: 'b2' })).toMatchObject(refused)
  // Of two ids one is spared, so the message goes on with `two` alone and is marked. Had none been
  // left, it would have been refused like the single removal above.
  expect(await late('componentBatchRemove', { components: ['one', 'two'] })).toMatchObject({
    isSpared: true,
    data: { components: ['two'] },
  })
  expect(await late('cardRemove', { id: 'b1' })).not.toHaveProperty('isError')
  const lesson = await load()
  expect(['a2', 'b1'].map((id) => findCardById(lesson, id)?.id)).toEqual(['a2', undefined])
  expect(findCardById(lesson, 'a1')?.components.map(({ id }) => id)).toEqual(['one', 'ink'])
})

test('what somebody has selected is not cleared away under their hands', async () => {
  const { here, late, load } = await startApart()
  // Nothing is written here. The selection alone puts `one` in the other page's hands, and so
  // spares it even from a sender who knows the latest revision.
  await late('componentSelect', { cardId: 'a1', components: ['one'], selected: true })
  const cleared = await here('componentBatchRemove', { components: ['one', 'two'] })
  expect(cleared).toMatchObject({ isSpared: true, data: { components: ['two'] } })
  const refused = { isError: true, errorMsg: LESSON_REFUSAL.CHANGED_SINCE }
  expect(await here('componentRemove', { id: 'one' })).toMatchObject(refused)
  // A selection holds off others only, so the page that made it can remove the component.
  expect(await late('componentRemove', { id: 'one' })).not.toHaveProperty('isError')
  expect(findComponentById(await load(), 'one')).toBeUndefined()
})

test('what a teacher has left selected on another device is cleared from this one', async () => {
  const { server, teacher } = await startWithLesson()
  // The second sign-in belongs to the same teacher, so the selection there isn't somebody else's.
  const [here, there] = [await openEditor(server, teacher), await openEditor(server, await server.signIn('teacher'))]
  await there.send('componentSelect', { cardId: 'a1', components: ['one'], selected: true })
  expect(await here.send('componentRemove', { id: 'one' })).not.toHaveProperty('isError')
})

test('what was removed while somebody else wrote on it is back with the new words, and who removed it hears so', async () => {
  const { here, late, heard, load } = await startApart()
  await here('componentRemove', { id: 'four' })
  await here('cardRemove', { id: 'b1' })
  await here('componentRemove', { id: 'one' })
  // Empties the list of messages, so that the next reading has only what the late text sets off.
  await heard()
  await late('componentUpdate', write('four', '<p>Late</p>'))

  // The card has to come before its component, and the component before the new words, or a page
  // would get changes for something it doesn't have. The removed `one` stays away, as nobody wrote
  // on it.
  expect(await heard()).toMatchObject([
    { type: 'cardCreate', removedBy: 'here' },
    { type: 'componentCreate', removedBy: 'here' },
    { type: 'componentUpdate', signature: 'away' },
  ])
  const lesson = await load()
  expect(findCardById(lesson, 'b1')?.components).toMatchObject([{ id: 'four', blob: { content: '<p>Late</p>' } }])
  // The student card goes first, and then the card that it lay below.
  await here('cardRemove', { id: 's1' })
  await here('cardRemove', { id: 'a1' })
  await late('componentUpdate', write('three', '<p>Late</p>'))
  expect(findCardById(await load(), 's1')).toMatchObject({ teacherCard: { id: 'a1' }, components: [{ id: 'three' }] })
  // Whoever has removed a text themselves means it, even if its last letters come after it.
  expect(await here('componentUpdate', write('one', '<p>x</p>'))).toMatchObject({ errorMsg: LESSON_REFUSAL.GONE })
})

test('texts that come back are not cleaned once more, as a thousand would keep everybody waiting', async () => {
  const { here, late, load } = await startApart()
  const content = '<p>Twelve walk</p>'
  await here('componentCreate', { cardId: 'a2', component: { id: 'long', type: 'text', blob: { content } } })
  await here('componentRemove', { id: 'long' })
  // Forgets the calls made while `long` was created, so any call counted below comes from bringing
  // it back.
  vi.mocked(cleanRichText).mockClear()
  await late('componentUpdate', { id: 'long', blob: [{ property: 'bubbleContent', value: 'Ours' }] })

  expect(findComponentById(await load(), 'long')?.blob).toMatchObject({ content, bubbleContent: 'Ours' })
  expect(cleanRichText).not.toHaveBeenCalled()
})

test('a student card whose place was given away is back as a card of its own', async () => {
  const { here, late, load } = await startApart()
  await here('cardRemove', { id: 's1' })
  await here('swapTeacherToStudent', { cardId: 'a2', to: 'a1' })
  await late('componentUpdate', write('three', '<p>Late</p>'))
  // Brackets hold the student card below a teacher card. `a2` has taken the place below `a1`, so
  // `s1` returns beside it and pushes nobody out.
  expect(outline(await load())).toBe('A a1(a2) s1 B b1')
})

test('the later of two student cards for one card is a card of its own, with all that is on it', async () => {
  const { here, late, load } = await startApart()
  const make = (id: string) => ({ id, card: { id, type: 'STUDENT', teacherCard: { id: 'a2' }, components: [] } })
  await here('cardCreate', make('first'))
  await late('cardCreate', make('late'))
  // The late page doesn't know that its card was placed elsewhere. Its id is unchanged, so the
  // component still finds it.
  await late('componentCreate', { cardId: 'late', component: box('new') })
  const lesson = await load()
  expect(outline(lesson)).toBe('A a1(s1) a2(first) late B b1')
  expect(findComponentById(lesson, 'new')).toBeDefined()
})

test('a copy is of the card as its page has seen it, and has the ids by which that has written on it already', async () => {
  const { here, late, load } = await startApart()
  const seen = await load()
  await here('componentRemove', { id: 'one' })
  await here('cardRemove', { id: 'a1' })
  await here('swapTeacherToStudent', { cardId: 'b1', to: 'a2' })
  await late('cardClone', { id: 'a1', cloneId: 'copy' })
  await late('cardClone', { id: 'b1', cloneId: 'other' })
  // Works out the copy from the lesson as it was before the removals. cloneCard must give the same
  // ids for the same card and clone id, or the late page's next message would miss its target.
  const made = cloneCard(findCardById(seen, 'a1')!, 'copy')
  await late('componentUpdate', write(made.components[0]!.id, '<p>Late</p>'))

  const lesson = await load()
  // `a1` is gone, but its copy has its student card with it. `other` stands as a card of its own,
  // as `b1` did when the late page last saw it.
  expect(outline(lesson)).toBe(`A a2(b1) other copy(${made.tracks![0]!.id}) B`)
  expect(findCardById(lesson, 'copy')?.components.map(({ id }) => id)).toEqual(made.components.map(({ id }) => id))
  expect(findCardById(lesson, 'copy')?.components[0]?.blob.content).toBe('<p>Late</p>')
})
