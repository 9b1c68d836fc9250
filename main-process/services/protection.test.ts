/*
 * Checks that a protected text outlives the object that protected it, and that a wrong key, a
 * changed text or a locked store gives undefined instead of an error. Each call of `keyStore`
 * makes a store with its own password, so passing the same one again plays the restart, and a new
 * one plays another user. The last test calls the exit listeners itself and replaces
 * `process.kill`, which would otherwise end the test run.
 */
import { expect, test, vi } from 'vitest'
import { logService } from '#common/LogService.ts'
import { createProtection } from './protection.ts'

function keyStore(isOpen = () => true) {
  let kept: string | undefined
  return async () => {
    if (!isOpen()) throw new Error('The key store is locked')
    return {
      getPassword: async () => kept,
      setPassword: async (password: string) => {
        kept = password
      },
    }
  }
}

const record = '{"deviceAccessToken":"b7e1"}'

test('a text can be read after a restart, but not by another user nor when it was changed', async () => {
  const store = keyStore()
  const kept = (await createProtection(store).protect(record))!
  expect(Buffer.from(kept, 'base64').toString('latin1')).not.toContain('b7e1')
  expect(await createProtection(store).reveal(kept)).toBe(record)

  expect(await createProtection(keyStore()).reveal(kept)).toBeUndefined()
  const changed = Buffer.from(kept, 'base64')
  // The last byte belongs to the encrypted content, behind 12 bytes of IV and 16 of tag. One
  // flipped bit there makes GCM's check fail in `final`.
  changed[changed.length - 1]! ^= 1
  expect(await createProtection(store).reveal(changed.toString('base64'))).toBeUndefined()
  expect(await createProtection(store).reveal('no protected text')).toBeUndefined()
})

test('without a key store nothing is given out to be kept, until the user opens it', async () => {
  const log = vi.spyOn(logService, 'warn')
  let isOpen = false
  const protection = createProtection(keyStore(() => isOpen))
  expect(await protection.protect(record)).toBeUndefined()
  expect(JSON.stringify(log.mock.calls)).not.toContain('b7e1')
  isOpen = true
  // The same object succeeds now because a failed key request is forgotten, not kept.
  expect(await protection.reveal((await protection.protect(record))!)).toBe(record)
})

test('the program ends while the key store’s question to the user stands', async () => {
  const others = process.listeners('exit')
  const kill = vi.spyOn(process, 'kill').mockReturnValue(true)
  const leave = () => {
    for (const listener of process.listeners('exit')) if (!others.includes(listener)) listener(0)
  }
  let answer = (_: undefined) => {}
  const getPassword = () => new Promise<undefined>((resolve) => (answer = resolve))
  const kept = createProtection(async () => ({ ...(await keyStore()()), getPassword })).protect(record)
  // The listener is added only once the store has opened, which takes some turns of the event
  // loop.
  await vi.waitFor(() => expect(process.listeners('exit').length).toBeGreaterThan(others.length))
  leave()
  expect(kill).toHaveBeenCalledWith(process.pid, 'SIGKILL')
  answer(undefined)
  expect(await kept).toBeDefined()
  leave()
  // With the answer the listener was taken off, so the second `leave` finds nothing to call.
  expect(kill).toHaveBeenCalledOnce()
})
