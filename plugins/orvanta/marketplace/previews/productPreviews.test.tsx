// @vitest-environment happy-dom
import { act } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { firstQuestions } from '../product/previewLength.ts'
import { ListPreviewRegistry } from './ListPreviewRegistry.ts'
import type { Product } from './productPreviews.tsx'

const BASE = 'https://market.example'
const FILE = `${BASE}/fundara/resource/downloadResourceFile?resourceId=o1`
const SNAPSHOT = `${BASE}/fundara/resource/get/thumbnail?url=https%3A%2F%2Fa.example&javascriptEnabled=`
/**
 * Matches any address on the network that begins with the object's id; the rest is left open.
 */
const NETWORK = expect.stringMatching(/^https:\/\/cdn\.example\/o1/)
const own = (name: string) => `/images/marketplace/${name}.png`

// The promise is returned, so the runner waits for the configuration before a case starts.
beforeEach(() => AppConfig.init({ marketplaceUrl: BASE, marketplaceCdnBaseURL: 'https://cdn.example/' }))

// An undefined entry stands for a step where there is no picture or video, or one without an
// address.
test.each<[string, Product, unknown[]]>([
  ['AS4A', { cdnPublished: true }, [NETWORK, own('ResourcePack')]],
  ['AS3A', { thumbnailPath: 't' }, [`${FILE}&resourceFileType=THUMBNAIL`]],
  ['PNG', { cdnPublished: true, thumbnailResourceUrl: 'chosen' }, [NETWORK, 'chosen']],
  ['SVG', {}, [FILE]],
  ['PNG', { driveEntry: { external: true, url: 'far' } }, ['far']],
  ['SMART_NOTEBOOK', { cdnPublished: true, thumbnailPath: 't', driveEntry: {} }, [own('SmartNotebook')]],
  ['LEARNINGPACK', {}, [own('LearningPack')]],
  ['ZIP', {}, [undefined]],
  ['RUBRIC', {}, [own('Unknown')]],
  ['URL', { url: 'https://a.example' }, [`${SNAPSHOT}true`, `${SNAPSHOT}false`, undefined]],
  ['MP4', {}, [FILE, undefined]],
  ['MP4', { external: true, url: 'https://a.example/v.mp4' }, ['https://a.example/v.mp4', undefined]],
])('the page of a %s %o shows these in turn while none can be loaded', async (objectType, fields, addresses) => {
  // The fields come last, so a case could replace the common object id.
  const item = { objectType, objectId: 'o1', ...fields }
  const Preview = ListPreviewRegistry.retrievePreviewClass(item)
  // The preview loads this module when drawn. Importing it beforehand means that the wait below
  // isn't spent on loading it.
  await import('./productPreviews.tsx')
  await render(<Preview itemData={item} />)
  // The first drawing may still lack the preview, as Bundle loads it asynchronously. Reading
  // addresses before it is there would record a false undefined.
  await expect.poll(() => act(async () => document.querySelector('.resource-preview'))).toBeTruthy()
  const seen: (string | null | undefined)[] = []
  for (;;) {
    const shown = document.querySelector('img, video')
    // The length is checked because the first address may itself be undefined, as for ZIP.
    // `at(-1)` of an empty list is undefined too, and the loop would end with nothing recorded.
    if (seen.length > 0 && seen.at(-1) === shown?.getAttribute('src')) break
    seen.push(shown?.getAttribute('src'))
    await act(async () => shown?.dispatchEvent(new Event('error')))
  }
  expect(seen).toEqual(addresses)
})

// Of 9 questions a buyer sees 3, of 10 he sees 5. The first section is used up before the second:
// with 2 and 8 questions that makes 2 and 3.
test.each([
  [
    [2, 7],
    [2, 1],
  ],
  [
    [2, 8],
    [2, 3],
  ],
])('of sections with %o questions a buyer first sees %o', (counts, shown) => {
  // Only the number of activities in a section matters here, so they carry blank ids.
  const sections = counts.map((length) => ({ activities: Array.from({ length }, () => ({ id: '' })) }))
  expect(firstQuestions(sections, {}).map(({ activities }) => activities?.length)).toEqual(shown)
})
