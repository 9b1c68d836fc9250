// @vitest-environment jsdom
import { act, Profiler } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { Color } from '#foundation/utils/Color.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import { opClone, opHide, opNavigate } from '../../model/actions/runtime.ts'
import type { Component } from '../../model/Component.ts'
import { PenState } from '../ink/PenState.ts'
import { CardBackground } from './CardBackground.tsx'
import { CardStage, type CardStageProps } from './CardStage.tsx'
import { CardView } from './CardView.tsx'
import { cardRoom } from './floatingCards.ts'
import { CARD_VIEW_MODE as MODE } from './modes.ts'
import { placeCard } from './placeCard.ts'
import { playOperations } from './playOperations.ts'
import { CardRendererFactory } from './renderers/CardRendererFactory.ts'
import { SimpleScribbleToolbar } from './SimpleScribbleToolbar.tsx'
import { ThumbnailCard } from './ThumbnailCard.tsx'
import { cardOf, cardPage, componentOf } from './testCard.tsx'

/**
 * The whole suite shares these helpers. Components given the spread `handlers` report into
 * `events`, and several tests compare that list as a whole, so it has to be empty when a test
 * begins. Within one test it keeps growing across repeated draws, which is how "once" and "in this
 * order" are checked.
 */
const { draw, find, drawnIds, events, handlers } = cardPage()
const text = (id: string) => componentOf(id, 'text', { content: `<p>${id}</p>` })
/**
 * The event has to bubble, because React listens at its root and not on the element itself. `act`
 * applies the resulting state changes before the next expectation reads the page. `void` drops the
 * boolean of `dispatchEvent`, so `act` gets a callback without a result.
 */
const fire = (selector: string, type: string, clientX = 0, clientY = 0) =>
  act(() => void find(selector)!.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX, clientY })))

// Offsets are the card's top left corner within the 640 by 480 box. At scale 0.5 the card is 640
// by 360, so 120 spare pixels leave 60 above it. At scale 1 it would be centred at -320, -120. The
// first focus then needs x = -100 to bring its left edge to 0, and y = 480 - 700 = -220 to bring
// its bottom edge in. The 800 wide focus has its middle at 400, hence 320 - 400 = -80. A middle of
// 0, 700 asks for 320, -460, which is held to 0, -240 so that no gap opens beside the card.
test.each([
  ['is centred', 0.5, {}, { x: 0, y: 60 }],
  [
    'moves just far enough to show its focus',
    1,
    { focus: { left: 100, top: 650, width: 50, height: 50 } },
    { x: -100, y: -220 },
  ],
  [
    'centres a focus that is wider than the box',
    1,
    { focus: { left: 0, top: 300, width: 800, height: 50 } },
    { x: -80, y: -120 },
  ],
  ['can be moved to its corner, and no further', 1, { middle: { x: 0, y: 700 } }, { x: 0, y: -240 }],
])('a card %s', (_, scale, view, offset) => {
  expect(placeCard({ width: 1280, height: 720 }, { width: 640, height: 480 }, scale, view)).toEqual(offset)
})

// The presenter's results are 25 short of the stage in the direction that limits them. A height of
// 675 gives 675 × 4/3 = 900, while the wide card is limited by its width: 975 × 9/16 = 548.4375.
// With `toggleZoom` the square gets 25 less than half the width, 475. An editable builder takes
// the whole stage whatever the card's shape, and a read-only one the largest square that fits,
// 700.
test.each([
  [{ mode: MODE.PRESENTER }, {}, { width: 900, height: 675 }],
  [{ mode: MODE.PRESENTER }, { width: 1280, height: 720 }, { width: 975, height: 548.4375 }],
  [
    { mode: MODE.PRESENTER, toggleZoom: true },
    { width: 600, height: 600 },
    { width: 475, height: 475 },
  ],
  [{ mode: MODE.BUILDER }, {}, { width: 1000, height: 700 }],
  [
    { mode: MODE.BUILDER, readOnly: true },
    { width: 600, height: 600 },
    { width: 700, height: 700 },
  ],
])('a stage %j gives a card %j its room', (layout, styles, { width, height }) => {
  // `layout` is spread last, so a case could also replace the stage or the padding.
  const room = cardRoom(cardOf('a', [], { styles }), { stage: { width: 1000, height: 700 }, padding: 15, ...layout })
  expect(room).toEqual({ width: expect.closeTo(width), height: expect.closeTo(height) })
})

test('components lie by ordinal, and only the builder shows hidden ones', async () => {
  const hidden = componentOf('hidden', 'shape', {}, { visibility: 'hidden' })
  // The components are listed out of order on purpose: the order of the drawn ids can then only
  // come from sorting, not from the array.
  const model = cardOf('a', [{ ...text('top'), ordinal: 9 }, { ...hidden, ordinal: 5 }, text('bottom')])
  await draw(<CardView model={model} mode={MODE.BUILDER} />)
  expect(drawnIds()).toEqual(['bottom', 'hidden', 'top'])
  await draw(<CardView model={model} mode={MODE.LEARNER} />)
  expect(drawnIds()).toEqual(['bottom', 'top'])
})

test('a hidden group takes its members out of sight, those of its groups too', async () => {
  const group = (id: string, components: string[], visibility?: 'hidden') =>
    componentOf(id, 'group', { components }, { visibility })
  // `two` belongs to `g` only by way of `in`, so hiding `g` has to be followed down through a
  // nested group. Groups draw nothing themselves, which is why their ids are missing from the
  // expected lists.
  const model = cardOf('a', [text('one'), text('two'), text('free'), group('in', ['two']), group('g', ['one', 'in'])])
  await draw(<CardView model={model} mode={MODE.PRESENTER} />)
  expect(drawnIds()).toEqual(['one', 'two', 'free'])
  // Only the last component, `g`, is exchanged. `in` keeps its own visibility, so `two` can
  // disappear only through the outer group.
  const hidden = [...model.components.slice(0, -1), group('g', ['one', 'in'], 'hidden')]
  await draw(<CardView model={{ ...model, components: hidden }} mode={MODE.PRESENTER} />)
  expect(drawnIds()).toEqual(['free'])
})

test('a translucent box is thinned once, although its colours hold the opacity too', async () => {
  const look = { fill: '#ff0000', stroke: '#0000ff', strokeWidth: 2, fillOpacity: 0.8, baseOpacity: 0.5 }
  // The fill's own 0.8 belongs in the colour and the base 0.5 on the element, which together show
  // 0.8 × 0.5 = 0.4. If the colour carried the 0.5 as well, the fill would be thinned to 0.2.
  const { styles } = Color.blendIntraComponentOpacity({ styles: look })
  await draw(<CardView model={cardOf('a', [componentOf('box', 'text', { content: 'x' }, styles)])} />)
  const { opacity, backgroundColor, borderColor } = find('.ov-component')!.style
  expect([opacity, backgroundColor, borderColor]).toEqual(['0.5', 'rgba(255, 0, 0, 0.8)', 'rgb(0, 0, 255)'])
  // A colour in the space-separated notation with a percentage must be readable too. Both types
  // are drawn, since a failure in either would put a placeholder on the card.
  const foreign = { fill: 'rgba(255 0 0 / 50%)', baseOpacity: 0.5 }
  await draw(
    <CardView
      model={cardOf(
        'a',
        ['text', 'shape'].map((type) => componentOf(type, type, {}, foreign)),
      )}
    />,
  )
  expect(document.querySelector('.media-placeholder-container')).toBeNull()
})

test('an edit draws only its own component again, a move no text, and a removal leaves the others their elements', async () => {
  const [first, second, third] = [text('first'), text('second'), text('third')]
  await draw(<CardView model={cardOf('a', [first, second, third])} />)
  const kept = find('[data-component-id=second]')
  // The spy is set after the first draw, so it counts only the sanitizing that later draws cause.
  // A call stands for a text whose content was worked out again.
  const sanitize = vi.spyOn(HtmlSanitizer, 'sanitize')
  // `second` is passed as the very same object, which lets its drawing be skipped. `third` is a
  // copy with a new blob and has to be drawn. `first` is gone, and the element of `second` must
  // survive although its place in the list has changed.
  await draw(<CardView model={cardOf('a', [second, { ...third, blob: { content: 'new' } }])} />)
  expect(sanitize.mock.calls.map(([html]) => html)).toEqual(['new'])
  expect(find('[data-component-id=second]')).toBe(kept)
  sanitize.mockClear()
  // A move makes a new component object but keeps the same `blob`, so the text must depend on the
  // blob and not on the component as a whole.
  await draw(<CardView model={cardOf('a', [{ ...second, styles: { ...second.styles, left: 50 } }])} />)
  expect(sanitize).not.toHaveBeenCalled()
})

test('a broken record shows a placeholder until it is mended', async () => {
  // React reports errors caught while drawing to the console, so the expected one is silenced
  // here. `ErrorLog` is only watched and still runs.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const log = vi.spyOn(ErrorLog, 'error')
  await draw(<CardView model={cardOf('a', [componentOf('shape', 'shape', { url: 'unheard-of' }), text('text')])} />)
  // The placeholder stands in the component's own frame, with its id and width, so the broken
  // component keeps its place on the card.
  expect(find('[data-component-id=shape]')).toMatchObject({
    textContent: "This can't be shown",
    style: { width: '200px' },
  })
  expect([drawnIds(), log.mock.calls.length]).toEqual([['shape', 'text'], 1])
  // The id is unchanged and only the record differs, so the failure must be forgotten when a new
  // record arrives. Otherwise the placeholder would remain.
  await draw(<CardView model={cardOf('a', [componentOf('shape', 'shape', { url: 'star' })])} />)
  expect(find('[data-component-id=shape] path')).not.toBeNull()
})

test('an edit of a card with hundreds of things shows at once, and leaves the others their elements', async () => {
  const things = Array.from({ length: 300 }, (_, index) => text(`${index}`))
  const seen: (string | null | undefined)[] = []
  const show = (components: Component[]) =>
    draw(
      <Profiler id="card" onRender={() => void seen.push(find('[data-component-id="0"]')?.textContent)}>
        <CardView model={cardOf('a', components)} />
      </Profiler>,
    )
  await show(things)
  const kept = find('[data-component-id="1"]')
  await show([...things, text('more')])
  expect(find('[data-component-id="1"]')).toBe(kept)
  // Forgets the commits of the first two draws, in which the old text was rightly on show.
  seen.length = 0
  await show([{ ...things[0]!, blob: { content: 'new' } }, ...things.slice(1), text('more')])
  // Had the card first been committed with the old text and caught up later, the set would hold
  // '0' as well as 'new'.
  expect([...new Set(seen)]).toEqual(['new'])
})

/**
 * `secret` hides its own target when played, and `unsized` has a width in percent that must be
 * measured. Showing them on a stage therefore causes two kinds of change.
 */
const secret = componentOf('secret', 'text', { content: 'x', targetId: 'it', actions: { play: [opHide('it')] } })
const unsized = componentOf('page', 'webpage', { url: 'https://example.org', isLink: true }, { width: '100%' })

test.each([
  [{ actions: { play: [null] } }, {}],
  [{}, { transform: { toString: null }, 'transform-origin': { toString: null } }],
])('a component with %j and the styles %j leaves the card its others', async (blob, styles) => {
  const odd = componentOf('odd', 'text', blob as never, styles as never)
  // `isOnStage` matters here: it makes the card run its play operations on mounting, beyond merely
  // drawing them.
  await draw(<CardView {...handlers} model={cardOf('c', [odd, text('other')])} mode={MODE.PRESENTER} isOnStage />)
  expect(drawnIds()).toContain('other')
})

test('the stage raises play operations and measured sizes once for a showing, outside the history', async () => {
  for (const components of [
    [secret, unsized],
    [{ ...secret }, { ...unsized }],
  ]) {
    await draw(<CardStage mode={MODE.PRESENTER} cards={[cardOf('a', components)]} {...handlers} />)
  }
  // `events` holds both draws, so two entries mean one of each kind. Sorting makes the result
  // independent of which came first.
  expect(events.map(({ type, skipHistory }) => [type, skipHistory]).sort()).toEqual([
    [COMPONENT_EVENT.BATCH_STYLES_UPDATE, true],
    [COMPONENT_EVENT.STYLES_UPDATE, true],
  ])
})

test('a card leads nowhere and clones nothing just by being shown', () => {
  // Only the hide operation may remain. The null entry is skipped, and navigating or cloning would
  // act on the lesson merely because a card came into view. Both `play` and `builderPlay` hold the
  // list, so each mode finds it.
  const play = [null, opNavigate('card', 'other'), opClone('it'), opHide('it')]
  const odd = componentOf('odd', 'text', { targetId: 'it', actions: { play, builderPlay: play } as object })
  for (const mode of [MODE.PRESENTER, MODE.BUILDER]) expect(playOperations([odd], mode)).toEqual([opHide('it')])
})

test('a thumbnail only draws their result', async () => {
  const Thumbnail = CardRendererFactory.create(MODE.PRESENTER_THUMB)
  await draw(<Thumbnail model={cardOf('a', [secret, unsized])} width={128} height={96} {...handlers} />)
  // Off the stage the hide operation is worked into the drawing: `secret` is missing, yet nothing
  // is raised although handlers are given.
  expect([drawnIds(), events]).toEqual([['page'], []])
  // The 100% is taken of the card's own width, not of the 128 pixels of the thumbnail, which is
  // reached by scaling.
  expect(find('.ov-component')!.style.width).toBe('800px')
})

test.each([
  [{ styles: { backgroundColor: 5 } }],
  [{ components: [{ type: 'scribble', blob: { __groups: [null] } }] }],
  [{ components: [{ type: 'document' }] }],
])("a learner's drawing %j, which no page of ours sends, leaves the others in sight", async (drawing) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // jsdom does not draw on a canvas by itself, so a context with the one method needed here is
  // supplied.
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ setTransform() {} } as never)
  await draw(
    <>
      <ThumbnailCard model={drawing as never} />
      <ThumbnailCard model={cardOf('b', [text('other')])} />
    </>,
  )
  expect(drawnIds()).toEqual(['other'])
})

test("the stage shows the last card on its segment's background, and of a bare segment its name", async () => {
  const segment = cardOf('s', [], {
    type: 'SEGMENT',
    name: 'Start',
    styles: { backgroundImage: 'https://a.test/b.png' },
  })
  const cards = [segment, cardOf('a', [text('one')]), cardOf('b', [text('two')])]
  // Of the cards passed, only the last is drawn, while the background comes from the segment that
  // precedes it in the lesson.
  await draw(<CardStage lesson={{ cards }} cards={cards} />)
  expect([drawnIds(), find('.stage-name')!.hidden]).toEqual([['two'], true])
  expect(find('.stage')!.style.backgroundImage).toBe('url("https://a.test/b.png")')
  await draw(<CardStage lesson={{ cards }} cards={[segment]} />)
  expect([find('.card'), find('.stage-name')!.hidden]).toEqual([null, false])
  // With no segment in the lesson, the card's own background serves for the stage.
  const alone = cardOf('d', [], { styles: { backgroundColor: 'teal' } })
  await draw(<CardStage lesson={{ cards: [alone] }} cards={[alone]} />)
  expect(find('.stage')!.style.backgroundColor).toBe('teal')
})

test('with transitions a card fades in its own element before it leaves the stage', async () => {
  vi.useFakeTimers()
  // Registered at once, so that real timers return even when an expectation fails.
  onTestFinished(() => void vi.useRealTimers())
  const show = (id: string) => draw(<CardStage transitionEnabled mode={MODE.STATIC} cards={[cardOf(id, [text(id)])]} />)
  await show('a')
  const first = find('[data-card-id=a]')
  await show('b')
  expect(drawnIds()).toEqual(['a', 'b'])
  // `toBe` demands the very element from before. A card drawn anew for its fade would lose what
  // its element holds. `inert` keeps the leaving card from taking input.
  expect(find('.mod-leaving[inert] [data-card-id]')).toBe(first)

  // Going back in the middle of the fade swaps the roles: `b` is now the one that leaves, and
  // after 100 ms only `a` is left.
  await show('a')
  expect(find('.mod-leaving [data-card-id]')!.dataset.cardId).toBe('b')
  act(() => void vi.advanceTimersByTime(100))
  expect(drawnIds()).toEqual(['a'])
})

test('on a zoomed stage cards gather, and are moved, sized and closed', async () => {
  const [a, b] = [cardOf('a'), cardOf('b', [], { dropEvent: { dragOffset: { x: 40, y: 30 } } })]
  const onCardDidClose = vi.fn()
  const stage: CardStageProps = { mode: MODE.PRESENTER, toggleZoom: true, onCardDidClose }
  await draw(<CardStage {...stage} cards={[a]} />)
  // Only `b` is passed this time, yet `a` must stay on the stage. `b` lies where its drop offset
  // says.
  await draw(<CardStage {...stage} cards={[b]} />)
  // Finds the movable holder by the card inside it, since the id is on the card and not on the
  // holder.
  const holder = (id: string) => `.card-render-container:has([data-card-id=${id}])`
  expect(find(holder('b'))!.style).toMatchObject({ left: '40px', top: '30px', zIndex: '1' })

  // From press to release the pointer goes 10 right and 20 down, and that is the whole move. The
  // later move to 500, 500 comes with no button held and must not count. Pressing `a` also brings
  // it to the front, the z-index 1 that `b` had before.
  fire(`${holder('a')} .card-gutter`, 'mousedown', 200, 200)
  fire('.stage', 'mousemove', 205, 205)
  fire('.stage', 'mouseup', 210, 220)
  fire('.stage', 'mousemove', 500, 500)
  // The release lies 250 to the left of the press, with no move between, so the release itself
  // must set the size.
  fire(`${holder('a')} .resize`, 'mousedown', 600, 500)
  fire('.stage', 'mouseup', 350, 300)
  expect(find(holder('a'))!.style).toMatchObject({ left: '160px', top: '132.5px', zIndex: '1' })
  expect(find('[data-card-id=a]')!.style.width).toBe('250px')

  fire(`${holder('b')} .remove`, 'click')
  expect([find('[data-card-id=b]'), onCardDidClose.mock.calls]).toEqual([null, [[b]]])
})

test('a poll card leads from the builder to its results', async () => {
  const onShowPreviewMode = vi.fn()
  await draw(<CardStage cards={[cardOf('a', [], { type: 'POLL' })]} onShowPreviewMode={onShowPreviewMode} />)
  fire('.button-demo button', 'click')
  expect(onShowPreviewMode).toHaveBeenCalledOnce()
})

test('filling the background with no colour makes it white and takes its picture', async () => {
  LessonToolStore.setFillColor('transparent')
  await draw(<CardBackground model={cardOf('a')} fillEnable {...handlers} />)
  document.dispatchEvent(new Event('CardBackground-syncColor'))
  // The picture is cleared with an empty string, as it would otherwise cover the new colour.
  const styles = { backgroundColor: '#fff', backgroundImage: '' }
  expect(events).toMatchObject([{ type: CARD_EVENT.CHANGE_BACKGROUND, data: { styles } }])
})

test('a press of the fill tool on the background also ends the selection, unless others hold all of it', async () => {
  const components = [text('mine'), text('theirs')]
  // Both components are selected here, and `userComponentSelections` says which of them others
  // hold too.
  const view = { ...handlers, fillEnable: true, selectedComponents: components, model: cardOf('a', components) }
  await draw(<CardView {...view} userComponentSelections={{ mine: {}, theirs: {} }} />)
  fire('.ov-card-background', 'mousedown')
  await draw(<CardView {...view} userComponentSelections={{ theirs: {} }} />)
  fire('.ov-card-background', 'mousedown')
  const filling = CARD_EVENT.CHANGE_BACKGROUND
  // The first press, with both held by others, only fills. The second finds `mine` free, so the
  // selection is cleared before the fill is reported.
  expect(events.map(({ type }) => type)).toEqual([filling, COMPONENT_EVENT.CLEAR_SELECTION, filling])
})

test('the pen palette gives back the pens as it found them', async () => {
  // `PenState` is shared by everything that draws ink, so the mode is set before the palette
  // mounts, for it to find and later restore.
  PenState.penMode = 'HIGHLIGHTER'
  await draw(<SimpleScribbleToolbar />)
  fire('.button.eraser', 'click')
  expect([PenState.penMode, PenState.penWidth]).toEqual(['ERASER', 20])
  // Drawing nothing unmounts the palette, and that is when the pens are given back. The eraser's
  // width returns from 20 to 5 along with the mode.
  await draw(null)
  expect([PenState.penMode, PenState.penColorForMode('PEN'), PenState.penWidthForMode('ERASER')]).toEqual([
    'HIGHLIGHTER',
    '#1b57f2',
    5,
  ])
})
