// @vitest-environment happy-dom
import { setTimeout as wait } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openTestPage } from '../rest/testPage.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'
import { ChannelFactory } from './ChannelFactory.ts'
import { ConnectionManager } from './ConnectionManager.ts'
import { DataTransmitter } from './DataTransmitter.ts'

test('after the server has cut every connection, the old channels hear again, each once', async () => {
  const { server, client, signIn } = await openTestPage('#!/drive', { developmentControls: true })
  await signIn()
  await Promise.all([UserStore.initialize(), TenantStore.initialize()])
  await client.post('session/start', { sessionCode: 'MATH5' })
  const joining = { userName: 'SessionJoin', sessionCode: 'MATH5', mode: 'presenter' }
  const { data } = await client.post<{ sessionToken: string; userToken: string }>('classroom/session/join', joining)
  const { sessionToken = '', userToken = '' } = data ?? {}

  const heard: string[] = []
  const [channel] = await Promise.all([
    ChannelFactory.joinSessionChannel(sessionToken, userToken, ({ type }) => heard.push(type)),
    ChannelFactory.joinPresenterChannel(sessionToken, userToken, () => {}),
  ])
  const transmitter = new DataTransmitter()
  const early = ['first', 'second'].map((type) => transmitter.transmit({ getBody: () => ({ type }) }))
  expect(await Promise.allSettled(early)).toMatchObject([
    { reason: 'Channel is not ready yet' },
    { reason: 'Channel is not ready yet' },
  ])
  transmitter.channel = channel
  await vi.waitFor(() => expect(heard).toEqual(['first', 'second']))

  const reconnected = vi.fn()
  ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, reconnected)
  onTestFinished(() => ConnectionManager.removeListener(ConnectionManager.EVENTS.RECONNECTED, reconnected))
  const lost = expect(channel.send({ type: 'third' }, true)).rejects.toBe('NotConnected')
  await fetch(`${server.url}/__dev/drop-bus`, { method: 'POST' })
  await vi.waitFor(async () => {
    const outcome = await Promise.race([channel.send({ type: 'fourth' }, true).catch(String), wait(5)])
    expect(outcome).toBe('Connection Lost')
  })
  await lost
  await vi.waitFor(() => expect(reconnected).toHaveBeenCalled(), { timeout: 5000 })

  heard.length = 0
  await channel.send({ type: 'fifth' }, true)
  expect(heard).toEqual(['fifth'])
  expect(reconnected).toHaveBeenCalledOnce()
})

test('a join needs an address and a user', async () => {
  await expect(ChannelFactory.joinChannel('')).rejects.toBe('Invalid channel or userToken')
})
