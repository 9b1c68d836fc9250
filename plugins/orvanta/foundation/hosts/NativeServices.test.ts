/*
 * Checks what NativeServices does in a plain browser and inside a container, both played by
 * stubbed globals.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { NativeServices } from './NativeServices.ts'

afterEach(() => vi.unstubAllGlobals())

test('a plain browser writes a mail in the program that the computer has for it', async () => {
  const assign = vi.fn()
  vi.stubGlobal('window', { location: { assign } })
  const subject = 'Class 5'
  await NativeServices.email.open({ to: ['ada@school.example', 'b@school.example'], subject, body: 'Halves & more' })
  // The ampersand of the body must arrive as %26, or it would start another field of the mail
  // address.
  expect(assign).toHaveBeenCalledWith('mailTo:ada@school.example?subject=Class 5&body=Halves%20%26%20more')
  expect(NativeServices.hasNative()).toBe(false)
})

test("a container's page hears of its events, and is asked for updates", async () => {
  const document = new EventTarget()
  vi.stubGlobal('document', document)
  // An empty container will do, as neither the events nor the update check touch its plug-ins
  // here.
  vi.stubGlobal('orvantaContainer', {})
  const calls: string[] = []
  NativeServices.events.onResume(() => calls.push('resumed'))
  document.addEventListener('check', () => calls.push('check'))
  await NativeServices.update.check()
  await NativeServices.update.check(true)
  expect(calls).toEqual(['check', 'resumed'])
})
