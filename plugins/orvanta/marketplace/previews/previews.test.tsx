// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'
import { ListPreviewRegistry } from './ListPreviewRegistry.ts'

// Tells React that this environment supports `act`; without it React warns about each update.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

const BASE = 'https://market.example'
const FILE = `${BASE}/fundara/resource/downloadResourceFile?resourceId=o1`
const THUMBNAIL = `${FILE}&resourceFileType=THUMBNAIL`
/**
 * Ends before the value of the last parameter, so that a case can add true or false.
 */
const SNAPSHOT = `${BASE}/fundara/resource/get/thumbnail?url=https%3A%2F%2Fa.example%2F%3Fb&javascriptEnabled=`
const NETWORK = 'https://cdn.example/o1/cover.png'
/**
 * An item with a picture on the marketplace's server. `published` is the same item with a copy on
 * the delivery network, which should be tried first.
 */
const stored = { objectId: 'o1', thumbnailPath: '/cover.png' }
const published = { ...stored, cdnPublished: true }
const outside = { external: true, thumbnailPath: 'https://a.example/t.png' }

beforeEach(async () => {
  // Only Date is faked, so real timers still run the asynchronous work. The fixed time 5 turns up
  // as t=5 in the flipchart's address.
  vi.useFakeTimers({ now: 5, toFake: ['Date'] })
  // The previews read both base addresses from AppConfig while drawing, so it has to be ready
  // before each case.
  await AppConfig.init({ marketplaceUrl: BASE, marketplaceCdnBaseURL: 'https://cdn.example/' })
})

/** The addresses that a thumbnail shows one after another while none can be loaded. */
async function findPictures(item: StoreItem): Promise<string[]> {
  const Preview = ListPreviewRegistry.listPreview(item)
  const holder = document.createElement('div')
  const root = createRoot(holder)
  await act(async () => root.render(<Preview itemData={item} />))
  const seen: string[] = []
  // Each round reads the address, then fires an error as a browser would for a picture that can't
  // be had. The loop ends when an error no longer changes the address, so the last one is listed
  // once.
  for (;;) {
    const image = holder.querySelector('img')
    const background = holder.querySelector<HTMLElement>('[style*="background-image"]')?.style.backgroundImage
    // A background goes before an image element, since the image may be just an icon. The pattern
    // strips url( ) and its quotes; without any picture the address is an empty string.
    const address = background?.replace(/^url\("?|"?\)$/g, '') ?? image?.getAttribute('src') ?? ''
    if (address === seen.at(-1)) return seen
    seen.push(address)
    // Without an image there is nothing to fire at; the next round then finds the same address and
    // ends.
    await act(async () => image?.dispatchEvent(new Event('error')))
  }
}

// The addresses stand in the order in which they are tried. A web page, for example, asks for a
// snapshot with scripts, then for one without, and then gives up with an empty address.
test.each<[string, StoreItem, string[]]>([
  ['PDF', published, [NETWORK, THUMBNAIL]],
  ['PDF', { ...published, thumbnailResourceUrl: 'chosen' }, [NETWORK, 'chosen']],
  ['PNG', published, [NETWORK, FILE]],
  ['PNG', { external: true, url: 'https://a.example/p.png' }, ['https://a.example/p.png']],
  ['MP4', { ...published, thumbnailResourceUrl: 'chosen' }, [NETWORK, THUMBNAIL]],
  ['MP4', { thumbnailResourceUrl: 'chosen' }, ['']],
  ['AS4A', published, [NETWORK, THUMBNAIL]],
  ['AS4A', { objectId: 'o1', cdnPublished: true }, ['/images/marketplace/ResourcePack.png']],
  ['AS3A', outside, ['https://a.example/t.png']],
  ['SMART_NOTEBOOK', {}, ['/images/marketplace/SmartNotebook.png']],
  ['URL', { url: 'https://a.example/?b' }, [`${SNAPSHOT}true`, `${SNAPSHOT}false`, '']],
  ['FLIPCHART', stored, [`${BASE}/fundara/resource/downloadResourcePage?resourceId=o1&pageNumber=1&t=5`]],
  ['FLIPCHART', { ...stored, thumbnailPath: 'a.null', thumbnailResourceUrl: 'chosen' }, ['']],
  [
    'LEARNINGACTIVITY',
    { learningActivityType: 'PELMANISM' },
    ['images/activities/library/default-theme-backgrounds/blue.webp'],
  ],
  ['ZIP', { thumbnailResourceUrl: 'chosen' }, ['chosen']],
  ['something new', {}, ['']],
])('%s %o', async (objectType, item, pictures) => {
  // Puts the page at the root path, which goes with the expected addresses that start with
  // /images.
  history.replaceState(null, '', '/')
  expect(await findPictures({ objectType, ...item })).toEqual(pictures)
})

test('a flipchart keeps its picture when the list is drawn anew', async () => {
  const item = { objectType: 'FLIPCHART', ...stored }
  const Preview = ListPreviewRegistry.listPreview(item)
  const holder = document.createElement('div')
  const root = createRoot(holder)
  const addresses: (string | undefined)[] = []
  // The new width makes the second drawing a real update of the same mounted component, so its
  // state is kept.
  for (const width of [200, 300]) {
    await act(async () => root.render(<Preview itemData={item} width={width} />))
    addresses.push(holder.querySelector('img')?.src)
    // Moves the clock on after the first drawing. Were the time read at each drawing, the second
    // address would end in t=1000 instead of t=5.
    vi.setSystemTime(1000)
  }
  expect(addresses[1]).toBe(addresses[0])
})
