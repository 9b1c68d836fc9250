/*
 * Tests how an action set in the builder becomes changes to the components of a card, and what
 * those do when run. An action goes in through `write`, which gives a list of changes for each
 * component concerned; `applied` puts them into a new card, and `Runtime` reads its operations
 * from that card and turns them into events. `Codec.update` is tested apart from this: given a
 * card that has changed since, it gives the changes that bring its actions up to date, or an empty
 * list.
 */
import { expect, test } from 'vitest'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { applyChanges } from './applyChanges.ts'
import type { BuilderAction } from './Component.ts'
import { type ActionChange, ComponentActionsCodec as Codec } from './ComponentActionsCodec.ts'
import { ComponentRuntime as Runtime } from './ComponentRuntime.ts'
import type { Card } from './Lesson.ts'
import { openCard } from './storedForm.ts'
import { box, frozen } from './testing/sampleLesson.ts'

const HIDDEN = { visibility: 'hidden' } as const
const plain = frozen(openCard({ id: 'card', components: ['a', 'b', 'c'].map((id) => box(id)) }))
/**
 * The action goes to the first component of the card, which is why `a` plays the container, the
 * button or the cloned group in the tests.
 */
const write = (card: Card, action: BuilderAction) =>
  Codec.write(Codec.readActionType(action), action, undefined, card, card.components[0]!)

/**
 * Only blobs change here, never styles. A component that the write did not mention gets an empty
 * list of changes.
 */
function applied(card: Card, written: ActionChange[]): Card {
  const changesOf = (id: string) => written.find(({ componentModel }) => componentModel.id === id)?.changes ?? []
  return frozen({
    ...card,
    components: card.components.map((one) => ({ ...one, blob: applyChanges(one.blob, changesOf(one.id)) })),
  })
}

test('drag and drop anchors the container and sends what misses it back, to where it stands by then', () => {
  const action: BuilderAction = {}
  // `b` and `c` become what is dragged, and `a`, which holds the action, is where they should be
  // dropped.
  for (const component of plain.components.slice(1)) Codec.addDragAndDropComponentModel(action, component)
  Codec.setDragAndDropFailure(action, Codec.setEffectSound('/no.mp3'))
  const card = applied(plain, write(plain, action))
  const [container, b, c] = card.components.map(({ blob }) => blob)

  expect(container?.actions?.restrictors).toEqual({ anchor: true })
  expect(Object.keys(Codec.getDragAndDropComponentModels(container?.actions?.builder))).toEqual([
    b?.targetId,
    c?.targetId,
  ])
  // The way back is stored with the dragged component as fixed numbers: `b` stands at left 100
  // when the action is written, so a miss moves it to 100 and then plays the sound.
  expect(b?.actions).toMatchObject({
    play: [{ type: 'REORDER', order: 'SEND_TO_FRONT' }],
    trigger: { type: 'DRAG', target: container?.targetId, failure: [{ type: 'MOVE', left: 100 }, { url: '/no.mp3' }] },
  })
  // Writing an action that was just read back changes nothing: a write yields differences, not the
  // whole action again.
  expect(write(card, Codec.read(card.components[0]).action)).toEqual([])

  // `c` is moved after the action was written, so its stored way back is out of date. The update
  // renews it to 5 and 6 and leaves `b`, which has not moved, out of the list.
  const components = card.components.map((one) => (one.id === 'c' ? { ...one, styles: { left: 5, top: 6 } } : one))
  expect(Codec.update(undefined, { ...card, components })).toMatchObject([
    { componentModel: { id: 'c' }, changes: [{ value: { trigger: { failure: [{ left: 5, top: 6 }, {}] } } }] },
  ])
})

test('what is dragged stays with its container when that is duplicated, and goes to the copy when only that is left', () => {
  const action: BuilderAction = {}
  Codec.addDragAndDropComponentModel(action, plain.components[1]!)
  const { components } = applied(plain, write(plain, action))
  // The copy carries the same builder action as its original but answers to another target id, so
  // two containers now claim `b`.
  const copy = { ...components[0]!, id: 'copy', blob: { ...components[0]!.blob, targetId: 'copy' } }
  expect(Codec.update(undefined, { ...plain, components: [...components, copy] })).toEqual([])
  expect(Codec.update(undefined, { ...plain, components: [copy, ...components] })).toEqual([])
  // With the original gone, the target stored in `b` names no component, and the copy takes its
  // place. The two cases above show that the order of the containers does not matter while the
  // original is there.
  expect(Codec.update(undefined, { ...plain, components: [...components.slice(1), copy] })).toMatchObject([
    { componentModel: { id: 'b' }, changes: [{ value: { trigger: { target: 'copy' } } }] },
  ])
})

test('a click shows what is hidden and hides what isn’t, and a new action keeps the anchor that the teacher chose', () => {
  const action = {
    showAndHide: {
      hideOnPlay: true,
      showComponentModels: { a: true, b: true, gone: true },
      hideComponentModels: { c: true },
    },
  }
  // `b` is hidden only after the action was written, so what a click does depends on the card at
  // the time of the click. `a` is not hidden and `gone` names no component: neither brings an
  // event.
  const components = plain.components.map((one) => (one.id === 'b' ? { ...one, styles: HIDDEN } : one))
  const card = applied({ ...plain, components }, write(plain, action))
  const runtime = Runtime.getRuntime(card.components[0])
  const run = (operations: Parameters<typeof Runtime.invokeRuntime>[2]) => Runtime.invokeRuntime('me', card, operations)
  const shows = (componentId: string, value: string) => ({
    src: 'me',
    data: { components: [{ componentId, changes: { styles: [[{ value }]] } }] },
  })
  expect(run(Runtime.getOnSuccess(runtime))).toMatchObject([shows('b', 'visible'), shows('c', 'hidden')])
  // `hideOnPlay` becomes a pair of operations: presenting the card hides `a`, and showing it in
  // the builder brings it back.
  expect(run([...Runtime.getOnPresenterPlay(runtime), ...Runtime.getOnBuilderPlay(runtime)])).toMatchObject([
    shows('a', 'hidden'),
    shows('a', 'visible'),
  ])

  // An explicit `false` differs from a missing anchor: the new action must not replace it with its
  // own `true`.
  const loose = openCard({ components: [box('a', { blob: { actions: { restrictors: { anchor: false } } } })] })
  expect(write(loose, { goToCard: { nav: 'NEXT' } })[0]?.changes[0]?.value).toMatchObject({
    restrictors: { anchor: false },
    trigger: { success: [{ nav: 'NEXT' }] },
  })
})

test('what clones on drag is freed of the anchor that its former action brought', () => {
  const anchored = applied(plain, write(plain, { goToCard: { nav: 'NEXT' } }))
  expect(Runtime.hasAnchor(Runtime.getRuntime(anchored.components[0]))).toBe(true)
  // The second write replaces the first action, and the anchor must go with it, as an anchored
  // component could not be dragged to make its clone.
  const cloning = applied(anchored, write(anchored, { cloneOnDrag: { enabled: true } }))
  expect(Runtime.shouldHaveAnchor(cloning.components[0])).toBe(false)
  expect(Codec.update(undefined, cloning)).toEqual([])
})

test('a press clones nothing twice, however many groups hold it', () => {
  const names = Array.from({ length: 60 }, (_, index) => `${index}`)
  // Group 0 holds 1 and 2, group 1 holds 2 and 3, and so on. From 0 to 59 there are over a
  // trillion ways, so a walk that did not remember what it had cloned would not end in useful
  // time; the right result is 60 clones for 60 groups.
  const groups = names.map((id, index) => {
    const components = [names[index + 1], names[index + 2]].filter((name) => name !== undefined)
    return { id, type: 'group', blob: { targetId: id, components } }
  })
  const card = openCard({ components: groups })
  const [creation] = Runtime.invokeRuntime('me', card, Runtime.opClone('0'))
  expect(Object(creation).data.components.length).toBe(60)
})

test("a group's clone comes after clones of its members, and takes over the cloning", () => {
  // The group stands before its member on the card, yet its clone must follow the member's, since
  // it names that by its transient id.
  const grouped = openCard({ components: [{ id: 'g', type: 'group', blob: { components: ['b'] } }, box('b')] })
  const card = applied(grouped, write(grouped, { cloneOnDrag: { enabled: true } }))
  const events = Runtime.invokeRuntime('me', card, Runtime.getOnStart(Runtime.getRuntime(card.components[0])))
  const [member, group] = Object(events[0]).data.components

  expect([member.id, group.id, group.blob.components]).toEqual([undefined, undefined, [member.blob.transientId]])
  expect(group.blob.actions).toEqual(card.components[0]?.blob.actions)
  expect(events[1]).toMatchObject({ type: COMPONENT_EVENT.BATCH_UPDATE })
  // The original keeps its members but loses its actions, so that the next drag clones from the
  // new group and not from the one being dragged.
  expect(Object(events[1]).data.components[0].component.blob).toEqual({ components: ['b'], actions: {} })
})
