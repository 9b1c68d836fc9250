/*
 * Opens one stored picture card twice and compares the id of the card and those of its components,
 * which must not change between openings.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { openCard } from '#lesson/model/storedForm.ts'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { PollUtils } from './PollUtils.ts'

test('a picture that was sent to students is the same card to a page that is loaded again', async () => {
  onTestFinished(() => void vi.unstubAllGlobals())
  // This `decode` resolves at once, so that no real picture has to be decoded.
  vi.stubGlobal(
    'Image',
    class {
      decode = async () => {}
    },
  )
  const card = await PollUtils.createPictureCard(
    'data:image/gif;base64,R0lGODlhAQABAIAAAP///wAAACwAAAAAAQABAAACAkQBADs=',
  )
  // Opens the card anew at each call.
  const readIds = () => {
    const { id, components } = openCard(card)
    return [id, ...components.map((one) => one.id)]
  }
  expect(readIds()).toEqual(readIds())
})
