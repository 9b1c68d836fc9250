/*
 * Drives a test server through the message bus as several open pages at once, and checks three
 * things for each message: the answer to its sender, what other pages hear, and what the database
 * holds afterwards. Pages opened with the same signed-in asker share one session, as tabs do,
 * while a new sign-in is another session. `bodies` hands out what has arrived since it was last
 * asked, so tests call it just to empty it before the part that counts. Time passes only where a
 * test moves the server's clock by `wait`.
 */
import { randomBytes } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { findComponentById } from '#lesson/model/findCardById.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { box, outline, sampleLesson } from '#lesson/model/testing/sampleLesson.ts'
import { DEFAULT_THEME_ID } from '#lesson/themes/theme.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { findUserByLogin } from '../../auth/users.ts'
import { packText } from '../../codec/packText.ts'
import { spendOnWork } from '../../http/DailyAllowance.ts'
import { startTestServer } from '../../testServer.ts'
import { loadLesson, openEditor, startWithLesson } from './testLessons.ts'

/**
 * The teacher shares before the colleague's page opens, as the colleague may edit only a shared
 * lesson. Sharing takes the lesson to revision 1, which later revision numbers count from, and
 * both pages are emptied so that a test sees its own messages only.
 */
async function startTogether() {
  const { server, teacher, colleague } = await startWithLesson()
  const a = await openEditor(server, teacher)
  await a.send('lessonShareUpdate', { openCollaboration: true })
  const b = await openEditor(server, colleague)
  await Promise.all([a.bodies(), b.bodies()])
  return { server, teacher, colleague, a, b }
}

test('what is relayed gives a page the lesson that the rows hold', async () => {
  const { server, teacher, a, b } = await startTogether()
  const text = {
    id: 'text',
    type: 'ddb385b7c54c47e4b14e1791d014c390',
    blob: { content: '<p>a<script>x()</script></p>' },
  }
  // The order matters. Card 'a1' still holds the student card 's1' when it is cloned, so the copy
  // gets a nested card of its own with a new id of 32 characters. Then 'a2' moves into 'b1' and
  // 's1' out behind 'B', and removing 'B' leaves both 's1' and 'b1' in place.
  for (const [type, data] of [
    ['componentCreate', { cardId: 'a1', component: text, index: 0 }],
    ['componentUpdate', { id: 'two', blob: [{ property: 'content', value: '<img src=x onerror=y>' }] }],
    ['cardUpdate', { id: 'A', properties: { name: 'Section '.repeat(100_000) } }],
    ['componentRemove', { id: 'one' }],
    ['cardClone', { id: 'a1', cloneId: 'copy' }],
    ['swapTeacherToStudent', { cardId: 'a2', to: 'b1' }],
    ['swapStudentToTeacher', { cardId: 's1', to: 'B' }],
    ['cardRemove', { id: 'B' }],
    ['lessonAspectRatioUpdate', { styles: { cardAspectRatio: '21:9' } }],
    ['lessonThemeUpdate', { themeId: DEFAULT_THEME_ID, theme: { name: 'Forged' } }],
  ] as const) {
    expect(await a.send(type, data), type).not.toHaveProperty('isError')
  }
  // The second page's view is rebuilt from the sample lesson by nothing but the relayed messages,
  // so anything the server cleaned or cut without passing it on would show as a difference from
  // the stored lesson.
  const seen = (await b.bodies()).reduce(applyLessonMessage, sampleLesson())
  // The revision is raised directly in the row, so that a copy kept under the earlier revision
  // can't stand in for what the rows hold.
  server.db.run('UPDATE lesson SET revision = revision + 1')
  const stored = await loadLesson(teacher)

  expect([stored.cards, stored.theme]).toEqual([seen.cards, seen.theme])
  expect(outline(stored)).toMatch(/^A a1 copy\(\w{32}\) s1 b1\(a2\)$/)
  // The page sent the default theme's id with a forged name; the server's own theme wins. The
  // section name of 800,000 characters is cut to 1000.
  expect(stored.theme?.name).toBe('Light')
  expect(stored.cards[0]!.name).toHaveLength(1000)
  expect(['text', 'two'].map((id) => findComponentById(stored, id)?.blob.content)).toEqual([
    '<p>a</p>',
    '<img src="x">',
  ])
})

test('a message that comes again is applied once, and only its sender hears of it again', async () => {
  const { teacher, a, b } = await startTogether()
  // Packed data replaces the plain form, so the flag `uncompressed` is taken away. The fixed
  // `_uid` is what makes the second sending a repetition.
  const packed = {
    _uid: 'once',
    uncompressed: undefined,
    data: packText(JSON.stringify({ lessonId: 'lesson', id: 'a2' })),
  }
  await a.send('cardClone', {}, packed)
  expect(await a.send('cardClone', {}, packed)).toMatchObject({ repeated: true, revision: 2 })
  expect(await b.bodies()).toMatchObject([{ type: 'cardClone', revision: 2, collaborationToken: `${a.sessionId}:` }])
  // The sample has five cards at the top level and one copy is added; a second application would
  // have left seven.
  expect((await loadLesson(teacher)).cards).toHaveLength(6)
})

// The bytes are random, so packing hardly shrinks the photo's 400,000 characters of base64. The
// text has 145,000 characters and comes back without its attributes. The third column holds only
// what differs once stored.
test.each([
  ['photo', { url: `data:image/png;base64,${randomBytes(300_000).toString('base64')}` }, {}],
  ['text', { content: '<p onclick="steal()">Rain</p>'.repeat(5000) }, { content: '<p>Rain</p>'.repeat(5000) }],
])(
  'what a page says right after a long %s comes after it',
  async (type, sent, stored) => {
    const { teacher, a } = await startTogether()
    const data = { lessonId: 'lesson', cardId: 'a1', component: { id: 'long', type, blob: sent } }
    await a.send('componentCreate', {}, { uncompressed: undefined, data: packText(JSON.stringify(data)) })
    // This names a component that exists only after the long message has been applied. If it
    // overtook that message, it would be refused and `left` would never become 7.
    await a.send('componentStylesUpdate', { id: 'long', styles: { left: 7 } })
    const find = async () => findComponentById(await loadLesson(teacher), 'long')
    // The long message may take a while, so the stored lesson is asked until it fits. The test's
    // own limit of 90 seconds is longer than this one, so a failure shows the last state found.
    await expect.poll(find, { timeout: 60_000 }).toMatchObject({ styles: { left: 7 }, blob: { ...sent, ...stored } })
  },
  90_000,
)

// Each row has a type, its data, the refusal expected and, in one case, envelope fields that
// replace the usual ones. The colleague sends them all: she may edit but not share, hence the
// refusal of `lessonShareUpdate`. The new card is refused because it brings a component 'one', an
// id the lesson has already.
test.each<[string, object, string, object?]>([
  ['componentUpdate', { id: 'one', blob: [{ property: '__proto__.polluted', value: 1 }] }, LESSON_REFUSAL.NOT_SAVED],
  ['componentUpdate', { id: 'one', blob: { ['a.'.repeat(100)]: 1 } }, LESSON_REFUSAL.NOT_SAVED],
  [
    'cardUpdate',
    { id: 'a1', properties: [{ property: 'constructor.prototype.x', value: 1 }] },
    LESSON_REFUSAL.NOT_SAVED,
  ],
  ['componentRemove', {}, LESSON_REFUSAL.TOO_LARGE, { uncompressed: undefined, data: ['broken'] }],
  ['componentCreate', { cardId: 'a1', component: { type: 'text' } }, LESSON_REFUSAL.NOT_SAVED],
  ['cardCreate', { card: { id: 'new', type: 'TEACHER', components: [box('one')] } }, LESSON_REFUSAL.NOT_SAVED],
  [
    'cardAddAnnotations',
    { cardId: 'a1', components: [{ id: 'ink', type: 'scribble', blob: { __groups: [null] } }] },
    LESSON_REFUSAL.NOT_SAVED,
  ],
  ['cardSelect', { id: '__proto__' }, LESSON_REFUSAL.NOT_SAVED],
  ['lessonLeave', {}, LESSON_REFUSAL.NOT_SAVED],
  ['componentCreate', { cardId: 'gone', component: box('new') }, LESSON_REFUSAL.CARD_NOT_FOUND],
  ['componentStylesUpdate', { id: 'gone', styles: [] }, LESSON_REFUSAL.GONE],
  ['cardRemove', { id: 'A' }, LESSON_REFUSAL.CARD_NOT_REMOVED],
  ['lessonShareUpdate', { openCollaboration: false }, LESSON_REFUSAL.SHARING_DENIED],
])('%s %j is refused to its sender alone', async (type, data, errorMsg, envelope) => {
  const { server, teacher, a, b } = await startTogether()
  const before = await loadLesson(teacher)
  expect(await b.send(type, data, { signature: 'b', ...envelope })).toMatchObject({
    type,
    signature: 'b',
    isError: true,
    errorMsg,
  })
  // The other page hears nothing, and the lesson is compared as a whole, so a refused message must
  // not even raise the revision.
  expect([await a.bodies(), await loadLesson(teacher)]).toEqual([[], before])
  expect(server.told.filter((text) => text.includes('Error'))).toEqual([])
})

test("a teacher's text that is too long to be cleaned is refused as too large", async () => {
  const { a } = await startTogether()
  const blob = [{ property: 'content', value: '&'.repeat(61_000) }]
  await a.send('componentUpdate', { id: 'one', blob })
  // Long texts are read in another thread.
  const refusal = expect.objectContaining({ errorMsg: LESSON_REFUSAL.TOO_LARGE })
  await expect.poll(a.bodies).toContainEqual(refusal)
})

test('on a full disk nothing is stored by half, whoever saves hears why, and all can still read', async () => {
  const { server, teacher, a } = await startTogether()
  const before = await loadLesson(teacher)
  const pages = server.db.value<number>('PRAGMA page_count')!
  server.db.one(`PRAGMA max_page_count = ${pages}`)
  const value = 'a'.repeat(90_000)
  const blob = [{ property: 'content', value }]
  expect(await a.send('componentUpdate', { id: 'one', blob })).toMatchObject({ errorMsg: MESSAGE_KEYS.noRoom })
  const refused = { status: 409, errorMsgKeys: [MESSAGE_KEYS.noRoom] }
  const another = { ...sampleLesson(), id: 'another', notes: value }
  expect(await teacher('POST /lesson/saveLesson', another)).toMatchObject(refused)
  server.wait(60_000)
  expect(await loadLesson(teacher)).toEqual(before)

  // The same message goes through once there is room, so the failed attempt has left nothing
  // behind that stands in its way.
  server.db.one('PRAGMA max_page_count = 1000000')
  expect(await a.send('componentUpdate', { id: 'one', blob })).not.toHaveProperty('isError')
})

test("the first taker holds a panel until the session's last tab with it has gone, and a newcomer is told", async () => {
  const { server, teacher, colleague, a, b } = await startTogether()
  const background = { id: 'a1', selected: true }
  await a.send('cardBackgroundSelect', background)
  await a.send('cardSelect', { id: 's1', userToken: 'secret' })
  expect(JSON.stringify(await b.bodies())).not.toContain('secret')
  expect(await b.send('cardBackgroundSelect', background)).toMatchObject({
    errorMsg: 'lesson.error.cardBackground.otherUser',
  })
  expect(await b.send('cardRemove', { id: 'a1' })).toMatchObject({ errorMsg: LESSON_REFUSAL.CARD_IN_USE })
  const cards = { a1: { backgroundSelectedBy: a.sessionId }, s1: { users: [a.sessionId] } }
  // A newcomer learns who holds what from `collabState`. The revision is still 1, since selecting
  // changes nothing that is stored.
  expect(await (await openEditor(server, colleague)).bodies()).toMatchObject([{ revision: 1, collabState: { cards } }])

  // This tab belongs to the same session as the first page, so it may take the panel as well, and
  // the colleague stays locked out after the first page closes.
  const secondTab = await openEditor(server, teacher)
  await secondTab.send('cardBackgroundSelect', background)
  await b.bodies()
  a.bus.close()
  expect(await b.send('cardBackgroundSelect', background)).toHaveProperty('isError')
  secondTab.bus.close()
  // Closing is noticed a little later, hence the waiting. The colleague hears `lessonLeave` only
  // now that no tab of the session is left.
  await vi.waitFor(async () =>
    expect(await b.bodies()).toMatchObject([{ type: 'lessonLeave', data: { [a.sessionId]: {} } }]),
  )
  expect(await b.send('cardBackgroundSelect', background)).not.toHaveProperty('isError')
})

test('a panel that a teacher has left open on another device opens on this one', async () => {
  const { server, a, b } = await startTogether()
  // A second sign-in of the same teacher is another session but the same person, so the panel
  // opens here too. When the first device lets go, this one still holds it against the colleague.
  const here = await openEditor(server, await server.signIn('teacher'))
  const open = { id: 'a1', selected: true }
  await a.send('cardNoteSelect', open)
  expect(await here.send('cardNoteSelect', open)).not.toHaveProperty('isError')
  await a.send('cardNoteSelect', { ...open, selected: false })
  expect(await b.send('cardNoteSelect', open)).toHaveProperty('isError')
})

test('a page that was left open holds nothing once its sign-in has ended', async () => {
  const { server, a, b } = await startTogether()
  const background = { id: 'a1', selected: true }
  await a.send('cardSelect', { id: 'a1' })
  await a.send('componentSelect', { cardId: 'a1', components: ['one'], selected: true })
  await a.send('cardBackgroundSelect', background)
  // Twenty idle minutes don't end a sign-in, forty do. The colleague's own message in between
  // keeps hers alive, so after the second wait only the first page's holds are gone, and the
  // message that finds this out is preceded by `lessonLeave`.
  server.wait(20 * 60_000)
  expect(await b.send('cardBackgroundSelect', background)).toHaveProperty('isError')
  await b.bodies()
  server.wait(20 * 60_000)
  expect(await b.send('cardBackgroundSelect', background)).not.toHaveProperty('isError')
  expect(await b.bodies()).toMatchObject([{ type: 'lessonLeave', data: { [a.sessionId]: {} } }, {}])
  expect(await b.send('cardRemove', { id: 'a1' })).not.toHaveProperty('isError')
})

test('what a page had selected and opened is free once it is closed, and what another tab holds is not', async () => {
  const { server, teacher, a, b } = await startTogether()
  const tab = await openEditor(server, teacher)
  const notes = { id: 'a1', selected: true }
  await a.send('componentSelect', { components: ['one', 'two'], selected: true })
  await a.send('cardNoteSelect', notes)
  // Both tabs have 'two' selected, so when the first closes only 'one' is let go. The others hear
  // it as ordinary deselecting in that session's name, and not as `lessonLeave`, because a tab
  // remains.
  await tab.send('componentSelect', { components: ['two'], selected: true })
  await b.bodies()
  await a.bus.close()
  await vi.waitFor(async () =>
    expect(await b.bodies()).toMatchObject([
      {
        type: 'componentSelect',
        collaborationToken: `${a.sessionId}:`,
        data: { components: ['one'], selected: false },
      },
      { type: 'cardNoteSelect', data: { id: 'a1', selected: false } },
    ]),
  )
  expect(await b.send('cardNoteSelect', notes)).not.toHaveProperty('isError')
})

test('a card stays while a colleague has it open in any tab, as on the board beside her builder', async () => {
  const { server, teacher, a: board, b } = await startTogether()
  const builder = await openEditor(server, teacher)
  // `replaceSelection` replaces what this page had open, not what its session had. So 'a2' on the
  // board stays in use after the builder opens 'a1', and becomes removable only when the board
  // itself moves on to 'b1'.
  const open = (page: typeof board, id: string) => page.send('cardSelect', { id, replaceSelection: true })
  await open(board, 'a2')
  await open(builder, 'a1')
  const remove = async (id: string) => (await b.send('cardRemove', { id }))?.errorMsg
  expect([await remove('a2'), await remove('a1')]).toEqual([LESSON_REFUSAL.CARD_IN_USE, LESSON_REFUSAL.CARD_IN_USE])
  await open(board, 'b1')
  expect(await remove('a2')).toBeUndefined()
})

test('sharing opens a lesson to staff only, and its end shuts the colleague out', async () => {
  const { server, teacher, a, b } = await startTogether()
  const student = await openEditor(server, await server.signIn('student1'))
  expect(await student.send('componentRemove', { id: 'one' })).toMatchObject({ errorMsg: LESSON_REFUSAL.ACCESS_DENIED })
  await student.bodies()

  await a.send('lessonShareUpdate', { openCollaboration: false })
  await a.send('componentRemove', { id: 'two' })
  // The colleague still hears that sharing has ended, with her session among those who lost the
  // right. Of the removal that follows she gets an error instead of its content.
  expect(await b.bodies()).toMatchObject([{ type: 'lessonShareUpdate', lostBy: [b.sessionId] }, { isError: true }])
  expect(await b.send('componentRemove', { id: 'one' })).toMatchObject({ errorMsg: LESSON_REFUSAL.ACCESS_DENIED })
  expect(findComponentById(await loadLesson(teacher), 'one')).toBeDefined()
  expect(await student.bodies()).toEqual([])
})

test('what a student has packed is unpacked no further than it may be sent plain', async () => {
  const server = await startTestServer()
  const ask = await server.signIn('student1')
  await ask('POST /lesson/saveLesson', { id: 'own', cards: [{ id: 'card', type: 'TEACHER' }] })
  const student = await openEditor(server, ask, 'own')
  // A run of one letter packs to very little, so these limits can only be met by counting the
  // unpacked length. A bus message of 1,100,000 characters is too large, while the route that
  // saves a card refuses 200,000 already.
  const pack = (length: number) => packText(JSON.stringify({ id: 'card', any: 'a'.repeat(length) }))
  const update = (length: number) => student.send('cardUpdate', {}, { uncompressed: undefined, data: pack(length) })
  // It would be refused for its shape if it was read.
  expect([await update(1000), await update(1_100_000)]).toMatchObject([
    { errorMsg: LESSON_REFUSAL.NOT_SAVED },
    { errorMsg: LESSON_REFUSAL.TOO_LARGE },
  ])
  const save = (length: number) => ask('POST /card/saveOrUpdate', { lessonId: 'own', compressedCardData: pack(length) })
  expect([await save(1000), await save(200_000)]).toMatchObject([{ status: 200 }, { status: 400 }])
})

test('a student who has sent too much today hears why a lesson takes no more', async () => {
  const server = await startTestServer()
  const ask = await server.signIn('student1')
  await ask('POST /lesson/saveLesson', { id: 'own', cards: [{ id: 'card', type: 'TEACHER' }] })
  const student = await openEditor(server, ask, 'own')
  const note = () => student.send('cardNoteUpdate', { id: 'card', notes: '<p>Rain</p>' })
  expect(await note()).not.toHaveProperty('isError')
  const id = server.db.value<string>("SELECT id FROM account WHERE login = 'student1'")!
  // Two gibibytes are booked at once in place of sending them; the note that was accepted a moment
  // ago is then refused.
  spendOnWork({ db: server.db, user: { id, type: 'STUDENT' }, now: server.now() }, 2 * 1024 ** 3)
  expect(await note()).toMatchObject({ errorMsg: 'error.too.much.sent' })
})

test('what a student’s short message removes from a preview counts by its length', async () => {
  const server = await startTestServer()
  const ask = await server.signIn('student1')
  const component = { id: 'long', type: 'shape', blob: { path: 'a'.repeat(100_000) } }
  await ask('POST /lesson/saveLesson', { id: 'own', cards: [{ id: 'card', type: 'TEACHER', components: [component] }] })
  const student = await openEditor(server, ask, 'own')
  const user = findUserByLogin(server.db, 'student1')
  // Less than 300,000 is left for the day, as saving the lesson has cost something too. Every
  // removal carries off a path of 100,000 characters, so a few use up the rest, though the
  // messages themselves are tiny. Another board each time lets the same component be removed
  // again. The middle answers aren't checked, since the exact point of refusal isn't fixed here.
  spendOnWork({ db: server.db, user, now: server.now() }, 2 * 1024 ** 3 - 300_000)
  const remove = (board: string) => student.send('componentRemove', { id: 'long' }, { board, played: true })
  expect(await remove('first')).not.toHaveProperty('isError')
  for (const board of ['second', 'third']) await remove(board)
  expect(await remove('last')).toMatchObject({ errorMsg: 'error.too.much.sent' })
})

test('a teacher who only draws stays signed in', async () => {
  const { server, teacher, a } = await startTogether()
  // Eighty minutes pass without a single request to a route, twice as long as an idle sign-in
  // lasts at most. The final call succeeds only if messages over the bus count as activity too.
  for (const id of ['one', 'two', 'three', 'four']) {
    server.wait(20 * 60_000)
    await a.send('componentRemove', { id })
  }
  expect((await teacher('POST /lesson/joinLesson', { lessonId: 'lesson' })).status).toBe(200)
})
