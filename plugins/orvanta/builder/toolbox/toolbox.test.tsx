// @vitest-environment happy-dom

import { expect, test, vi } from 'vitest'
import type { ToolItemProps } from '../bar/base/ToolItem.tsx'
import { card, component } from '../testing/records.ts'
import { findButton, press, render } from '../testing/render.ts'
import { ToolboxDropdown } from './ToolboxDropdown.ts'
import { Registry, ToolboxRegistry } from './ToolboxRegistry.ts'
import { TOOLBOX_ENTRIES } from './toolboxEntries.ts'

const WIDE = card('c', { styles: { width: 1280, height: 720 } })

/**
 * Draws the menu over a wide card and answers with the spies. `props` come last, so a test can put
 * another card in place of `WIDE`.
 */
async function showMenu(props: ToolItemProps = {}) {
  const heard = { onClick: vi.fn(), onComponentCreate: vi.fn(), onComponentChange: vi.fn() }
  await render(<ToolboxDropdown visible selectedCard={WIDE} {...heard} {...props} />)
  return heard
}

// The ruler is 600 by 80, so on 1280 by 720 its left is (1280 - 600) / 2 = 340 and its top (720 -
// 80) / 2 = 320. The calculator gives up its own 800 by 600 for the card's size, and the spotlight
// starts in the middle, at 640 and 360.
test.each([
  [
    'ruler',
    { styles: { left: 340, top: 320, width: 600, height: 80 }, blob: { url: 'media/ui-tools/tool/ruler.svg' } },
  ],
  ['calculator', { styles: { left: 0, top: 0, width: 1280, height: 720 }, blob: { toolType: 'calculator' } }],
  [
    'revealer-spotlight',
    { type: 'revealer', blob: { mode: 'spotlight', color: '#000', spotlightX: 640, spotlightY: 360 } },
  ],
])('a new %s is placed for its card', async (id, made) => {
  expect(await ToolboxRegistry.make({ id }, WIDE)).toMatchObject({ component: made })
})

test('no two tools share their properties, and an unknown one is refused', async () => {
  const make = async (id: string) => (await ToolboxRegistry.make({ config: { id } }, WIDE)).component.blob?.properties
  // `toBe` compares identity, so equal contents in two separate objects pass. Were both undefined,
  // this would fail, so it also shows that a ruler has properties.
  expect(await make('ruler')).not.toBe(await make('ruler'))
  await expect(make('chalk')).rejects.toBe('Invalid tool id [chalk]')
})

test('what is registered again keeps its place', () => {
  const registry = new Registry()
  const [a, b, c] = TOOLBOX_ENTRIES
  // The null and the entry without an id must both be skipped, which leaves `one` and `two`.
  registry.register([{ id: 'one', Component: a }, null, { Component: a }, { id: 'two', Component: b }])
  registry.register({ id: 'one', Component: c })
  // `c` took over the id `one` and with it the first place, ahead of `b`.
  expect(registry.getTools()).toEqual([c, b])
})

test('a tool is inserted, and widgets ask for their panel', async () => {
  const { onComponentCreate, onClick } = await showMenu()
  await press('Toolbox', 'Ruler', 'Toolbox', 'Widgets')
  // The ruler reaches `onComponentCreate` alone and the widgets reach `onClick` alone.
  expect([onComponentCreate.mock.calls.length, onClick.mock.calls]).toEqual([1, [['widgets']]])
})

test('a cover is replaced only after a yes, and then lies over the whole card again', async () => {
  const cover = component('cover', 'revealer', { blob: { mode: 'revealer' }, styles: { top: 300 } })
  const { onComponentChange } = await showMenu({ selectedCard: card('c', { components: [cover] }), isLocalApp: true })
  await press('Toolbox')
  // The calculator is disabled because the card already holds the cover, and `isLocalApp` keeps
  // the widgets out of the menu.
  expect([findButton('Graph Calculator')?.disabled, findButton('Widgets')]).toEqual([true, undefined])
  await press('Spotlight', 'No')
  expect(onComponentChange).not.toHaveBeenCalled()
  await press('Toolbox', 'Spotlight', 'Yes')
  // The call carries the changed copy and then the old cover. The top goes from 300 to 0 because a
  // switch to the spotlight moves the cover back to the corner.
  expect(onComponentChange.mock.calls).toMatchObject([
    [[{ id: 'cover', blob: { mode: 'spotlight' }, styles: { top: 0 } }], [cover]],
  ])
})
