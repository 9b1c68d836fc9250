// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditEvent } from '../editing/EditEvent.ts'
import { applyChanges } from '../model/applyChanges.ts'
import type { Component } from '../model/Component.ts'
import { ComponentActionsCodec } from '../model/ComponentActionsCodec.ts'
import type { Card } from '../model/Lesson.ts'
import type { StyleChange } from '../model/PropertyChange.ts'
import { ComponentEditingService as service } from './ComponentEditingService.ts'
import { readLayers, reorderComponents } from './reorderComponents.ts'
import { toggleAnchor } from './toggleAnchor.ts'

const box = (id: string, left: number, width = 10, top = 0): Component => ({
  id,
  type: 'shape',
  styles: { left, top, width, height: 10 },
  blob: { url: 'rect' },
})
const groupOf = (id: string, ...components: string[]): Component => ({
  ...box(id, 0),
  type: 'group',
  blob: { components },
})

/** A card that can't be changed, and the events that a request on it raises. */
function setUp(...components: Component[]) {
  // Components, their styles and their blobs are frozen, so a service that wrote into them would
  // throw. Changes have to come out as events.
  const card: Card = { id: 'c', styles: {}, components }
  for (const one of components) for (const part of [one, one.styles, one.blob]) Object.freeze(part)
  const events: EditEvent[] = []
  const src = {
    onCardEvent: (event: EditEvent) => events.push(event),
    onComponentEvent: (event: EditEvent) => events.push(event),
  }
  // Ids are single letters here, and `ids` is searched as a string: `'gc'` picks g and c, and an
  // empty string picks nothing. The order is that of the card, not of the string.
  const request = (ids: string) => ({ src, card, components: components.filter(({ id }) => ids.includes(id)) })
  // Reads the first event alone, and maps each changed component to its new place. One that stays
  // put is missing from the map.
  const places = (side: 'left' | 'top') =>
    Object.fromEntries(
      (events[0]!.data!.components as StyleChange[]).map((one) => [one.componentId, one.component.styles[side]]),
    )
  return { card, src, events, request, places }
}

// The boxes span 0 to 10, 30 to 40 and 100 to 120. Distributing leaves 120 - 40 = 80 free, so two
// gaps of 40, and b starts at 50. To the right, 120 - 10 gives 110. The centre is 60, so a goes to
// 55 and the wider c to 50.
test.each([
  ['bumpright', 'a', 'left', { a: 1 }],
  ['shiftdown', 'a', 'top', { a: 20 }],
  ['distributeHorizontal', 'abc', 'left', { b: 50 }],
  ['alignHorizontalRight', 'abc', 'left', { a: 110, b: 110 }],
  ['alignHorizontalLeft', 'ab', 'left', { b: 0 }],
  ['alignHorizontalCenter', 'ac', 'left', { a: 55, c: 50 }],
  ['alignVerticalBottom', 'ac', 'top', { a: 40 }],
] as const)('%s moves %s', (action, ids, side, expected) => {
  const { request, places } = setUp(box('a', 0), box('b', 30), box('c', 100, 20, 40))
  service.callAction({ ...request(ids), action })
  expect(places(side)).toEqual(expected)
})

// The members reach from 50 to 80 and c ends at 210, so both move by 130: 50 becomes 180 and 70
// becomes 200. The group's own box, at 0 to 10, would give a wrong shift of 200.
test('aligning a group goes by its members, and takes them along', () => {
  const { request, places } = setUp(box('a', 50), box('b', 70), groupOf('g', 'a', 'b'), box('c', 200))
  service.callAction({ ...request('gc'), action: 'alignHorizontalRight' })
  expect(places('left')).toMatchObject({ a: 180, b: 200 })
})

// A moved layer takes a number between its new neighbours, such as 15 between 10 and 20. Between 1
// and 2 there is no whole number, so all are counted anew as 0, 10, 20. For a and b above c, the
// step is a quarter of 1100 - 30, or 267.5, which rounded down gives 297 and 565. A layer already
// in front keeps its number.
test.each([
  ['sendToBack', [0, 10, 20], 'c', 'c0 a10 b20'],
  ['bringToFront', [0, 10, 20], 'a', 'b0 c10 a20'],
  ['sendBackwards', [10, 20, 30], 'c', 'a10 c15 b20'],
  ['sendBackwards', [40, 50, 60], 'b', 'b35 a40 c60'],
  ['sendBackwards', [1, 2, 3], 'c', 'a0 c10 b20'],
  ['bringForwards', [1, 2, 3], 'a', 'b0 a10 c20'],
  ['bringForwards', [10, 20, 30], 'ab', 'c30 a297 b565'],
  ['bringForwards', [10, 20, 30], 'c', 'a10 b20 c30'],
] as const)('%s on %j moves %s', (move, ordinals, chosen, expected) => {
  const layers = readLayers([...'abc'].map((id, index) => ({ ...box(id, 0), ordinal: ordinals[index] })))
  const order = reorderComponents(layers, [...chosen], move, 1100)
  expect(order.map(({ id, ordinal }) => id + ordinal).join(' ')).toBe(expected)
})

// Only g, h and d are chosen, yet the members come along. Copies sit 15 further right, which tells
// them apart: a and b at 15 and 115, c at 215.
test('each duplicated group has the copies of its own members, and a loose copy stays loose', async () => {
  const members = [...'abcd'].map((id, index) => box(id, index * 100))
  const { request, events } = setUp(...members, groupOf('g', 'a', 'b'), groupOf('h', 'c'))
  await service.duplicate(request('ghd'))

  const copies = events[0]!.data!.components as Component[]
  const leftOf = (id: string) => copies.find((copy) => copy.id === id)!.styles.left
  expect(copies.flatMap(({ blob }) => (blob.components ? [blob.components.map(leftOf)] : []))).toEqual([
    [15, 115],
    [215],
  ])
  expect(events[1]).toMatchObject({ type: COMPONENT_EVENT.SELECT })
  // The members of the copied groups are left out of the selection; the loose shape and the two
  // groups are in it.
  expect((events[1]!.data!.component as Component[]).map(({ type }) => type)).toEqual(['shape', 'group', 'group'])
})

test.each([
  ['a game on an empty card', [], 'game', COMPONENT_EVENT.BATCH_CREATE],
  ['a game on a card with a shape', ['shape'], 'game', CARD_EVENT.ADD],
  ['a shape on a game', ['game'], 'shape', CARD_EVENT.ADD],
] as const)('%s: a game fills its card, and has it to itself', async (_, present, pasted, expected) => {
  // The game is wider than the card and off its corner, so the expected 0, 0, 800 and 600 can't
  // come from the game itself.
  const made = { game: { ...box('game', 15, 1280), type: 'learningActivity' }, shape: box('shape', 15) }
  const { card, src, events } = setUp(...present.map((name) => made[name]))
  await service.paste(src, card, made[pasted])
  const { components, card: added } = events[0]!.data!
  const place = pasted === 'game' ? { left: 0, top: 0, width: 800, height: 600 } : { left: 15 }
  expect(events[0]!.type).toBe(expected)
  // A new card brings its components within `card`, while a batch on the present card lists them
  // directly.
  expect(added?.components ?? components).toMatchObject([{ styles: place }])
})

test('what a duplicate does, it does to itself and to what was duplicated with it', async () => {
  const components = [...'abc'].map((id) => ({ ...box(id, 0), blob: { targetId: `${id}-target` } }))
  const [actor, ...others] = components as [Component, ...Component[]]
  // The actor a hides itself and shows b and c. As only a and b are duplicated below, the copy
  // must point to the new a and b but still to the old c.
  const action = {
    showAndHide: { hideOnPlay: true, showComponentModels: { 'b-target': true, 'c-target': true } },
  }
  const card = { id: 'c', styles: {}, components }
  const [written] = ComponentActionsCodec.write('SHOW_AND_HIDE', action, undefined, card, actor)
  const acting = { ...actor, blob: applyChanges(actor.blob, written!.changes) }
  const { request, events } = setUp(acting, ...others)
  await service.duplicate(request('ab'))

  const [a, b] = events[0]!.data!.components as Component[]
  const { play, trigger, builder } = a!.blob.actions!
  expect(play).toMatchObject([{ type: 'HIDE', target: [a!.blob.targetId] }])
  expect(trigger?.success).toMatchObject([{ type: 'SHOW', target: [b!.blob.targetId, 'c-target'] }])
  expect(builder).toMatchObject({ showAndHide: { showComponentModels: { [b!.blob.targetId!]: true } } })
  // The copies need target ids of their own, or an action would also reach the originals.
  expect([a!.blob.targetId, b!.blob.targetId]).not.toContain('a-target')
})

// The members span 10 to 20 and 50 to 60, so the group starts at 10 and is 50 wide. Removing g
// puts a and b into the same batch, right after their group.
test('grouping names the members first, and removing a group takes them too', () => {
  const { request, events } = setUp(box('a', 10), box('b', 50), groupOf('g', 'a', 'b'), box('c', 0))
  service.group(request('ab'))
  service.remove(request('gc'))
  expect(events).toMatchObject([
    { type: COMPONENT_EVENT.BATCH_UPDATE },
    { type: COMPONENT_EVENT.GROUP, data: { component: { styles: { left: 10, width: 50 } } } },
    { type: COMPONENT_EVENT.BATCH_REMOVE, data: { components: [...'gabc'].map((id) => ({ id })) } },
  ])
})

// The card with a revealer loses just that, though a shape lies on it too. The empty list demands
// that the bare card raises no event at all.
test('removing with nothing chosen takes only what covers the card', () => {
  const [bare, covered] = [setUp(box('a', 0)), setUp(box('a', 0), { ...box('r', 0), type: 'revealer' })]
  for (const { request } of [bare, covered]) service.remove(request(''))
  expect([bare.events, covered.events]).toMatchObject([[], [{ data: { component: { id: 'r' } } }]])
})

// Both targets go above c and keep their own order, a before b. The expected list has one entry,
// so an event for each component would fail.
test('a runtime reorder of two components is one change of the order', () => {
  const named = [...'abc'].map((id, ordinal) => ({ ...box(id, 0), ordinal, blob: { targetId: id } }))
  const { request, events } = setUp(...named)
  service.invokeRuntime({ ...request(''), ops: [{ type: 'REORDER', order: 'SEND_TO_FRONT', target: ['a', 'b'] }] })
  expect(events).toMatchObject([
    { type: CARD_EVENT.REORDER_COMPONENTS, data: { order: [...'cab'].map((id) => ({ id })) } },
  ])
})

test('a card plays sounds from where a page may load by itself', () => {
  const asked: string[] = []
  // Stands in for the browser's `Audio` and notes the address that it is made with, so a refused
  // sound leaves no trace.
  class Sound {
    constructor(address: string) {
      asked.push(address)
    }
    play = () => Promise.resolve()
  }
  vi.stubGlobal('Audio', Sound)
  onTestFinished(() => void vi.unstubAllGlobals())
  // A file address may have no host, and a path within the app must be that of a resource
  // download. The foreign ones break these: two name another computer, and the last is an export.
  const own = ['file:///lesson/a.mp3', 'https://a.test/a.mp3', '/fundara/resource/downloadResourceFile?resourceId=a']
  const foreign = ['//computer/share/a.mp3', 'file://computer/a.mp3', '/fundara/lesson/export?id=a']
  service.invokeRuntime({
    ...setUp().request(''),
    ops: [...own, ...foreign].map((url) => ({ type: 'PLAYSOUND', url })),
  })
  expect(asked).toEqual(own)
})

// Two restrictors are set already. With the third, they collapse into `anchor` and the partial
// ones are switched off.
test('the third partial anchor makes the whole one', () => {
  expect(toggleAnchor({ restrictors: { anchorResize: true, anchorRotate: true } }, 'anchorMove').restrictors).toEqual({
    anchor: true,
    anchorMove: false,
    anchorResize: false,
    anchorRotate: false,
  })
})

// The long sentence and the table get 640 of the card's 800, which leaves 80 on either side. A
// short text is trimmed, a video link yields its thumbnail from the id, and another link takes the
// full width.
test.each([
  ['content', ' <b>a</b> ', { type: 'text', styles: { top: 275, left: 300 }, blob: { content: '<b>a</b>' } }],
  ['content', 'The blue whale is the largest animal.', { styles: { top: 60, left: 80, width: 640 } }],
  ['content', '<table><tr><td>Dog</td><td>4</td></tr></table>', { styles: { width: 640 } }],
  ['url', 'https://youtu.be/abc', { type: 'video', blob: { thumbnail: expect.stringContaining('/vi/abc/') } }],
  [
    'url',
    'https://a.example/?b',
    { type: 'embeddable', styles: { width: 800 }, blob: { url: 'https://a.example/?b' } },
  ],
  ['image', 'https://a.example/b.png', { type: 'image', styles: { anchor: false } }],
])('pasted %s %s', async (type, data, expected) => {
  // Here the card comes wrapped, as the model in a component's props; the tests below pass the
  // card itself. Both forms have to work.
  const card = { props: { model: setUp().card } }
  expect(await service.generateComponentData({ type, data, card })).toMatchObject(expected)
})

// The title ends at 30 + 10 = 40 and the video starts at 50. A height of 540 ends it at 590, ten
// above the card's edge; at 4:3 that is 720 wide, centred with 40 on each side.
test('a pasted link takes the room that the title leaves', async () => {
  const { card } = setUp(box('title', 50, 700, 30))
  expect(await service.generateComponentData({ type: 'url', data: 'https://youtu.be/abc', card })).toMatchObject({
    styles: { left: 40, top: 50, width: 720, height: 540 },
  })
})

// The title ends at 55 + 10 = 65, so the table starts 15 below it.
test('a pasted table goes below the title', async () => {
  const { card } = setUp(box('title', 100, 300, 55))
  const data = '<table><tr><td>Lion</td></tr><tr><td>A very large cat with a mane</td></tr></table>'
  expect(await service.generateComponentData({ type: 'content', data, card })).toMatchObject({
    styles: { top: 80, left: 80 },
  })
})

// Copies shift by 15, from 100 and 40 to 115 and 55. A place outside is pulled back to 15 from the
// far edges: 800 - 200 - 15 = 585 and 600 - 10 - 15 = 575.
test.each([
  ['in their place', [100, 40], [115, 55]],
  ['on the card, where they came from a larger one', [1000, 700], [585, 575]],
])('copies are pasted %s', async (_, [left, top], [x, y]) => {
  const copiedComponent = JSON.stringify([box('a', left!, 200, top)])
  const { card } = setUp()
  const [copy] = [await service.generateComponentData({ type: 'text/x-component', card, copiedComponent })].flat()
  expect(copy!.styles).toMatchObject({ left: x, top: y })
})

// Shifted by 15, the top would be 605 on a card 600 high. The copy starts at the top instead, and
// goes to 125 rather than the usual 115.
test('a copy that would leave the card starts at its edge', async () => {
  const [copy] = await service._clone(setUp().card, [box('a', 100, 10, 590)])
  expect(copy!.styles).toMatchObject({ top: 0, left: 125 })
})
