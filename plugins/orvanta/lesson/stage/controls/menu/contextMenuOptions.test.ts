// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { COMPONENT_ACTION_TYPES } from '../../../commands/COMPONENT_ACTION_TYPES.ts'
import type { Component, ComponentBlob } from '../../../model/Component.ts'
import { getOptions, type MenuOption, type MenuSubject } from './contextMenuOptions.ts'

// The options read their texts from this shared object when they are built, so it is filled before
// a test runs.
Object.assign(lang, root)

const of = (type: string, blob: ComponentBlob = {}): Component => ({ id: type, type, blob, styles: {} })
/**
 * A submenu's head gives way to its children, so what is nested is checked like what is not.
 */
const flat = (options: MenuOption[]): MenuOption[] => options.flatMap((option) => option.children ?? option)
/**
 * The subject is spread last and can therefore turn the builder off. Options without an action
 * drop out.
 */
const actionsOf = (subject: MenuSubject) =>
  flat(getOptions({ inBuilder: true, ...subject })).flatMap(({ action }) => action ?? [])

/**
 * With three selected, distributing is offered as well as aligning; the case of two below cuts
 * this list by one to lose it.
 */
const three = { model: of('group'), selectedComponents: [of('text'), of('image'), of('shape')] }

test('every action but the arrow keys’ is in some menu', () => {
  // No single subject has every action: ungrouping needs one group, grouping needs several
  // components, showing a link needs an address, and the stop actions need their modes.
  const subjects: MenuSubject[] = [
    ...[of('image'), of('shape'), of('group'), of('embeddable', { url: 'https://example.org' })].map((model) => ({
      model,
    })),
    ...(['editOrigin', 'editPoints'] as const).map((interactionMode) => ({ model: of('shape'), interactionMode })),
    three,
  ]
  const offered = subjects.flatMap(actionsOf)
  const missing = Object.values(COMPONENT_ACTION_TYPES).filter((action) => !offered.includes(action))
  expect(missing.filter((action) => !/^(bump|shift)/.test(action))).toEqual([])
})

test.each<[string, MenuSubject, string[]]>([
  ['a text', { model: of('text') }, ['cropImage', 'editPoints', 'group', 'ungroup', 'alignVerticalTop']],
  ['a circle', { model: of('shape', { url: 'circle' }) }, ['editPoints']],
  ['several', three, ['ungroup', 'actions', 'editOrigin']],
  ['two', { ...three, selectedComponents: three.selectedComponents.slice(1) }, ['distributeVertical']],
  ['a presented picture', { model: of('image'), inBuilder: false }, ['cropImage', 'toggleAnchor', 'actions']],
])('the menu of %s leaves out what does not apply', (_, subject, absent) => {
  expect(actionsOf(subject).filter((action) => absent.includes(action))).toEqual([])
  // A submenu whose options are all forbidden must vanish with its head, as the anchor submenu
  // does outside the builder.
  expect(getOptions(subject).filter(({ children }) => children?.length === 0)).toEqual([])
})

test('an activity can only be deleted', () => {
  expect(actionsOf({ model: of('learningActivity') })).toEqual(['remove'])
})

test('an entity in a text shows as its sign', () => {
  expect(flat(getOptions({ model: of('text') })).map(({ text }) => text)).toContain('Counterclockwise 90°')
})
