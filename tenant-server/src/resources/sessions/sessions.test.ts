import { expect, test, vi } from 'vitest'
import { packStream } from '#foundation/compression/lzmaStream.ts'
import { textToBytes, toBase64 } from '#foundation/compression/pieces.ts'
import { join, openBus, startClass } from '../../bus/testBus.ts'
import { startTestServer } from '../../testServer.ts'

type Data = Record<string, string>

test('a teacher finds no session, makes an ad hoc one, and then starts the class’s in its place', async () => {
  const { signIn, url, db } = await startTestServer()
  const ask = await signIn('teacher')
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual({})
  expect((await ask('POST /session/getcollabserverurl')).data).toEqual({ url: `${url}/fundara/collaboration` })

  const { sessionCode = '', sessionToken } = (await ask('POST /session/create')).data as Data
  expect([sessionCode, sessionToken]).toEqual([expect.stringMatching(/^[A-Z2-9]{5}$/), undefined])
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual({})
  const adHoc = (await ask('POST /session/start', { serverUrl: url, sessionCode })).data as Data
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual(adHoc)

  const { id: sectionId } = db.one<{ id: string }>('SELECT id FROM class')!
  const code = (await ask('POST /session/getcode', { sectionId })).data as Data
  const lesson = (await ask('POST /session/start', { ...code })).data as Data
  expect(lesson).toMatchObject({ sessionCode: 'MATH5', sectionId, sectionName: 'Maths 5B' })
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual(lesson)
  expect((await ask('POST /session/start', { ...code })).data).toEqual(lesson)

  const stop = { sessionToken: lesson.sessionToken }
  expect(await ask('POST /session/stop', stop)).toMatchObject({ status: 200 })
  expect(await ask('POST /session/stop', stop)).toMatchObject({ status: 200 })
  expect((await ask('POST /session/getUserSessionToken')).data).toEqual({})
})

test('learners join by code under names of their own, and come back with their token', async () => {
  const server = await startTestServer()
  const code = { sessionCode: 'math5' }
  const guest = server.visitor()
  const notActive = { status: 403, errorMsgKeys: ['error.sessionCode.notActive'] }
  expect(await guest('POST /classroom/session/join', { ...code, userName: 'Dana' })).toMatchObject(notActive)

  const { teacher, session, page: presenter } = await startClass(server)
  presenter.listen(`${session}.presenter`)
  const idOf = (login: string) => server.db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id
  const dana = { ...code, userName: 'Dana', deviceType: 'learner', sourceSystemUserId: idOf('student4') }
  const joined = (await guest('POST /classroom/session/join', dana)).data as { userToken: string; userGroups: string[] }
  expect(joined.userGroups).toHaveLength(1)
  const { userToken } = joined
  const page = await openBus(server, { userToken })
  page.listen(`${session}.user.${userToken}`, `${session}.group.${joined.userGroups[0]}`)
  await vi.waitFor(() => expect(presenter.heard).toMatchObject([{ body: { action: 'register' } }]))

  const refusals = [
    [{ ...dana, userName: ' dana' }, 409, 'username.already.inuse'],
    [{ ...dana, sourceSystemUserId: idOf('student1') }, 403, 'error.class.requires.authentication'],
    [{ ...dana, mode: 'presenter' }, 403, 'error.access.denied'],
  ] as const
  for (const [joining, status, key] of refusals) {
    const answer = await server.visitor()('POST /classroom/session/join', joining)
    expect(answer).toMatchObject({ status, errorMsgKeys: [key] })
  }

  const { users } = (await teacher('POST /session/getusers', { sessionToken: session })).data as { users: Data[] }
  expect(users.map(({ userName, mode }) => [userName, mode])).toEqual(
    expect.arrayContaining([
      ['Dana', 'learner'],
      ['SessionJoin', 'presenter'],
    ]),
  )
  expect(await guest('POST /session/rejoin', { userToken })).toMatchObject({ status: 200, data: { userToken } })
  const status = await guest('POST /classroom/session/getUserSessionStatus', { userToken })
  expect(status.data).toEqual({ userAssessmentStateDTO: {}, compressedPollData: '' })

  expect(await teacher('POST /session/disconnect', { userToken })).toMatchObject({ status: 200 })
  expect(await guest('POST /session/rejoin', { userToken })).toMatchObject(notActive)
})

test('a class has one session at a time, which only its own teachers run', async () => {
  const server = await startTestServer()
  const { page, session, presenter } = await startClass(server)
  page.listen(`${session}.presenter`)
  const start = { sessionCode: 'MATH5' }
  const colleague = await server.signIn('admin')
  const denied = { status: 403, errorMsgKeys: ['error.access.denied'] }
  expect(await colleague('POST /session/start', start)).toMatchObject(denied)
  expect(await colleague('POST /session/stop', { sessionToken: session })).toMatchObject(denied)
  expect(await colleague('POST /session/getusers', { sessionToken: session })).toMatchObject(denied)
  expect(await colleague('POST /session/disconnect', { userToken: presenter.userToken })).toMatchObject(denied)
  expect(await colleague('POST /session/rejoin', { userToken: presenter.userToken })).toMatchObject({ status: 403 })

  server.db.run("INSERT INTO class_teacher SELECT class.id, account.id FROM class, account WHERE login = 'admin'")
  const taken = { status: 409, errorMsgKeys: ['error.concurrent.sessions.exceeded'] }
  expect(await colleague('POST /session/start', start)).toMatchObject(taken)
  page.bus.close()
  await expect
    .poll(async () => (await colleague('POST /session/start', start)).status, { message: 'takes over an empty one' })
    .toBe(200)
})

test('whoever joins later sees the card that was last shown to them', async () => {
  const server = await startTestServer()
  const { page, session } = await startClass(server)
  const ask = server.visitor()
  const [dana, maya] = [await join(ask, { userName: 'Dana' }), await join(ask, { userName: 'Maya' })]
  const packed = toBase64(packStream(textToBytes('{"id":"card 2"}')))
  page.listen(`${session}.learner`)
  page.bus.publish(`${session}.user.${dana.userToken}`, { type: 'showCard', _uid: 'm1', data: { id: 'card 1' } })
  page.bus.publish(`${session}.learner`, { type: 'showCard', _uid: 'm2', data: [packed] })
  page.bus.publish(`${session}.user.${maya.userToken}`, { type: 'showCard', data: { id: 'card 3', slim: true } })
  page.bus.publish(`${session}.learner`, { type: 'heavy', data: {} })
  page.bus.publish(`${session}.learner`, { type: 'showCard', data: [] })
  await vi.waitFor(() => expect(page.heard).toHaveLength(3))
  const lastCards = [dana, maya].map(async ({ userToken }) => {
    const { data } = await ask('POST /classroom/session/getUserSessionStatus', { userToken })
    return (data as { lastCard: object }).lastCard
  })
  expect(await Promise.all(lastCards)).toEqual([
    { clientMsgId: 'm2', data: { id: 'card 2' } },
    { data: { id: 'card 3', slim: true } },
  ])
})

test('nothing stays of a session that nobody has stopped', async () => {
  const { db, signIn, wait } = await startTestServer()
  const start = async () => (await signIn('teacher'))('POST /session/start', { sessionCode: 'MATH5' })
  await start()
  wait(24 * 60 * 60_000)
  await start()
  expect(db.all('SELECT code FROM class_session')).toHaveLength(1)
})
