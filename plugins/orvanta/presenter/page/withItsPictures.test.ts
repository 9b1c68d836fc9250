// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { comingEdits } from '#lesson/editing/comingEdits.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { withItsPictures } from './withItsPictures.ts'

/**
 * The cards differ only in the address of their picture, which is what the wait is decided by.
 */
const cardWith = (url: string) => openCard({ id: 'card', components: [{ type: 'image', blob: { url } }] })

test('a card goes to the class with the picture that is still being stored, and any other at once', async () => {
  let card = cardWith('temp')
  let store = () => {}
  const storing = new Promise<void>((resolve) => {
    store = resolve
  })
  // The card is replaced only after storing resolves, and that whole chain is noted, so whoever
  // waits for it finds the new address.
  void comingEdits.note(storing.then(() => (card = cardWith('/fundara/photo'))))
  const other = cardWith('/fundara/other')
  expect(await withItsPictures(() => other)).toBe(other)
  // Called before the picture is stored, it has to read the card a second time to get the new one.
  const shown = withItsPictures(() => card)
  store()
  expect((await shown).components).toMatchObject([{ blob: { url: '/fundara/photo' } }])
})
