// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { openTestPage } from '../rest/testPage.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserController } from '../users/UserController.ts'
import { UserStore } from '../users/UserStore.ts'
import { ChannelFactory } from './ChannelFactory.ts'
import { ConnectionManager, PageConnection } from './ConnectionManager.ts'
import { DataTransmitter } from './DataTransmitter.ts'

test('after the server has cut every connection, the old channels hear again, each once', async () => {
  const { server, client, signIn } = await openTestPage('#!/drive', { developmentControls: true })
  await signIn()
  // Opening the connection reads both stores: one for the server's address, the other to decide
  // whether somebody has to be signed in first.
  await Promise.all([UserStore.initialize(), TenantStore.initialize()])
  await client.post('session/start', { sessionCode: 'MATH5' })
  const joining = { userName: 'SessionJoin', sessionCode: 'MATH5', mode: 'presenter' }
  const { data } = await client.post<{ sessionToken: string; userToken: string }>('classroom/session/join', joining)
  const { sessionToken = '', userToken = '' } = data ?? {}

  await expect(ChannelFactory.joinChannel('')).rejects.toBe('Invalid channel or userToken')
  const heard: string[] = []
  const [channel] = await Promise.all([
    ChannelFactory.joinSessionChannel(sessionToken, userToken, ({ type }) => heard.push(type)),
    ChannelFactory.joinPresenterChannel(sessionToken, userToken, () => {}),
  ])
  const transmitter = new DataTransmitter()
  // No channel is set yet, so each call rejects and still leaves its message in the queue.
  const early = ['first', 'second'].map((type) => transmitter.transmit({ getBody: () => ({ type }) }))
  expect(await Promise.allSettled(early)).toMatchObject([
    { reason: 'Channel is not ready yet' },
    { reason: 'Channel is not ready yet' },
  ])
  // The setter empties the queue in its order. Both messages are published, so this page hears
  // them itself.
  transmitter.channel = channel
  await vi.waitFor(() => expect(heard).toEqual(['first', 'second']))

  const reconnected = vi.fn()
  ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, reconnected)
  // The page would look for its server for ever.
  onTestFinished(() => void vi.spyOn(ConnectionManager, 'openConnection').mockReturnValue(new Promise(() => {})))
  const failures = new Set<string>()
  // Reasons go into a set, so however many sends fail, each reason counts once.
  const send = () => channel.send({ type: 'lost' }, true).catch((reason) => failures.add(reason))
  send()
  // Sending every 20 ms puts some messages before the loss is noticed and some into the pause
  // after it, which lasts at least 500 ms.
  const sending = setInterval(send, 20)
  await fetch(`${server.url}/__dev/drop-bus`, { method: 'POST' })
  await vi.waitFor(() => expect(reconnected).toHaveBeenCalled())
  clearInterval(sending)
  // The first is for what had left just before the loss, the other for what came after it.
  await vi.waitFor(() => expect(failures).toEqual(new Set(['NotConnected', 'Connection Lost'])))

  // The same channel object is used as before the loss, now on a new bus.
  await channel.send({ type: 'third' }, true)
  await vi.waitFor(() => expect(heard).toContain('third'))
  // A handler registered twice on the new bus would hear this message twice.
  expect(heard.filter((type) => type === 'third')).toHaveLength(1)
  expect(reconnected).toHaveBeenCalledOnce()
})

test('a page that has just been opened tries some times before it says that there is no connection', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  Object.assign(TenantStore, { tenantConfig: { collabUrl: '/fundara/collaboration' } })
  Object.assign(UserStore, { user: { id: 'dana' } })
  // `connect` takes only strings other than 'NotConnected' for a refusal. An error object like
  // this one is tried again, and nobody is asked to sign in.
  const lost = new TypeError('Failed to fetch')
  const signIn = vi.spyOn(UserController, 'collabLogin').mockRejectedValue(lost)
  // The catch is attached at once, as the rejection comes while the timers are being advanced.
  const opened = new PageConnection().openConnection().catch((reason) => reason)
  // Attempts start at 0, 1000, 2000, 3000, 4000 and 5000 ms. At 4000 the patience of 4000 isn't
  // exceeded yet, so the one at 5000 is the last, and 6000 covers it.
  await vi.advanceTimersByTimeAsync(6000)
  expect(await opened).toBe(lost)
  expect(signIn.mock.calls.length).toBeGreaterThan(2)
})
