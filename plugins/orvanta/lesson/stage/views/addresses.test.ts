/*
 * Checks the store of picture addresses by counting real calls through a spy, and the answer for
 * null.
 */
import { expect, test, vi } from 'vitest'
import { isShowableData } from '#foundation/richText/pictureData.ts'
import { mediaAddress, playedAddress } from './addresses.ts'

vi.mock('#foundation/richText/pictureData.ts', { spy: true })

test('a photo that a card shows hundreds of times is read through once', () => {
  const photo = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'
  const others = Array.from({ length: 30 }, (_, index) => `data:image/png;base64,${index}`)
  for (const _ of Array(700)) for (const address of [photo, ...others]) mediaAddress(address)
  // The 31 addresses stay below the limit of 50, so none is dropped. A refused one is kept as
  // empty text, which `??` doesn't look up again.
  expect(isShowableData).toHaveBeenCalledTimes(31)
  expect([photo, others[0]].map((address) => mediaAddress(address))).toEqual([photo, ''])
})

test('a component whose file says that it has no picture is shown without one', () => {
  expect([mediaAddress(null), playedAddress(null)]).toEqual(['', ''])
})
