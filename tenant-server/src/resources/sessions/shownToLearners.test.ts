/*
 * Checks on a running test server which files and cards a session's guests can open once a teacher
 * has shown them something. A class with two guests is started, cards are published to addresses
 * within its session, and the guests' own requests are then tried against the download, card and
 * lesson endpoints. Each showing waits for the bus to confirm it before a guest asks for anything.
 * A refusal counts as status 403 or as a download that isn't ok.
 */
import { expect, test } from 'vitest'
import { attend, startClass } from '../../bus/testBus.ts'
import { packText } from '../../codec/packText.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { actorFor } from '../drive/testDrive.ts'

const addressOf = (id: string) => `/fundara/resource/downloadResourceFile?resourceId=${id}`
/**
 * The file's id stands only within the address, so access to it depends on ids being found in the
 * text of the card.
 */
const picture = (id: string) => ({ type: 'image', styles: {}, blob: { url: addressOf(id) } })
/**
 * Cards carry the address with its prefix, while the download helper is given the path without it.
 */
const opens = async (ask: Ask, id: string) => (await ask.download(addressOf(id).replace('/fundara', ''))).ok

/** Maths 5B with Elias, who sits at the blue table, and Dana, who doesn't. */
async function startWithGuests() {
  const server = await startTestServer()
  const running = await startClass(server)
  const elias = await attend(server, server.visitor(), { userName: 'Elias' })
  const dana = await attend(server, server.visitor(), { userName: 'Dana' })
  const addFile = (login = 'teacher') =>
    server.files.add('<svg/>', { type: 'image/svg+xml', name: 'a.svg', ownerId: actorFor(server.db, login).user.id }).id
  const show = async (part: string, data: unknown) => {
    // Packed text arrives as an array and a plain card as an object, so the flag follows from the
    // shape of the data.
    const body = { type: 'showCard', data, uncompressed: !Array.isArray(data) }
    running.page.bus.publish(`${running.session}.${part}`, body)
    await running.page.bus.confirm()
  }
  return { ...running, server, elias, dana, addFile, show, blueTable: `group.${elias.userGroups[0]}` }
}

test('a stored card opens to those it was sent to, without notes and student card, for as long as they are members', async () => {
  const { teacher, elias, dana, addFile, show, blueTable } = await startWithGuests()
  const [shown, onStudentCard, onOtherCard, later] = [addFile(), addFile(), addFile(), addFile()]
  const card = { id: 'c1', type: 'TEACHER', notes: 'The answer is 4', components: [picture(shown)] }
  const cards = [
    { id: 'A', type: 'SEGMENT' },
    { ...card, tracks: [{ id: 's1', type: 'STUDENT', components: [picture(onStudentCard)] }] },
    { id: 'c2', type: 'TEACHER', components: [picture(onOtherCard)] },
  ]
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards })
  const fetchCard = (ask: Ask, id = 'c1') => ask('POST /card/findById', { id })
  // Being in the session isn't enough: the card is closed until it is shown, so the later success
  // comes from the showing.
  expect(await fetchCard(elias.ask)).toMatchObject({ status: 403 })

  // Only the id is sent. What the card opens is read from the stored lesson.
  await show(blueTable, { id: 'c1', slim: true })
  const { data } = await fetchCard(elias.ask)
  expect(JSON.stringify(data)).toContain(shown)
  expect(JSON.stringify(data)).not.toMatch(new RegExp(`answer is|${onStudentCard}`))
  const files = [shown, onStudentCard, onOtherCard]
  // Access goes by object: two files of the same lesson stay closed because they aren't on the
  // part that was shown.
  expect(await Promise.all(files.map((id) => opens(elias.ask, id)))).toEqual([true, false, false])
  expect(await fetchCard(elias.ask, 'c2')).toMatchObject({ status: 403 })
  expect(await elias.ask('POST /lesson/findById', { id: 'lesson' })).toMatchObject({ status: 403 })
  expect([(await fetchCard(dana.ask)).status, await opens(dana.ask, shown)]).toEqual([403, false])

  // The card isn't shown again. Fetching it is what opens the file added since, so the fetch has
  // to come before the download.
  await teacher('POST /card/saveOrUpdate', { lessonId: 'lesson', card: { ...card, components: [picture(later)] } })
  await fetchCard(elias.ask)
  expect(await opens(elias.ask, later)).toBe(true)

  await teacher('POST /session/disconnect', { userToken: elias.userToken })
  expect([(await fetchCard(elias.ask)).status, await opens(elias.ask, shown)]).toEqual([403, false])
})

test('children who share a device, with a tab each, all see what is shown to them alone', async () => {
  const { server, addFile, show } = await startWithGuests()
  // One visitor stands for one device. The downloads below use its cookies, so the grant has to be
  // found among both members.
  const tablet = server.visitor()
  const [maya, noor] = [
    await attend(server, tablet, { userName: 'Maya' }),
    await attend(server, tablet, { userName: 'Noor' }),
  ]
  for (const { userToken } of [maya, noor]) {
    // A file for each child, or the second download could succeed on what the first was shown.
    const file = addFile()
    await show(`user.${userToken}`, { components: [picture(file)] })
    expect(await opens(tablet, file)).toBe(true)
  }
})

test('a card opens nothing that its presenter may not read', async () => {
  const { server, dana, addFile, show } = await startWithGuests()
  const colleague = await server.signIn('teacher2')
  await colleague('POST /lesson/saveLesson', { id: 'theirs', cards: [{ id: 'secret', type: 'TEACHER' }] })
  const [own, foreign] = [addFile(), addFile('teacher2')]
  const addItem = (login: string, objectType: string) =>
    addEntry(actorFor(server.db, login), { objectType, name: 'Item' }).objectId
  const items = [
    addItem('teacher', 'LEARNINGACTIVITY'),
    addItem('teacher2', 'LEARNINGACTIVITY'),
    addItem('teacher', 'CATEGORY'),
  ]
  const games = items.map((learningActivityId) => ({ type: 'learningActivity', blob: { learningActivityId } }))

  // The colleague's card is tried by its id, then as a whole card that bears the same id. The
  // second way opens the presenter's own file, but not the stored card.
  await show('learner', { id: 'secret', slim: true })
  await show(
    'learner',
    packText(JSON.stringify({ id: 'secret', components: [picture(own), picture(foreign), ...games] })),
  )

  expect([await opens(dana.ask, own), await opens(dana.ask, foreign)]).toEqual([true, false])
  expect(await dana.ask('POST /card/findById', { id: 'secret' })).toMatchObject({ status: 403 })
  const reader = {
    db: server.db,
    now: server.db.value<number>('SELECT started_at FROM class_session')!,
    user: null,
    headers: { cookie: dana.ask.readCookies() },
  }
  // The last item belongs to the presenter but is a category, so naming it as an activity doesn't
  // open it.
  expect(items.map((id) => rightsOf(reader, findEntry(server.db, id)!).read)).toEqual([true, false, false])
})
