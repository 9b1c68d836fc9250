import { expect, test } from 'vitest'
import { dataOf, idOf } from '../resources/classes/testClasses.ts'
import { openFeed, write } from '../resources/feed/testFeed.ts'
import { formWith, startTestServer } from '../testServer.ts'
import { allowancesOf, DailyAllowance, TOO_MUCH_SENT } from './DailyAllowance.ts'

test('a student sends a gigabyte a day, whatever others send, and anew from the next morning on', () => {
  const allowance = new DailyAllowance()
  const film = 100 * 1024 ** 2
  const at = (hours: number) => new Date(2026, 8, 1, hours).getTime()
  const sendFilm = (student: string, hours: number) => () => allowance.spend(student, film, at(hours))
  for (let hours = 9; hours < 19; hours++) sendFilm('kim', hours)()
  expect(sendFilm('kim', 23)).toThrow('error.too.much.sent')
  expect(sendFilm('lee', 23)).not.toThrow()
  // A short text still finds its way.
  expect(() => allowance.spend('kim', 500, at(23))).not.toThrow()
  expect(sendFilm('kim', 24 + 7)).not.toThrow()
})

test('a student’s short requests count by what the school writes for them, and a teacher’s don’t', async () => {
  const server = await startTestServer()
  for (const [login, later] of [
    ['student1', 403],
    ['teacher', 200],
  ] as const) {
    const ask = await server.signIn(login)
    const notes = 'a'.repeat(50_000)
    await ask('POST /lesson/saveLesson', { id: login, cards: [{ type: 'TEACHER', notes }] })
    const note = { name: 'Rain', components: [{ blob: { content: notes } }] }
    const notebook = { name: 'Science', sectionName: 'Weather', note }
    const { noteBookId } = await dataOf<{ noteBookId: string }>(ask, 'POST /notebook/quickCreateNotebook', notebook)
    const { id } = server.db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!
    allowancesOf(server.db).work.count(id, 1024 ** 3 - 235_000, Date.UTC(2026, 8, 1, 8))
    const copy = async () => (await ask('POST /drive/copy', { idList: [login] })).status
    expect([await copy(), await copy()]).toEqual([200, later])
    // The answer is kept for a day, and has the whole notebook.
    const rename = async (name: string) => (await ask('POST /notebook/updateNotebook', { id: noteBookId, name })).status
    expect([await rename('one'), await rename('two')]).toEqual([200, later])
  }
})

test('a student can’t fill the disk with changes of a few words, and what only reads doesn’t count', async () => {
  const server = await startTestServer()
  const ask = await server.signIn('student1')
  const { id } = server.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'student1'")!
  const { work } = allowancesOf(server.db)
  work.count(id, 1024 ** 3 - 50_000, server.now())
  const ofTwenty = async (send: (index: number) => ReturnType<typeof ask>) => {
    const answers = []
    for (let index = 0; index < 20; index++) answers.push((await send(index)).errorMsgKeys)
    return [answers[0], answers.at(-1)]
  }
  const click = (index: number) => ({ eventId: 'ovd-download', metadata: { 'data-platform': `p${index}` } })
  const refused = [TOO_MUCH_SENT]
  expect(await ofTwenty(() => ask('POST /drive/myClasses'))).toEqual([[], []])
  expect(await ofTwenty((index) => ask(`POST /videoMark/mark${index}`, { status: 'seen' }))).toEqual([[], refused])
  expect(await ofTwenty((index) => ask('POST /analytics/event', click(index)))).toEqual([refused, refused])
})

test('a copy counts by whatever way a student makes it', async () => {
  const { server, db, maths, lessonId, teacher, amara } = await openFeed()
  const id = lessonId('Fractions')
  const post = await write(teacher, [maths], '', { attachments: [{ id, type: 'LESSON' }] })
  const game = await dataOf<{ id: string }>(amara, 'POST /learningActivity', {
    name: 'Pairs',
    activityType: 'MATCHING',
  })
  const text = 'a'.repeat(100_000)
  db.run("UPDATE card SET content = json_set(content, '$.notes', ?) WHERE lesson_id = ?", text, id)
  db.run("UPDATE learning_activity SET metadata = json_object('text', ?) WHERE id = ?", text, game.id)
  allowancesOf(db).work.count(idOf(db, 'student1'), 1024 ** 3 - 50_000, server.now())
  for (const answer of [
    await amara('POST /feed/addToResources', { baseId: post.id, fileId: id }),
    await amara('POST /classroom/session/prepareLesson', { id }),
    await amara('POST /drive/copy', { idList: [game.id] }),
  ])
    expect(answer.errorMsgKeys).toEqual(['error.too.much.sent'])
})

test('a student who has used up the day can still read, send files and sign out', async () => {
  const server = await startTestServer()
  const ask = await server.signIn('student1')
  const { id } = server.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'student1'")!
  const { work, files } = allowancesOf(server.db)
  work.count(id, 1024 ** 3, Date.UTC(2026, 8, 1, 8))
  const statusOf = async (...asked: Parameters<typeof ask>) => (await ask(...asked)).status
  const list = (searchString?: string) => statusOf('POST /drive/list', { pageNumber: 1, pageSize: 20, searchString })
  const upload = () => statusOf('POST /resource/upload', formWith('It was', 'a.txt'))
  expect([await list(), await list('a'), await upload()]).toEqual([200, 200, 200])
  expect(await ask('POST /drive/createFolder', { name: 'More' })).toMatchObject({
    status: 403,
    errorMsgKeys: ['error.too.much.sent'],
  })
  // However short, a file takes its place on the disk.
  files.count(id, 1024 ** 3 - 70_000, Date.UTC(2026, 8, 1, 8))
  expect([await upload(), await upload()]).toEqual([200, 403])
  files.count(id, 50_000, Date.UTC(2026, 8, 1, 8))
  expect([await upload(), await list(), await statusOf('POST /login/logout'), await list()]).toEqual([
    403, 200, 200, 401,
  ])
})
