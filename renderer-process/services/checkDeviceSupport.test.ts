/*
 * Gives describeDevices one microphone under two spellings and a camera without a label, and
 * checks that the result merges the first and rules out the second.
 */
import { expect, test } from 'vitest'
import { describeDevices } from './checkDeviceSupport.ts'

test('a labelled microphone can be used; devices are listed once, under one name for their kind', () => {
  const devices = describeDevices(
    [
      { kind: 'audio', id: 'desk', label: 'Desk microphone' },
      // As browsers give it: without properties of its own.
      Object.create({ kind: 'audioinput', deviceId: 'desk', label: 'Desk microphone' }),
      { kind: 'videoinput', deviceId: 'lid', label: '' },
    ],
    false,
  )
  expect(devices.disableMicrophone).toBe(false)
  // The camera's flag comes from its empty label, before that label is filled in.
  expect(devices.disableCamera).toBe(true)
  expect([...devices]).toEqual([
    { kind: 'audioinput', id: 'desk', deviceId: 'desk', label: 'Desk microphone' },
    { kind: 'videoinput', id: 'lid', deviceId: 'lid', label: expect.stringContaining('videoinput') },
  ])
})
