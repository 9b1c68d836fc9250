/*
 * Wraps a method of a small sender and checks in which order its calls reach the original. A place
 * is taken by `reserve` or by calling the wrapped method, and the sender's `sent` list shows what
 * has run. The reservation itself carries the outcome of a call, while `use` only tells that it is
 * over.
 */
import { expect, test } from 'vitest'
import { CallReservation } from './CallReservation.ts'

function makeSender() {
  const sender = {
    sent: [] as string[],
    async transmit(message: string) {
      await Promise.resolve()
      if (message === 'bad') throw new Error('refused')
      this.sent.push(message)
      return message.length
    },
  }
  return { sender, reserved: CallReservation.wrap({ scope: sender, name: 'transmit' }) }
}

test('calls run in the order of their reservations', async () => {
  const { sender, reserved } = makeSender()
  const first = reserved.reserve()
  const second = sender.transmit('second')
  // Had the second call started, this turn would have been enough for its push.
  await Promise.resolve()
  expect(sender.sent).toEqual([])
  await first.use('first')
  await second
  expect(sender.sent).toEqual(['first', 'second'])
  await expect(first).resolves.toBe(5)
  expect(() => first.use('again')).toThrow('reservation already used')
})

test('a cancelled reservation and a failed call hold nobody back', async () => {
  const { sender, reserved } = makeSender()
  const given = reserved.reserve()
  const failing = reserved.reserve()
  const last = sender.transmit('last')
  given.cancel()
  // The cancelled place is gone, but `last` still waits for `failing`, which is reserved and not
  // yet used.
  expect(sender.sent).toEqual([])
  await expect(failing.use('bad')).resolves.toBeUndefined()
  await expect(failing).rejects.toThrow('refused')
  await last
  expect(sender.sent).toEqual(['last'])
})

test('a call that has to wait for nobody starts at once', () => {
  // Unlike `transmit`, this one pushes synchronously, so any detour through a promise would show.
  const sender = { sent: [] as string[], send: (message: string) => sender.sent.push(message) }
  CallReservation.wrap({ scope: sender, name: 'send' })
  sender.send('now')
  expect(sender.sent).toEqual(['now'])
})

test('unwrapped, the method is the one from before', () => {
  const { sender, reserved } = makeSender()
  CallReservation.unwrap({ scope: sender, name: 'transmit' })
  expect(sender.transmit).toBe(reserved.original)
})
