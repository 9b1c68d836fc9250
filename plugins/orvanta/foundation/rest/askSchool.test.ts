// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'
import { PASSWORD } from '#tenant-server/src/testServer.ts'
import { clearErrors, showError } from '../notices/showNotice.ts'
import { UserStore } from '../users/UserStore.ts'
import { PageNotices } from './PageNotices.ts'
import { PageUser } from './PageUser.ts'
import { post } from './post.ts'
import { openTestPage } from './testPage.ts'

/**
 * Stands for what showTrying gives back, called once the notice may go. All tests share it, so its
 * calls are cleared before each.
 */
const hide = vi.fn()

async function openFolders() {
  const page = await openTestPage()
  await page.signIn()
  UserStore.user = null
  await UserStore.initialize()
  const { db } = page.server
  return {
    ...page,
    create: (name: string) => post<{ id: string }>('/drive/createFolder', { name }),
    // Counts rows in the school's own database, so a request that was carried out twice shows as
    // 2, whatever the page was told.
    count: (name: string) => db.all('SELECT 1 FROM drive_entry WHERE name = ?', name).length,
  }
}

beforeEach(() => {
  PageUser.askToSignIn = undefined
  PageNotices.showTrying = vi.fn(() => hide)
  hide.mockClear()
})

test('a request whose answer is lost goes out again by itself, says so, and counts once', async () => {
  const { create, count } = await openFolders()
  const { fetch: real } = globalThis
  // Only the first call is replaced. The real request is awaited before the error, so the school
  // has already made the folder and just its answer is lost.
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await real(...request)
    throw new TypeError('Failed to fetch')
  })
  const folder = create('Plants')
  await vi.waitFor(() => expect(PageNotices.showTrying).toHaveBeenCalledOnce())
  // Sent only after the notice has shown that the first try is lost, since an earlier event could
  // pass before anything waits for it.
  dispatchEvent(new Event('online'))
  await expect(folder).resolves.toMatchObject({ id: expect.any(String) })
  expect(hide).toHaveBeenCalledOnce()
  expect(count('Plants')).toBe(1)
})

// None of the three lies in 502 to 504, so the status alone doesn't give the stranger away. 200
// counts as below 300, 511 and 520 as 500 or more, and then the "<" after the line break turns the
// reply into status 0, which is sent again.
test.each([200, 511, 520])('so does one that somebody in between has answered with a page and %i', async (status) => {
  const { create, count } = await openFolders()
  const { fetch: real } = globalThis
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await real(...request)
    return new Response('\n<!DOCTYPE html><title>Sign in to the network</title>', { status })
  })
  const folder = create('Plants')
  await vi.waitFor(() => expect(PageNotices.showTrying).toHaveBeenCalledOnce())
  dispatchEvent(new Event('online'))
  await expect(folder).resolves.toMatchObject({ id: expect.any(String) })
  expect(count('Plants')).toBe(1)
})

// In the first row one try is lost and the second gets through. In the second row both are lost
// after 10 seconds each, and no third may follow.
test.each([
  ['is asked for again', [0], 2],
  ['after a long wait is asked for again only once', [10_000, 10_000], 2],
])('what is only read and was lost %s', async (_, losses, times) => {
  const { client } = await openFolders()
  const { now } = performance
  let waited = 0
  // Adds the pretended seconds to the real clock, so nobody has to wait them out. `now` was taken
  // before the spy, which would otherwise call itself without end, and needs `performance` as its
  // receiver.
  vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + waited)
  const network = vi.spyOn(globalThis, 'fetch')
  for (const took of losses) {
    network.mockImplementationOnce(async () => {
      waited += took
      throw new TypeError('Failed to fetch')
    })
  }
  PageNotices.showTrying = () => {
    // A microtask later, so that showTrying has returned to its caller before the event arrives.
    queueMicrotask(() => dispatchEvent(new Event('online')))
    return hide
  }
  await client.get('profile/nobody').catch(() => undefined)
  expect(network).toHaveBeenCalledTimes(times)
})

test('what a proxy says that doesn’t reach the school counts as no answer, also when it sends no page', async () => {
  const { client } = await openFolders()
  // Plain words, no page, so only the range 502 to 504 makes this no answer. With 'repeated'
  // askSchool sends just once, and the TypeError reaches the caller instead of starting another
  // try.
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('Bad Gateway', { status: 502 }))
  await expect(client.post('profile/nobody', {}, { care: 'repeated' })).rejects.toThrow(TypeError)
})

/** Waits out all tries of a request whose answers never come. */
async function giveUp<Answer>(ask: () => Promise<Answer>): Promise<unknown> {
  const { fetch: real } = globalThis
  // True while the school is still at work on a try. Timers must not run then, or patience would
  // end before a request has arrived.
  let isOnItsWay = false
  const network = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    isOnItsWay = true
    await real(...request)
    isOnItsWay = false
    throw new TypeError('Failed to fetch')
  })
  // setImmediate stays real, as the loop below needs it to let the server and the promises get on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const settled = vi.fn()
  // Turns a rejection into a value, so `settled` is called either way and the loop ends.
  const failure = ask().catch((error) => error)
  failure.then(settled)
  while (!settled.mock.calls.length) {
    await new Promise(setImmediate)
    if (!isOnItsWay) vi.runAllTimers()
  }
  vi.useRealTimers()
  network.mockRestore()
  return failure
}

test('once the page has given up, the same press again still counts as the first', async () => {
  const { create, count } = await openFolders()
  // Every try has reached the school, so the folder exists although the page heard nothing. The
  // next press must be known as the same wish, or there would be two.
  expect(await giveUp(() => create('Plants'))).toMatchObject({ status: 0 })
  await create('Plants')
  expect(count('Plants')).toBe(1)
})

test('what was wished last holds, whatever had to go out again', async () => {
  const { create, server } = await openFolders()
  const { id } = await create('Plants')
  const rename = (name: string) => post('/drive/updateItemDetail', { id, name })
  const nameNow = () => server.db.one<{ name: string }>('SELECT name FROM drive_entry WHERE id = ?', id)?.name
  // This time the request never reaches the school, so 'Trees' is still outstanding when 'Flowers'
  // is wished and must not arrive after it.
  const network = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const first = rename('Trees')
  await vi.waitFor(() => expect(PageNotices.showTrying).toHaveBeenCalledOnce())
  const second = rename('Flowers')
  dispatchEvent(new Event('online'))
  await Promise.all([first, second])
  network.mockRestore()
  expect(nameNow()).toBe('Flowers')

  // The school has carried out this 'Trees', though the page gave it up. After 'Flowers' the same
  // words are a new wish: taken for a repetition, the last call would change nothing and the name
  // would stay 'Flowers'.
  await giveUp(() => rename('Trees'))
  await rename('Flowers')
  await rename('Trees')
  expect(nameNow()).toBe('Trees')
})

test('a request still counts once when the sign-in has ended before it could go out again', async () => {
  const { create, count, server, client } = await openFolders()
  const { fetch: real } = globalThis
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await real(...request)
    // Puts the school's clock on by 31 minutes after the folder is made, so the repetition is
    // refused. It goes out once more after the sign-in, under the key that sendUntilSettled took
    // before its loop.
    server.wait(31 * 60_000)
    throw new TypeError('Failed to fetch')
  })
  PageUser.askToSignIn = async () => {
    await signIn(client, 'teacher')
    return true
  }
  const folder = create('Plants')
  await vi.waitFor(() => expect(PageNotices.showTrying).toHaveBeenCalledOnce())
  dispatchEvent(new Event('online'))
  await folder
  expect(count('Plants')).toBe(1)
})

test.each([
  ['it has expired', async ({ server }: Awaited<ReturnType<typeof openFolders>>) => server.wait(31 * 60_000)],
  ['somebody else has signed in', ({ client }: Awaited<ReturnType<typeof openFolders>>) => signIn(client, 'student1')],
])('when the sign-in has ended as %s, what was refused goes out again once the user is back', async (_, end) => {
  const page = await openFolders()
  await end(page)
  PageUser.askToSignIn = vi.fn(async () => {
    await signIn(page.client, 'teacher')
    return true
  })
  // Both are refused at about the same time and must share one sign-in, after which each goes out
  // again by itself.
  await Promise.all([page.create('Plants'), page.create('Animals')])
  expect([page.count('Plants'), page.count('Animals')]).toEqual([1, 1])
  expect(PageUser.askToSignIn).toHaveBeenCalledOnce()
  expect(page.go).not.toHaveBeenCalled()
})

test('the school hears how long a change has waited for the sign-in, as homework was turned in on time before it', async () => {
  const { create, server, client } = await openFolders()
  server.wait(31 * 60_000)
  const { now } = performance
  PageUser.askToSignIn = async () => {
    // The clock leaps while the sign-in is open. The age is measured from before the first try, so
    // the repetition has to include these 40 seconds.
    vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + 40_000)
    await signIn(client, 'teacher')
    return true
  }
  const network = vi.spyOn(globalThis, 'fetch')
  await create('Plants')
  // The last call is the repeated change, as the sign-in went out before it.
  const age = new Headers(network.mock.lastCall?.[1]?.headers).get(REQUEST_HEADERS.age)
  expect(Number(age)).toBeGreaterThanOrEqual(40_000)
})

test('a user who doesn’t sign in again keeps the page, hears of the refusal, and is asked anew at the next press', async () => {
  const { server, create, go } = await openFolders()
  server.wait(31 * 60_000)
  PageUser.askToSignIn = vi.fn(async () => false)
  await expect(create('Plants')).rejects.toMatchObject({ status: 401 })
  await expect(create('Plants')).rejects.toMatchObject({ status: 401 })
  // The second refusal follows without a new press, so it doesn't bring the question back. The
  // pointerdown below counts as one.
  expect(PageUser.askToSignIn).toHaveBeenCalledOnce()
  dispatchEvent(new Event('pointerdown'))
  await expect(create('Plants')).rejects.toMatchObject({ status: 401 })
  expect(PageUser.askToSignIn).toHaveBeenCalledTimes(2)
  // Whether the user has declined outlasts a test, so another press clears it for the next one.
  dispatchEvent(new Event('pointerdown'))
  expect(go).not.toHaveBeenCalled()
})

test('what a page stops and saves before it is left to somebody else doesn’t wait for the sign-in that waits for it', async () => {
  const { server, create } = await openFolders()
  server.wait(31 * 60_000)
  const refusal = { status: 401 }
  // Goes out before askToSignIn is set, which is early enough because the refusal comes later.
  const waiting = create('Plants')
  PageUser.askToSignIn = () =>
    PageUser.leaveToOther(async () => {
      // The sign-in can't end before this callback does. If these requests waited for the sign-in,
      // each side would wait for the other forever.
      await expect(waiting).rejects.toMatchObject(refusal)
      await expect(create('Animals')).rejects.toMatchObject(refusal)
      return false
    })
  await expect(waiting).rejects.toMatchObject(refusal)
  dispatchEvent(new Event('pointerdown'))
})

type Client = Awaited<ReturnType<typeof openTestPage>>['client']

/**
 * With 'signing-in' the request names no user, and a refusal comes straight back instead of asking
 * for a sign-in within the sign-in.
 */
const signIn = (client: Client, userId: string) =>
  client.post('login/submit', { userId, password: PASSWORD }, { care: 'signing-in' })

test('that something has failed is no longer said once it has worked', async () => {
  const { create } = await openFolders()
  PageNotices.clearErrors = clearErrors
  // The school refuses an empty name, which puts the address among the failed ones. A success at
  // the same address takes it out and clears the notices.
  await create('').catch(() => showError('The folder could not be made.'))
  expect(document.querySelectorAll('.ov-notice')).toHaveLength(1)
  await create('Plants')
  expect(document.querySelectorAll('.ov-notice')).toHaveLength(0)
})

test('what is deleted twice on one page is gone, and no fault', async () => {
  const { server } = await openFolders()
  const remove = (id: string) => post('/activityBank/delete', { id })
  const { id } = server.db.one<{ id: string }>("SELECT id FROM drive_entry WHERE object_type = 'ACTIVITYBANK'")!
  const answer = await remove(id)
  // The school now answers 403, and withoutRepetition gives the answer kept from the first time.
  // It is kept by address and body, so an id this page hasn't deleted still gets its 403.
  await expect(remove(id)).resolves.toEqual(answer)
  await expect(remove('a'.repeat(32))).rejects.toMatchObject({ status: 403 })
})
