/*
 * Looks for picture ids in metadata that is kept as JSON text, checking what is found and changed
 * there and how long it takes.
 */
import { expect, test } from 'vitest'
import { changePictures, listPictures } from './pictures.ts'
import type { Content } from './shapes.ts'

const withMetadata = (metadata: string): Content => ({
  activityType: 'LABELLED_DIAGRAM',
  activityItemDTOs: [],
  metadata,
})

test('pictures are found however deep in the metadata, and nowhere in its texts', () => {
  // In JSON its quotes are escaped, so a backslash stands between brace and quote, and the search
  // finds no field here.
  const text = 'say "image":"no", {"image":"no"} and \\'
  const metadata = {
    image: 'a',
    text,
    list: [
      { customBackground: 'b"\\', image: null },
      { 'own,"image': 'no', image: '' },
    ],
  }
  const expected = { ...metadata, image: 'a!', list: [{ customBackground: 'b"\\!', image: null }, metadata.list[1]] }
  for (const space of [0, 2]) {
    const activity = withMetadata(JSON.stringify(metadata, null, space))
    expect([...listPictures(activity)]).toEqual(['a', 'b"\\'])
    expect(JSON.parse(changePictures(activity, (id) => `${id}!`).metadata!)).toEqual(expected)
  }
})

test('hundreds of activities with long metadata keep nobody waiting', { timeout: 12_000 }, () => {
  // The zeros and their commas make some 498,000 characters, just under the 500,000 that metadata
  // may have.
  const activity = withMetadata(JSON.stringify({ image: 'a', points: Array(249_000).fill(0) }))
  for (let count = 0; count < 200; count++) expect(listPictures(activity).size).toBe(1)
})
