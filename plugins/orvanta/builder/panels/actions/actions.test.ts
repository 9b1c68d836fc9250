/*
 * Tests the editing of actions on a small lesson in memory: what an editor writes, what the next
 * one reads back, what the clean-up does after components go or are pasted, and the size of a
 * miniature. edit() makes the lesson, and openExercise() saves a drag-and-drop action on top of
 * it. Choices reach the components only through save, so it has to run before a new editor is
 * opened to check what was kept.
 */
import '../../testing/render.ts'
import { expect, test } from 'vitest'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { copyComponents, shiftCopy } from '#lesson/commands/copyComponents.ts'
import type { ChangeEntry } from '#lesson/editing/EditEvent.ts'
import { getRuntime, hasAnchor } from '#lesson/model/actions/runtime.ts'
import { applyChanges } from '#lesson/model/applyChanges.ts'
import type { Component } from '#lesson/model/Component.ts'
import type { BuilderActionType } from '#lesson/model/ComponentActionsCodec.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { cleanUpActions } from '../../page/cleanUpActions.ts'
import { card, component } from '../../testing/records.ts'
import { ActionEditor } from './ActionEditor.ts'
import { OUTLINES } from './actionLists.ts'
import { cutOut } from './ComponentMiniature.tsx'

/**
 * The boxes share one place and size, and the numbers expected further down follow from these.
 */
const box = (id: string) =>
  component(id, 'shape', { blob: { url: 'rect' }, styles: { left: 300, top: 50, width: 200, height: 100 } })

/** A card of three boxes, and the editor of the first one's action. */
function edit() {
  // Tests pop from, shift and push to this array to change the card, so the card has to hold this
  // very array.
  const components = ['star', 'a', 'b'].map(box)
  const lesson: Lesson = { id: 'lesson', cards: [card('one', { components }), card('two')] }
  const [star, a, b] = components as [Component, Component, Component]
  // Makes a new editor on every call, so what it shows comes from the saved lesson and not from an
  // earlier editor's choices.
  const open = () => new ActionEditor(() => lesson, 'one', 'star')
  // Sets the written values on the blobs in place, so star, a and b remain the objects to check.
  // An editor whose write() gives undefined can't be saved: the loop would throw.
  const save = (editor: ActionEditor) => {
    for (const { componentModel, changes } of editor.write()!) {
      const { blob } = components.find(({ id }) => id === componentModel.id)!
      for (const { property, value } of changes) Reflect.set(blob, property, value)
    }
  }
  return { lesson, components, star, a, b, open, save }
}

test.each<BuilderActionType>(['SHOW_AND_HIDE', 'REORDER', 'DRAG_AND_DROP'])(
  '%s is saved only with a component, and opens again with those that were kept',
  (kind) => {
    const { a, b, open, save } = edit()
    const editor = open()
    editor.setActionType(kind)
    // The type may leave no pick mode on, and an empty one names no list, so show stands in.
    const mode = editor.pickMode || 'show'
    // write() comes first in the array on purpose of order: the error is read after the attempt to
    // write.
    expect([editor.write(), editor.actionError]).toEqual([undefined, true])
    editor.pickComponentModel(a)
    editor.pickComponentModel(b)
    editor.handleRemoveSelectObject(mode, a)
    // Picking goes on after two picks and a removal, so a, which was taken off, is outlined as
    // pickable again.
    expect(editor.decorations).toMatchObject({ a: OUTLINES.pickable, b: OUTLINES.listed })
    save(editor)
    expect([open().actionType, open().listed(mode)]).toEqual([kind, [b]])
  },
)

test('what a tap shows is hidden until then, unless the teacher wants it in sight or takes it off the list', () => {
  const { star, a, b, open, save } = edit()
  // Collects the boxes whose targetId is named by a play entry of star; without play entries there
  // are none.
  const hidden = () =>
    [star, a, b].filter(({ blob }) => star.blob.actions?.play?.some(({ target }) => target?.includes(blob.targetId!)))
  // b gets an action of its own, to show that being listed by star leaves its trigger as it was.
  b.blob.actions = { trigger: { type: 'DRAG', target: 'goal' } }
  let editor = open()
  editor.setActionType('SHOW_AND_HIDE')
  for (const one of [star, a, b]) editor.pickComponentModel(one)
  save(editor)
  // star is listed too but not hidden: out of sight, it couldn't be tapped to show anything.
  expect([hidden(), b.blob.actions.trigger?.target]).toEqual([[a, b], 'goal'])

  editor = open()
  // The method is handed to map without its editor, so it has to work unbound.
  expect([star, a, b].map(editor.isHiddenUntilThen)).toEqual([false, true, true])
  editor.hideUntilThen(a, false)
  editor.handleRemoveSelectObject('show', b)
  save(editor)
  // a stays listed but is no longer hidden, while b has left both the list and the play entries.
  expect([open().listed('show'), hidden()]).toEqual([[star, a], []])
})

test('what hides itself in an older lesson is hidden by the button that shows it, once that is saved', () => {
  const { star, a, b, open, save } = edit()
  // No editor has saved these boxes yet, so they are given the targets that the records below
  // refer to.
  for (const one of [a, b]) one.blob.targetId = one.id
  const shown = { a: true, b: true }
  star.blob.actions = { builder: { showAndHide: { showComponentModels: shown } } }
  // The older form: the component carries hideOnPlay and its own HIDE entry, where a save puts a
  // HIDE entry on the button instead.
  a.blob.actions = { play: [{ type: 'HIDE', target: ['a'] }], builder: { showAndHide: { hideOnPlay: true } } }
  const hideComponentModels = { b: true }
  b.blob.actions = { ...a.blob.actions, builder: { showAndHide: { hideOnPlay: true, hideComponentModels } } }

  const editor = open()
  expect([a, b].map(editor.isHiddenUntilThen)).toEqual([true, true])
  editor.hideUntilThen(a, false)
  save(editor)
  // Only b is left for star to hide, since a was unticked, and neither hides itself any longer.
  expect([star, a, b].map(({ blob }) => blob.actions?.play)).toEqual([
    [{ type: 'HIDE', target: ['b'] }],
    undefined,
    undefined,
  ])
  // Only hideOnPlay goes. Nothing else was in a's record, so its builder ends empty, while b keeps
  // its own list of what to hide.
  expect([a, b].map(({ blob }) => blob.actions?.builder)).toEqual([{}, { showAndHide: { hideComponentModels } }])
})

test('what two buttons of an older lesson show stays hidden when one shows it no longer, but not against the tick', () => {
  const { star, a, b, open, save } = edit()
  const showAndHide = { showComponentModels: { a: true } }
  a.blob.targetId = 'a'
  a.blob.actions = { builder: { showAndHide: { hideOnPlay: true } } }
  // Both buttons show a, so star giving it up still leaves b as a reason to keep it hidden.
  for (const button of [star, b]) button.blob.actions = { builder: { showAndHide } }
  const hidesItself = () => Boolean(a.blob.actions?.builder?.showAndHide?.hideOnPlay)
  let editor = open()
  editor.setActionType('GO_TO_CARD')
  save(editor)
  expect(hidesItself()).toBe(true)
  // Puts star back to showing a, as the save above replaced its action.
  star.blob.actions = { builder: { showAndHide } }
  editor = open()
  editor.hideUntilThen(a, false)
  save(editor)
  // The tick is about a itself, so it holds although b still shows a.
  expect(hidesItself()).toBe(false)
})

test('an anchor can be chosen and given up', () => {
  const { star, open, save } = edit()
  // Both kinds are saved on the same lesson, ANCHOR first, so that NONE has an anchor to take
  // away.
  for (const kind of ['ANCHOR', 'NONE'] as const) {
    const editor = open()
    editor.setActionType(kind)
    save(editor)
    expect([open().actionType, hasAnchor(getRuntime(star))]).toEqual([kind, kind === 'ANCHOR'])
  }
})

test.each([
  [COMPONENT_EVENT.REMOVE, 'one', true],
  [COMPONENT_EVENT.BATCH_REMOVE, 'one', true],
  [COMPONENT_EVENT.BATCH_REMOVE, 'two', false],
])('after %s on card %s an action forgets what has gone: %s', (type, cardId, forgets) => {
  const { lesson, components, a, b, open, save } = edit()
  const editor = open()
  editor.setActionType('SHOW_AND_HIDE')
  for (const picked of [a, b]) editor.pickComponentModel(picked)
  save(editor)
  // b is the last of the three, so this takes it off card one before the clean-up hears of it. An
  // event for card two must then lead to no update.
  components.pop()

  const update = cleanUpActions(lesson, { type, data: { cardId } })
  expect(Boolean(update)).toBe(forgets)
  if (!update) return
  // Leaves out whatever is under component or old, so that the target ids are looked for only in
  // the rest of the update.
  const written = JSON.stringify(update.data, (key, value) => (/^(component|old)$/.test(key) ? undefined : value))
  expect(written).toContain(a.blob.targetId)
  expect(written).not.toContain(b.blob.targetId)
})

/** A card with a piece that is dragged to a goal, and the ways to edit it as the builder does. */
function openExercise() {
  // The action belongs to star, the goal, and lists a, the piece.
  const { lesson, components, a: piece, star: goal, open, save } = edit()
  const editor = open()
  editor.setActionType('DRAG_AND_DROP')
  editor.pickComponentModel(piece)
  save(editor)
  // Applies the update by putting a new object in the component's place. After that, read
  // components by index, as piece and goal may be the former objects.
  const cleanUp = (type: string, made: Component[] = []) => {
    const update = cleanUpActions(lesson, { type, data: { cardId: 'one', components: made } })
    for (const { component, changes } of (update?.data?.components ?? []) as ChangeEntry[]) {
      const place = components.findIndex(({ id }) => id === component!.id)
      components[place] = { ...components[place]!, blob: applyChanges(components[place]!.blob, changes.blob!) }
    }
    return update
  }
  // The copy joins the card before the clean-up runs, which also receives it as what was just
  // made.
  const paste = (original: Component) => {
    const copy = shiftCopy(copyComponents([original])[0]!, 15, 15)
    components.push(copy)
    cleanUp(COMPONENT_EVENT.BATCH_CREATE, [copy])
  }
  return { components, piece, goal, open, cleanUp, paste }
}

test('a copy of what is dragged onto a container is dragged there too, and springs back to its own place', () => {
  const { components, piece, open, cleanUp, paste } = openExercise()
  paste(piece)
  // The order is star, a, b, copy, so the piece is at 1 and its copy at 3.
  expect(open().listed('drag')).toEqual([components[1], components[3]])
  // The original's 300 and 50, each shifted by 15.
  expect(components[3]!.blob.actions?.trigger?.failure).toMatchObject([{ left: 315, top: 65 }])
  // Running the clean-up once more finds nothing to change, so one update doesn't lead to another.
  expect(cleanUp(COMPONENT_EVENT.UPDATE)).toBeUndefined()
})

test('what is dragged onto a container that was cut and pasted goes there again', () => {
  const { components, goal, cleanUp, paste } = openExercise()
  // The goal is first, so this cuts it and the piece moves to index 0; the pasted goal later lands
  // at 2, behind b.
  components.shift()
  cleanUp(COMPONENT_EVENT.REMOVE)
  expect(components[0]!.blob.actions?.trigger).toBeUndefined()
  paste(goal)
  expect(components[0]!.blob.actions?.trigger?.target).toBe(components[2]!.blob.targetId)
})

test('a miniature is a card just around its component', () => {
  // The box measures 200 by 100 and gets a margin of 10 on each side, hence 220 by 120. Its place
  // on the card drops out, which leaves the margin as left and top.
  expect(cutOut(edit().lesson.cards[0]!, 'a')).toMatchObject({
    styles: { width: 220, height: 120 },
    components: [{ id: 'a', styles: { left: 10, top: 10 } }],
  })
})
