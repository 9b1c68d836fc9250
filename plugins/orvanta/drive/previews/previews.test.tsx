// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { findButton, press, render } from '#builder/testing/render.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ItemService } from '../services/ItemService.ts'
import { SubscriptionUrlService, SubscriptionUrls } from '../subscriptions/SubscriptionUrlService.ts'
import { DrivePreviewFactory } from './DrivePreviewFactory.tsx'
import { PageViewer } from './PageViewer.tsx'
import type { PreviewItem } from './PreviewItem.ts'

// The spies sit on shared objects such as `UserContext` and `RestClient`, so one left in place
// would answer in the next test too.
afterEach(() => void vi.restoreAllMocks())
// jsdom has no media playback and reports these methods as not implemented. They are assigned, not
// spied on, so `restoreAllMocks` leaves them in place for the whole run.
HTMLMediaElement.prototype.pause = () => undefined
HTMLMediaElement.prototype.load = () => undefined

/**
 * The `o` is the `objectId` that `show` gives to an item that names none.
 */
const FILE = '/fundara/resource/downloadResourceFile?resourceId=o'
/**
 * It ends at the id, to which a case adds its own rest, such as `o&pageNumber=2`.
 */
const PAGE = '/fundara/resource/downloadResourcePage?resourceId='

/** Older views are drawn in several steps. */
async function settle(): Promise<void> {
  // An empty `act` lets waiting promises finish and draws what they changed. A view that is
  // imported first and then loads something needs several such rounds.
  for (let step = 0; step < 5; step++) await act(async () => undefined)
}

/**
 * The item is spread over the default ids, so a case may bring its own. It is frozen because a
 * preview that wrote to its item would then throw; the freeze reaches only the item's own fields,
 * not the lists inside it.
 */
async function show(item: PreviewItem, config?: object): Promise<void> {
  await render(
    DrivePreviewFactory.retrievePreviewInstance(Object.freeze({ id: 'i', objectId: 'o', ...item }), false, { config }),
  )
  await settle()
}

/**
 * `closest` begins at the element itself, so this leaves out hidden elements as well as those
 * inside a hidden panel, such as a tab that is not selected.
 */
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].filter((one) => !one.closest('[hidden]')).map((one) => one.textContent)
/**
 * The first element with an address in document order counts. The attribute is read as written,
 * since the `src` property would give the address resolved against the page.
 */
const source = () => document.querySelector('[src]')?.getAttribute('src')

/**
 * Opens a tab by its place, counted from 0, and returns the text of the panels that are visible
 * afterwards. With one such panel that is its text alone, without a comma.
 */
async function openTab(index: number): Promise<string> {
  await act(async () => document.querySelectorAll<HTMLElement>('[role=tab]')[index]!.click())
  await settle()
  return texts('[role=tabpanel]').join()
}

test('a type finds its preview, a kind’s name too, and only two kinds have another in full size', () => {
  const { retrieve } = DrivePreviewFactory
  // `retrieve` is called here without its factory, so it must not depend on `this`.
  expect(retrieve('AS4A')).toBe(retrieve('SCRIBORA'))
  // Plain objects inherit `toString`, so a bare lookup in a table of kinds would return a function
  // for it instead of nothing.
  expect([retrieve('CATEGORY'), retrieve('toString')]).toEqual([undefined, undefined])
  const differs = (type: string) => retrieve(type) !== retrieve(type, true)
  // Full size has a view of its own for a lesson and a rubric, while a simulation and a PDF get
  // the same one either way.
  expect(['LESSON', 'RUBRIC', 'SIMULATION', 'PDF'].map(differs)).toEqual([true, true, false, false])
})

// Each case pairs an item with a part of the address that its first `src` must contain. The
// flipchart, for one, has both ids, and its `driveEntryId` wins over the default `objectId`.
test.each<[PreviewItem, string]>([
  [{ objectType: 'PNG' }, FILE],
  [
    { objectType: 'PNG', sourceType: 'tenant_community', formattedURL: 'https://far.example/p' },
    'https://far.example/p',
  ],
  [{ objectType: 'MP3' }, FILE],
  [{ objectType: 'MP4', external: false, formattedURL: FILE }, FILE],
  [{ objectType: 'VIDEO', external: true, url: 'https://far.example/v.mp4' }, 'https://far.example/v.mp4'],
  [{ objectType: 'URL', url: 'https://www.youtube.com/watch?v=abc' }, '/embed/abc'],
  [{ objectType: 'URL', url: 'https://far.example/' }, '/get/thumbnail?url=https%3A%2F%2Ffar.example%2F'],
  [
    { objectType: 'WIDGET', serverDomain: 'https://far.example/fundara' },
    'https://far.example/fundara/resource/i/index.html',
  ],
  [{ objectType: 'FLIPCHART', driveEntryId: 'd' }, `${PAGE}d&pageNumber=1`],
  [{ objectType: 'PDF', serverDomain: 'https://far.example' }, `https://far.example${PAGE}o&pageNumber=1`],
  [{ objectType: 'AS3A' }, '/images/marketplace/ResourcePack.png'],
  [{ objectType: 'SMART_NOTEBOOK', thumbnailResourceUrl: `${FILE}&resourceFileType=THUMBNAIL` }, FILE],
  [{ objectType: 'BEHAVIORAL_BADGE', badgeImageData: 'data:image/png;base64,AA' }, 'data:image/png;base64,AA'],
])('%o is shown from %s', async (item, address) => {
  await show(item)
  expect(source()).toContain(address)
  // The notebook's stored address already contains `FILE`, so the check above would pass with the
  // suffix still on. This one proves that `resourceFileType=THUMBNAIL` has gone.
  expect(source()).not.toContain('THUMBNAIL')
})

test.each(['URL', 'SIMULATION', 'GRAPH_CALCULATOR', 'FLV'])(
  'a %s neither frames nor links a script',
  async (objectType) => {
    await show({ objectType, url: 'javascript:alert(1)' })
    // The markup is searched for an attribute value that begins with the script, whichever
    // attribute it is, and for a frame of any address. The same words as visible text would not
    // fail the test.
    expect(document.body.innerHTML).not.toMatch(/="javascript|<iframe/)
  },
)

// The columns are the type, the event that the player fires, the content type of the file, and
// whether a download takes the player's place.
test.each([
  ['OGG', 'error', 'application/ogg', true],
  ['AVI', 'error', 'video/x-msvideo', true],
  // The sound of a phone's film alone would play.
  ['MOV', 'loadedmetadata', 'video/quicktime', true],
  // It is a recorded voice.
  ['WEBM', 'loadedmetadata', 'video/webm', false],
])('a %s with %s is offered as a file if this browser can’t play it', async (objectType, sign, type, isOffered) => {
  // Each request gets this same answer. It has no body that could be used up, so it can be given
  // more than once.
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(null, { headers: { 'Content-Type': type } }))
  await show({ objectType })
  // jsdom loads no media, so the event that a browser would send is fired by hand. It does not
  // bubble and therefore has to be sent to the player itself.
  await act(async () => document.querySelector('audio, video')!.dispatchEvent(new Event(sign)))
  await settle()
  const file = [...document.querySelectorAll('a[download]')].at(-1)
  // When the file is offered, the link replaces the player. Otherwise there is no download link,
  // hence `undefined`, and the player is still there.
  expect([file?.getAttribute('href')?.includes(FILE), Boolean(document.querySelector('audio, video'))]).toEqual(
    isOffered ? [true, false] : [undefined, true],
  )
})

test('a flipchart begins at its first page again when its tab comes back', async () => {
  await show({ objectType: 'FLIPCHART', convertedPages: 2, description: '  ' })
  await press('Next')
  // Page 2 of 2 is the last, so the button that led to it is now disabled.
  expect([source(), findButton('Next')?.disabled, texts('.ov-paged__caption')]).toEqual([
    `${PAGE}o&pageNumber=2`,
    true,
    ['Page 2 of 2'],
  ])
  // A description of blanks alone counts as none.
  expect(await openTab(1)).toBe('There is no description yet.')
  // Selecting a tab hands it the item again, and with that the viewer drops page 2 and starts
  // over.
  expect(await openTab(0)).toBe('Page 1 of 2')
})

test.each<[string, PreviewItem, number, string]>([
  [
    'the description "null" is none',
    { objectType: 'ASSESSMENT', description: 'null' },
    0,
    'There is no description yet.',
  ],
  [
    'instructions may begin with a blank line',
    { objectType: 'ASSIGNMENT', instructions: '<p> </p><p>Read.</p>' },
    1,
    ' Read.',
  ],
  [
    'blank instructions are none',
    { objectType: 'ASSIGNMENT', instructions: '<p> </p>' },
    1,
    'There are no instructions yet.',
  ],
  [
    'an assignment lists its resources',
    { objectType: 'ASSIGNMENT', resources: [{ name: 'Map', type: 'png' }] },
    2,
    'Map',
  ],
  [
    'a folder names the others',
    {
      objectType: 'MICRO_COMMUNITY',
      users: [
        { personId: 'me', name: 'Maya' },
        { personId: 'r', name: 'Ravi' },
      ],
    },
    0,
    'Ravi',
  ],
])('%s', async (_, item, tab, text) => {
  // The folder case needs a known reader: `me` is Maya, who is left out of the list, so that Ravi
  // alone remains.
  vi.spyOn(UserContext, 'user').mockReturnValue({ id: 'me' } as never)
  await show(item)
  // The text must match exactly. The instructions keep the blank of their first paragraph, as
  // trimming only decides whether there are any.
  expect(await openTab(tab)).toBe(text)
})

test.each<[PreviewItem, string[]]>([
  [
    { objectType: 'ASSESSMENT', assessmentSections: [{ activities: [1, 2, 3] }, { activities: [4] }] },
    ['Description', 'Questions4'],
  ],
  [{ objectType: 'ASSESSMENT' }, ['Description', 'Questions0']],
  [{ objectType: 'ACTIVITYBANK' }, ['Description', 'Questions']],
  [{ objectType: 'LEARNINGACTIVITY' }, ['Activity', 'Description']],
])('the tabs of %o', async (item, tabs) => {
  await show(item)
  // The number follows the title without a space: 3 and 1 activities give `Questions4`. An
  // assessment without sections shows 0, while an item bank without a number shows none.
  expect(texts('[role=tab]')).toEqual(tabs)
})

test('a badge can be shown without tabs', async () => {
  // `contentOnly` comes with the config, not with the item, and makes the preview draw the picture
  // in place of the strip.
  await show({ objectType: 'BEHAVIORAL_BADGE', badgeImageData: 'data:,' }, { contentOnly: true })
  expect([texts('[role=tab]'), source()]).toEqual([[], 'data:,'])
})

test('a rubric shows each reader’s criteria in order, and stays as it is', async () => {
  // The list is out of order, and its first entry has no text for students, so their table has one
  // row and the teacher's has two.
  const criteriaList = [
    { sortSequence: 2, teacherText: '<p>Spelling</p>', studentText: '', maxPoints: 3 },
    { sortSequence: 1, teacherText: '<b>Ideas</b>', studentText: 'My ideas', maxPoints: 5 },
  ]
  // The item is frozen only on its surface, so sorting this list in place would go unnoticed
  // without a copy to compare with.
  const before = structuredClone(criteriaList)
  // A full rubric opens on its second tab, the students' criteria.
  await show({ objectType: 'RUBRIC', criteriaList }, { fullPreview: true })
  expect(texts('td')).toEqual(['My ideas', '5'])
  await openTab(0)
  // Sequence 1 now comes before 2, and the teacher's text has lost its markup, so no `b` is left
  // in a cell.
  expect([texts('td'), document.querySelector('td b'), criteriaList]).toEqual([
    ['Ideas', '5', 'Spelling', '3'],
    null,
    before,
  ])
})

test('a notebook pages through its sections and notes', async () => {
  // A note belongs to the section whose id stands in its `segment`.
  const note = (section: string, name?: string) => ({
    type: 'NOTE',
    name,
    segment: { id: section },
    components: [{ blob: { content: '<p>Hi</p>' } }],
  })
  const section = (id: string) => ({ id, type: 'NOTE_SECTION', name: id })
  // Section A holds a named and an unnamed note, and B holds none. Each section also has a page of
  // its own, which makes four pages.
  await show({ objectType: 'NOTEBOOK', notes: [section('A'), note('A', 'Bees'), note('A'), section('B')] as never })
  const captions = texts('.ov-paged__caption')
  // The button is disabled on the last page, which ends the walk. The first caption was taken
  // before any press, so four pages need three.
  while (!findButton('Next')?.disabled)
    captions.push(await press('Next').then(() => texts('.ov-paged__caption').join()))
  expect(captions).toEqual(['Section 1 of 2: A ', 'Section 1 : Bees', 'Section 1 : Page 2 of 2', 'Section 2 of 2: B '])
})

test('an item of another server takes its files from there, in a copy', () => {
  // The path stands alone, inside `url()`, inside an attribute and behind another host. The
  // server's own address contains `/fundara/resource/` as well and has to stay as it is.
  const lesson = {
    serverDomain: 'https://school.example/fundara/resource/outsideFile/far',
    a: FILE,
    b: `url(${FILE})`,
    c: `<img src="${FILE}">`,
    d: `https://x.example${FILE}`,
  }
  const far = `${lesson.serverDomain}${FILE}`
  // `d` is unchanged because it already names a host before the path.
  expect(ItemService.updateExternalLessonComponents(lesson)).toEqual({
    ...lesson,
    a: far,
    b: `url(${far})`,
    c: `<img src="${far}">`,
  })
  expect(lesson.a).toBe(FILE)
})

test.each([
  ['https://p.example/a', 'https://p.example/a?token=T'],
  ['https://p.example/a?b=1#c?d', 'https://p.example/a?b=1&token=T#c?d'],
  ['https://p.example/a?token=old&tokens=2', 'https://p.example/a?token=T&tokens=2'],
  ['https://p.example/a?b?c', undefined],
  ['', undefined],
])('the token goes into %s', (address, opened) => {
  // The token goes before the fragment, where a second question mark does no harm. An old `token`
  // is replaced, but `tokens` is another name and stays. Two question marks before any fragment
  // give no address.
  expect(SubscriptionUrlService.constructURL(address, 'T')).toBe(opened)
})

test('a token is used until it has run out', async () => {
  vi.spyOn(RestClient, 'get').mockResolvedValue(true)
  const clock = vi.spyOn(Date, 'now')
  // The token's name tells when it was fetched: `at0` is made at 0 and runs out at 10.
  vi.spyOn(ItemService, 'getSubscriptionTokenInfo').mockImplementation(() => ({
    jwtToken: `at${Date.now()}`,
    tokenExpiration: Date.now() + 10,
  }))
  const service = new SubscriptionUrls()
  const opened: string[] = []
  // `mockReturnValue` returns the clock's mock, which is truthy, so the expression sets the time
  // and then passes `'a'` as the address.
  for (const now of [0, 9, 10]) opened.push(await service.getSubscriptionURL(7, clock.mockReturnValue(now) && 'a'))
  // At 9 the first token is still used. At 10, the very moment it runs out, a new one is fetched.
  expect(opened).toEqual(['a?token=at0', 'a?token=at0', 'a?token=at10'])
})

test.each<[string, string, boolean, string]>([
  ['URL', 'ACTIVE', true, '<iframe src="https://p.example/a?token=T"'],
  ['URL', 'ACTIVE', false, 'item-unavailable.png'],
  ['URL', 'EXPIRED', true, 'item-expired.png'],
  ['PNG', 'DELETED', true, 'item-removed.png'],
  ['LEARNINGPACK', 'ACTIVE', false, '<p>Begin here</p>'],
  ['LEARNING_PACK', 'EXPIRED', false, 'item-expired.png'],
])('a %s whose subscription is %s, framed: %s', async (objectType, status, allowsFrames, shown) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  // A refused request stands for a page that does not allow frames.
  vi.spyOn(RestClient, 'get').mockImplementation(async () => allowsFrames || Promise.reject(new Error('No frames')))
  vi.spyOn(ItemService, 'getSubscriptionTokenInfo').mockReturnValue({ jwtToken: 'T', tokenExpiration: 0 })
  // Both spellings of the pack go without authentication, and an active one shows its instructions
  // instead of a page.
  const requiresAuthentication = !objectType.includes('PACK')
  const subscriptionInfo = { status, productId: 1, requiresAuthentication, instructions: '<p>Begin here</p>' }
  await show({ objectType, url: 'https://p.example/a', subscriptionInfo })
  // The views arrive in steps of unknown number, so the document is read again and again until the
  // expected part appears.
  await expect.poll(() => settle().then(() => document.body.innerHTML), { timeout: 20_000 }).toContain(shown)
})

test('the pages of a lesson’s file come one at a time, without those that were passed, and the last one stays until then', async () => {
  // Keeps the `resolve` of each page being drawn, so that the test decides when a drawing is done.
  const finish = new Map<number, (url: string) => void>()
  const drawPage = vi.fn((_: string, page: number) => new Promise<string>((resolve) => finish.set(page, resolve)))
  // Only the first page has a picture in the file. Decoding any other fails, which sends the
  // search on to the shell.
  vi.stubGlobal(
    'Image',
    class {
      src = ''
      decode = async () => {
        if (!this.src.endsWith('_1.png')) throw new Error('No such file')
      }
    },
  )
  const before = DesktopBridge.lessonService
  DesktopBridge.lessonService = { drawPage } as unknown as typeof before
  // `restoreAllMocks` undoes neither an assigned property nor a stubbed global. This also runs
  // when an expectation fails.
  onTestFinished(() => {
    DesktopBridge.lessonService = before
    vi.unstubAllGlobals()
  })
  await render(<PageViewer basePageUrl="file:///lesson/atlas.pdf" total={9} />)
  await settle()
  expect(source()).toBe('file:///lesson/atlas/atlas_1.png')
  // Four presses lead from page 1 to page 5. The drawing of page 2 is still open, so the searches
  // for 3, 4 and 5 wait behind it.
  for (let turns = 0; turns < 4; turns++) {
    await press('Next')
    await settle()
  }
  expect(source()).toBe('file:///lesson/atlas/atlas_1.png')
  // Page 2 is done but no longer wanted, so it is not shown. The searches for 3 and 4 end at once,
  // and the one for 5 starts.
  finish.get(2)!('data:,2')
  await settle()
  // This entry exists only because page 2 was finished first; before that, page 5 had not been
  // asked for.
  finish.get(5)!('data:,5')
  await settle()
  expect(source()).toBe('data:,5')
  expect(drawPage.mock.calls).toEqual([2, 5].map((page) => ['file:///lesson/atlas.pdf', page]))
})
