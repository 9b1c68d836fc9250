import { expect, test } from 'vitest'
import { type Ask, PASSWORD, startTestServer } from '../testServer.ts'

const times = <Result>(count: number, ask: (index: number) => Promise<Result>) =>
  Promise.all(Array.from({ length: count }, (_, index) => ask(index)))

test('a whole school signs in at once, whatever stale tokens its devices bring', async () => {
  const { visitor } = await startTestServer()
  await times(250, () =>
    visitor()('POST /login/submit', { userId: 'teacher', deviceId: 'a', deviceAccessToken: 'old' }),
  )
  const answers = await times(300, () => visitor()('POST /login/submit', { userId: 'teacher', password: PASSWORD }))
  expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([200]))
})

test('wrong class codes stop their device first, then the address, but nobody who is signed in', async () => {
  const { visitor, signIn, wait } = await startTestServer()
  const teacher = await signIn('teacher')
  const { data } = await teacher('POST /session/create', {})
  const { sessionCode } = data as { sessionCode: string }
  await teacher('POST /session/start', { sessionCode })
  let guests = 0
  const join = async (ask: Ask, code = sessionCode, mode = 'learner') =>
    (await ask('POST /classroom/session/join', { sessionCode: code, userName: `Guest ${guests++}`, mode })).status

  const fidget = visitor()
  for (let tries = 0; tries < 50; tries++) await join(fidget, 'NO')
  expect([await join(fidget), await join(visitor())]).toEqual([403, 200])
  for (let round = 0; round < 10; round++) await times(100, () => join(visitor(), 'NO'))
  expect([await join(visitor()), await join(teacher, sessionCode, 'presenter')]).toEqual([403, 200])
  wait(6 * 60_000)
  expect(await join(fidget)).toBe(200)
})

test.each([
  ['a trusted proxy', ['loopback'], { otherSchool: 200, isSecure: true }],
  ['anybody else', ['10.0.0.1'], { otherSchool: 403, isSecure: false }],
])('what %s says of sender and protocol', async (_, trustProxy, believed) => {
  const { url } = await startTestServer({ trustProxy })
  const signIn = (from: string, password: string) =>
    fetch(`${url}/fundara/login/submit`, {
      method: 'POST',
      headers: { 'X-Forwarded-For': `1.1.1.1, ${from}`, 'X-Forwarded-Proto': 'https' },
      body: JSON.stringify({ userId: 'teacher', password }),
    })
  await times(25, () => signIn('203.0.113.1', 'wrong'))
  const signedOut = await fetch(`${url}/fundara/login/logout`, {
    method: 'POST',
    headers: { 'X-Forwarded-Proto': 'https' },
  })
  expect({
    otherSchool: (await signIn('203.0.113.2', PASSWORD)).status,
    isSecure: signedOut.headers.get('set-cookie')?.includes('Secure'),
  }).toEqual(believed)
})
