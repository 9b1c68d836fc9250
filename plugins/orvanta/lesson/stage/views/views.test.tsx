// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { ImageUriUploadService } from '#drive/uploads/ImageUriUploadService.ts'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Component, ComponentBlob, ComponentStyles } from '../../model/Component.ts'
import { EmbeddableService } from '../../model/EmbeddableService.ts'
import { NEW_PICTURE } from '../../model/newPicture.ts'
import { CardView, type CardViewProps } from '../card/CardView.tsx'
import { guests } from '../card/guests.ts'
import { CARD_VIEW_MODE as MODE } from '../card/modes.ts'
import { addDroppedPicture } from '../card/renderers/addDroppedPicture.ts'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'
import { OpenPages } from '../ink/openPages.ts'
import { growPlayer } from './AudioComponentView.tsx'
import { type DocumentViewerProps, findPages } from './DocumentComponentView.tsx'
import { placePicture } from './ImageComponentView.tsx'

const { draw, find, events, handlers } = cardPage()
/**
 * Props that are given replace the default as a whole: a test that passes only a mode draws a card
 * that isn't live.
 */
const show = (component: Component, props: CardViewProps = { interactiveEnable: true }) =>
  draw(<CardView model={cardOf('a', [component])} {...handlers} {...props} />)

/** Of one point. */
const DOT = 'data:image/gif;base64,R0lGODlhAQABAIAAAP///wAAACwAAAAAAQABAAACAkQBADs='
/**
 * Tests put their own players into this shared object. The copy is taken before the first of them
 * and written back after each, so a replaced guest doesn't reach the next test.
 */
const realGuests = { ...guests }
afterEach(() => {
  Object.assign(guests, realGuests)
})

// On a card of 800 by 600, a width of 100% makes 1600 by 600 into 800 by 300, and a height of 1200
// is halved to fit. A picture that has its size yields undefined, so nothing is changed. Centring
// gives (600 - 300) / 2 = 150 from the top or (800 - 100) / 2 = 350 from the left, and clears its
// flag.
test.each([
  [{}, [400, 300], { width: 400, height: 300 }],
  [{ width: '100%' }, [1600, 600], { width: 800, height: 300 }],
  [{}, [600, 1200], { width: 300, height: 600 }],
  [{ width: 100, height: 100 }, [400, 300], undefined],
  [
    { renderingFlags: { centerVertically: true } },
    [400, 300],
    { width: 400, height: 300, top: 150, renderingFlags: undefined },
  ],
  [{ width: 100, height: 50, centerHorizontally: true }, [400, 300], { left: 350, centerHorizontally: undefined }],
])('a picture with the styles %j and the size %j is placed', (styles, [width = 0, height = 0], found) => {
  const picture = { ...componentOf('a', 'image'), styles }
  // The strict comparison tells a flag that is set to undefined from one that is absent. The first
  // clears the flag in the styles, the second would leave it.
  expect(placePicture(picture, { width, height }, { width: 800, height: 600 })).toStrictEqual(found)
})

// The middle of the card is (800 - 400) / 2 = 200 and (600 - 300) / 2 = 150, which is free below a
// title that ends at 100. Beside the text that starts at 400, the picture shrinks to 360 by 270
// and keeps its shape. With no room left it goes to the middle all the same.
test.each<[string, ComponentStyles[], ComponentStyles, number?]>([
  ['below a title', [{ left: 50, top: 40, width: 700, height: 60 }], { left: 200, top: 150, width: 400, height: 300 }],
  [
    'smaller beside texts',
    [{ left: 400, top: 0, width: 390, height: 500 }],
    { left: 10, top: 10, width: 360, height: 270 },
  ],
  [
    'in the middle of a full card',
    [{ left: 0, top: 50, width: 780, height: 450 }],
    { left: 200, top: 150, width: 400 },
  ],
  ['over all of an empty card of its shape', [], { left: 0, top: 0, width: 800, height: 600 }, 1600],
])('a new picture goes %s', (_, boxes, place, width = 400) => {
  const picture = { ...componentOf('a', 'image'), styles: NEW_PICTURE }
  const card = cardOf('card', [picture, ...boxes.map((styles, at) => ({ ...componentOf(`${at}`, 'text'), styles }))])
  // The shape is that of the card, 4 to 3. A width of 1600 gives a height of 1200, which is halved
  // to cover the card exactly.
  const natural = { width, height: 0.75 * width }
  expect(placePicture(picture, natural, { width: 800, height: 600 }, card)).toMatchObject(place)
})

test('a picture comes from the given server, shows its crop, and gives way when it fails', async () => {
  // Half of the picture's width fills the frame, so the whole is drawn at 1 / 0.5 = 200%. The
  // quarter that is cut off on the left is then 0.25 * 200% = 50% of the frame.
  const crop = { left: 0.25, top: 0, width: 0.5, height: 1 }
  await show(componentOf('a', 'image', { url: '/fundara/resource/one', crop }), { urlPrefix: 'https://store.test' })
  const picture = find<HTMLImageElement>('img')!
  expect([picture.src, picture.style.left, picture.style.width]).toEqual([
    'https://store.test/fundara/resource/one',
    '-50%',
    '200%',
  ])
  act(() => void picture.dispatchEvent(new Event('error')))
  expect(find('.ov-component')!.textContent).toBe("This can't be shown")
})

// Browsers drop line breaks inside an address, so the third one still names a drawing. The last
// shows that the `url()` around an address is taken off and a GIF passes.
test.each([
  ['data:image/svg+xml,<svg/>', null],
  ['url(data:image/svg+xml,<svg/>)', null],
  [`URL( 'da\nta: image/svg+xml,<svg/>' )`, null],
  [`url(${DOT})`, DOT],
])(
  'of pictures that stand in a component, the page draws no drawing, as a short one can take it minutes: %s',
  async (url, drawn) => {
    await show(componentOf('a', 'image', { url }))
    expect(find('img')?.getAttribute('src') ?? null).toBe(drawn)
  },
)

test('a picture of the web that is long in coming to the school is shown once it is there', async () => {
  // The waits are 10 and 20 seconds, so the clock is moved by hand. Cleaning up in
  // `onTestFinished` also happens when an expectation fails.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const tries: HTMLImageElement[] = []
  // A constructor that returns an object makes `new Image()` yield that object, so the test holds
  // the very picture that is being waited for. An arrow function couldn't be called with `new`.
  vi.stubGlobal('Image', function makeImage() {
    tries.push(document.createElement('img'))
    return tries.at(-1)
  })
  onTestFinished(() => void vi.unstubAllGlobals())
  const url = '/fundara/resource/downloadResourceFile?resourceId=web-1'
  await show({ ...componentOf('a', 'image'), blob: { url } })
  act(() => void find('img')!.dispatchEvent(new Event('error')))
  expect(find('.ov-component')!.textContent).toBe("This can't be shown")
  // The picture for the retries gets its address only when the first wait is over, not at the
  // moment of failure.
  vi.advanceTimersByTime(10_000)
  expect(tries.map(({ src }) => new URL(src).search)).toEqual(['?resourceId=web-1'])
  tries[0]!.dispatchEvent(new Event('error'))
  // Both tries give the same address to the same picture. Emptying it first lets the next
  // expectation tell the second try from the first.
  tries[0]!.src = ''
  // The wait has doubled after the second failure, so 10 seconds more wouldn't be enough here.
  vi.advanceTimersByTime(20_000)
  expect(new URL(tries[0]!.src).search).toBe('?resourceId=web-1')
  act(() => void tries[0]!.dispatchEvent(new Event('load')))
  expect(find<HTMLImageElement>('img')!.src).toContain(url)
})

test('a dropped picture that the school refuses is kept in the lesson itself', async () => {
  vi.spyOn(ErrorLog, 'error').mockImplementation(() => {})
  vi.spyOn(ImageUriUploadService, '_createResourceFromBase64').mockRejectedValue(new Error('away'))
  await addDroppedPicture(new File(['a'], 'a.png', { type: 'image/png' }), 'card', handlers.onComponentEvent)
  // A list must match in length too, so these are the only two events: the component is created
  // with a temporary url, which is then replaced by the file's own data.
  expect(events.map(({ data }) => data)).toMatchObject([
    { component: { blob: { url: 'temp' } } },
    { changes: { blob: [{ property: 'url', value: 'data:image/png;base64,YQ==' }] } },
  ])
})

// For each role the size is one that isn't kept in the lesson, unlike the single byte of the test
// before. As base64 the data grows by a third, so 3,000,000 bytes become 4,000,000 characters.
test.each([
  ['student', 1_000_000],
  ['teacher', 3_000_000],
])('a %s’s large photo that the school refuses leaves no empty frame', async (who, size) => {
  vi.spyOn(ErrorLog, 'error').mockImplementation(() => {})
  vi.spyOn(UserContext, 'isStudent').mockReturnValue(who === 'student')
  vi.spyOn(ImageUriUploadService, '_createResourceFromBase64').mockRejectedValue(new Error('away'))
  const photo = new File(['a'.repeat(size)], 'a.png', { type: 'image/png' })
  await addDroppedPicture(photo, 'card', handlers.onComponentEvent)
  // The component is created before the upload is tried, so giving up has to take it away again.
  expect(events.map(({ type }) => type)).toEqual([COMPONENT_EVENT.CREATE, COMPONENT_EVENT.REMOVE])
})

/**
 * The long part follows the `#`, as with services that keep a drawing in its address. It must come
 * through `pageAddress` uncut.
 */
const DRAWING = `https://v.test/#${'a'.repeat(20_000)}`

// The last two columns are the frame's `src` and whether it keeps its origin. Embedded HTML goes
// into `srcdoc`, so its `src` is null. For the script address `pageAddress` returns the empty
// text, and the code is then framed as HTML without origin.
test.each<[string, ComponentBlob, string | null, boolean]>([
  ['an outside page keeps its origin', { url: 'example.org/a' }, 'https://example.org/a', true],
  ['an uploaded page has none', { url: '/fundara/widget/page' }, '/fundara/widget/page', false],
  ['nor has one that names our host', { url: `${location.origin}/x` }, `${location.origin}/x`, false],
  ['nor has embedded HTML', { content: '<b>a</b><script>1</script>' }, null, false],
  [
    'a lone outside frame is framed itself, with a whole drawing in its address',
    { content: `<iframe src="${DRAWING}"></iframe>` },
    DRAWING,
    true,
  ],
  ['but not with a script address', { content: '<iframe src="javascript:alert(1)"></iframe>' }, null, false],
])('%s', async (_, blob, src, keepsOrigin) => {
  // Only the plain outside page is asked about. Until the answer is there, `WebContentView` shows
  // its picture in place of a frame, and the test would find none.
  vi.spyOn(EmbeddableService, 'isEmbeddable').mockResolvedValue(true)
  await show(componentOf('a', 'embeddable', blob))
  const frame = find('iframe')!
  expect([frame.getAttribute('src'), frame.getAttribute('sandbox')!.includes('allow-same-origin')]).toEqual([
    src,
    keepsOrigin,
  ])
})

test.each([' JavaScript:alert(1)', 'java\nscript:alert(1)', 'data:text/html,<script>1</script>'])(
  '%j is neither framed nor linked',
  async (url) => {
    // Links and frames take different branches in `WebContentView`, so each address is tried as
    // both.
    for (const isLink of [true, false]) {
      await show(componentOf('a', 'webpage', { url, isLink }))
      expect(find('iframe, a')).toBeNull()
    }
  },
)

test('a page that refuses frames becomes a link', async () => {
  // `askForFrames` turns the rejection into false. Only that false makes a link: while the answer
  // is undefined, the picture stays.
  vi.spyOn(EmbeddableService, 'isEmbeddable').mockRejectedValue('refused')
  await show(componentOf('a', 'webpage', { url: 'https://www.example.org/' }))
  const link = find('a')
  expect([find('iframe'), link?.getAttribute('href'), link?.textContent]).toEqual([
    null,
    'https://www.example.org/',
    'example.org',
  ])
})

test('a widget of another school shows its sign, as our server lets no pages of theirs through', async () => {
  const urlPrefix = `${location.origin}/fundara/resource/outsideFile/far`
  await show(componentOf('a', 'widget', { url: '/fundara/resource/dice/index.html' }), { urlPrefix })
  expect([find('iframe'), find('.p-icon-puzzle-piece')]).toEqual([null, expect.anything()])
})

// The mode matters for embedded HTML: on other cards that aren't live it stands in an inert frame,
// while a thumbnail has only a placeholder.
test.each(['embeddable', 'widget', 'video', 'audio'])('a thumbnail has no live %s', async (type) => {
  await show(componentOf('a', type, { url: '/fundara/a', content: type === 'embeddable' ? '<b>a</b>' : '' }), {
    mode: MODE.THUMB,
  })
  expect(find('iframe, video, audio')).toBeNull()
})

// A server with a resource's id goes before the relative url. A full address is kept, though there
// is an id as well.
test.each([
  [
    { resourceId: '7', url: '/a', serverDomain: 'https://b.test/fundara' },
    'https://b.test/fundara/resource/downloadResourceFile?resourceId=7',
  ],
  [{ url: 'https://b.test/a.mp3', resourceId: '7' }, 'https://b.test/a.mp3'],
])('the sound %j plays from its server', async (blob, address) => {
  await show(componentOf('a', 'audio', blob))
  expect(find('audio')!.getAttribute('src')).toBe(address)
  // A sound is as large as the card until it is sized, and mustn't cover what lies there.
  expect(find('.media-placeholder-container')).toBeNull()
})

test.each([
  ['/fundara/resource/film', null],
  ['/fundara/resource/cover', '/fundara/resource/cover'],
])('a video file with the picture %s has the cover %s, and else its first frame', async (thumbnail, cover) => {
  // The first picture has the same address as the film, so no poster is passed and the attribute
  // is null.
  await show(componentOf('a', 'video', { url: '/fundara/resource/film', thumbnail }))
  expect(find('video')!.getAttribute('poster')).toBe(cover)
})

// At a quarter of the size, 144 card pixels are 36 on the screen. The bar is 54 high, hence the
// scale of 144 / 54.
test.each([
  ['on a board', 1, {}],
  ['on a phone, and stays on the card', 0.25, { scale: 144 / 54, height: 54, top: '120%' }],
])('a low sound bar has room for a finger %s', (_, scaleFactor, style) => {
  const model = { ...componentOf('a', 'audio'), styles: { top: 12, width: 400, height: 50 } }
  const view = { ...handlers, cardId: 'card', mode: MODE.PRESENTER, model, width: 1280, height: 720, scaleFactor }
  expect(growPlayer(view)).toMatchObject(style)
})

// The page is the first unless `openPage` names another. A web document without id or picture has
// no still page.
test.each([
  [
    { url: '/fundara/resource/downloadResourceFile?resourceId=7', resourceId: '7', convertedPages: 3 },
    '/fundara/resource/downloadResourcePage?resourceId=7&pageNumber=1',
  ],
  [{ resourceId: '7', openPage: 5 }, '/fundara/resource/downloadResourcePage?resourceId=7&pageNumber=5'],
  [{ url: 'file:///a', thumbnail: 'file:///a/1.png' }, 'file:///a/1.png'],
  [{ url: 'https://b.test/a.pdf' }, undefined],
])('the still page of the document %j', (blob, page) => {
  expect(findPages({ model: componentOf('a', 'document', blob) }).stillPage).toBe(page)
})

test.each(['//computer/share', 'file://computer/share'])('no document asks another computer, at %s', (place) => {
  const local = { url: 'file://computer/a.pdf', thumbnail: `${place}/a.png` }
  // The whole result is searched as text, so the host is found in whichever address it stands.
  for (const blob of [{ resourceId: '7', serverDomain: place }, local])
    expect(JSON.stringify(findPages({ model: componentOf('a', 'document', blob) }))).not.toContain('computer')
})

test('a class goes on at the page to which its teacher has turned the document', async () => {
  let viewer: DocumentViewerProps | undefined
  guests.DocumentViewer = (props) => {
    viewer = props
    return null
  }
  const sheet = componentOf('a', 'document', { openPage: 57 })
  await show(sheet, { mode: MODE.LEARNER, interactiveEnable: true })
  expect(viewer).toMatchObject({ openPage: 57 })
  // A learner's own turning isn't reported: the only event expected at the end is the presenter's.
  await act(async () => viewer!.onPageDidChange?.(56))
  // The teacher's turn to 55 now goes before the 57 in the component's record. The key is the id
  // of the card that `show` makes.
  OpenPages.of('a').turn(sheet, 55)
  await show(sheet, { mode: MODE.LEARNER, interactiveEnable: true })
  expect(viewer).toMatchObject({ openPage: 55 })
  await show(sheet, { mode: MODE.PRESENTER, interactiveEnable: true })
  await act(async () => viewer!.onPageDidChange?.(58))
  const changes = { blob: [{ property: 'openPage', value: 58 }] }
  // `sheet` still says 57, as the turn to 58 is reported as a change and not written into the
  // component.
  expect(events).toMatchObject([{ type: COMPONENT_EVENT.UPDATE, isPlayed: true, data: { component: sheet, changes } }])
})

// The two opacities multiply to 0.5 * 0.5 = 0.25. A colour that already carries 0.25 keeps it, or
// it would end at 0.0625.
test.each([
  ['a plain colour is thinned', '#ff0000'],
  ['a colour that a tool has thinned is not thinned again', 'rgba(255,0,0,0.25)'],
])('%s', async (_, fill) => {
  await show(componentOf('a', 'shape', { url: 'rect' }, { fill, fillOpacity: 0.5, baseOpacity: 0.5 }))
  const path = find('path')!
  expect([path.getAttribute('fill')?.toLowerCase(), path.getAttribute('fill-opacity')]).toEqual(['#ff0000', '0.25'])
})

// A stroke lies half outside its shape, so 14 adds 7 on each side and the dot of 10 takes presses
// across 24. For the box, undefined means that there is no grip element: a missing attribute would
// give null.
test.each([
  ['a dot', 'circle', 10, '14'],
  ["a line that was recognised from a pen's stroke", 'hwr', 200, '24'],
  ['a box', 'rect', 200, undefined],
])('how far %s is widened for a press', async (_, url, size, width) => {
  await show(componentOf('a', 'shape', { url }, { width: size, height: size }), { editable: true })
  expect(find('.ov-shape__grip')?.getAttribute('stroke-width')).toBe(width)
})

test.each([
  [{ mode: 'revealer' }, ['rect']],
  [{ mode: 'spotlight' }, ['mask', 'rect']],
  [{ mode: 'spotlight', colorFlip: true }, ['path']],
])('the revealer %j', async (blob, parts) => {
  // Only direct children are listed, in the order in which they are drawn.
  await show(componentOf('a', 'revealer', { ...blob, spotlightRadius: 20 }))
  expect([...find('.ov-revealer')!.children].map(({ tagName }) => tagName)).toEqual(parts)
})

test("an instrument without a size gets the card's, and its record stays as it is", async () => {
  guests.instruments = { ruler: ({ model }) => <i>{model.styles.width}</i> }
  const ruler = { ...componentOf('a', 'tool', { toolType: 'ruler' }), styles: {} }
  await show(ruler)
  expect([find('i')!.textContent, ruler.styles]).toEqual(['800', {}])
})

test.each([
  [{ mode: MODE.THUMB }, 'still game'],
  [{ mode: MODE.BUILDER }, 'waiting game'],
  [{ mode: MODE.PRESENTER, interactiveEnable: true }, 'running game'],
])('an activity on a card %j', async (props, shown) => {
  // A list of one turns into the text of its item, so the data reads as "game". The word before it
  // tells which guest was drawn, and whether the player was told to wait.
  guests.loadActivity = async (name) => [name]
  guests.ActivityThumbnail = ({ data }) => `still ${data}`
  guests.ActivityPlayer = ({ data, disableOnStart }) => `${disableOnStart ? 'waiting' : 'running'} ${data}`
  await show(componentOf('a', 'learningActivity', { learningActivityId: 'game' }), props)
  expect(find('.ov-component')!.textContent).toBe(shown)
})

test.each([
  ['ACTIVE', 'https://b.test/a?token=1', 'https://b.test/a?token=1'],
  ['ACTIVE', undefined, 'TEMP_UNAVAILABLE'],
  ['EXPIRED', 'https://b.test/a?token=1', 'EXPIRED'],
])('paid content of a subscription that is %s, at the address %s', async (status, address, shown) => {
  // `retrieve` gives a component that draws its own argument, so the card's text names the reason
  // for which nothing is shown.
  guests.loadSubscriptions = async () => ({
    fetchSubscriptionInfo: async () => ({ status, productId: 'p' }),
    getSubscriptionURL: async () => address,
    retrieve: (about) => () => about,
    SubscriptionInstructions: () => null,
  })
  await show(
    componentOf('a', 'image', {
      subscriptionProductId: 'p',
      resourceId: 'r',
      contentType: 'image',
      url: 'https://b.test/a',
    }),
  )
  // The address with the token must be used, not the url in the component. An expired subscription
  // shows its status even though an address could be had.
  expect(find<HTMLImageElement>('img')?.src ?? find('.ov-component')!.textContent).toBe(shown)
})
