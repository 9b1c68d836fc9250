// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { LegacyView } from '../core/LegacyView.tsx'
import { ActionPanel } from './ActionPanel.tsx'
import { CollapsableModuleLayout } from './CollapsableModuleLayout.tsx'
import { ModuleLayout } from './ModuleLayout.tsx'
import { TwoColumnModuleLayout } from './TwoColumnModuleLayout.tsx'

// The layouts read their button text from this shared object while they are drawn.
Object.assign(lang, texts)

// The tests share one document, so what an earlier one left in the body is cleared before the
// next.
beforeEach(() => document.body.replaceChildren())

test('a module focuses one column and knows its layouts', async () => {
  const layout = new ModuleLayout({ wrapperCls: 'drive' })
  await layout.render(document.body)
  const { LEFT, MIDDLE, RIGHT } = layout.COLUMNS as Record<string, number>
  // Reads the middle column first and the right one second, so [true, false] means that the right
  // column has the focus.
  const inactive = () =>
    [layout.middleContainerDOM, layout.rightContainerDOM].map((column) =>
      column?.classList.contains('module-column-inactive'),
    )
  // The column can have the focus and be hidden at once. The next call without the second argument
  // shows it again.
  layout.focusColumn(RIGHT!, false)
  expect([inactive(), layout.hideRightColumn]).toEqual([[true, false], true])
  layout.focusColumn(RIGHT!)
  expect(layout.hideRightColumn).toBe(false)
  layout.focusColumn(LEFT!)
  expect(inactive()).toEqual([false, true])
  // The unknown name is ignored, and the known one then replaces js-wise-guys. Focusing MIDDLE
  // takes column-right-focused off, so the class list ends with "drive" from wrapperCls and the
  // new layout.
  layout.setLayout('unknown')
  layout.setLayout(layout.LAYOUT_TYPES.DUAL_HANDLE!)
  layout.focusColumn(MIDDLE!)
  expect(inactive()).toEqual([false, true])
  expect(layout.contentContainerDOM?.className).toBe('ov-module-layout__content drive js-dual-handle')
  layout.destroy()
})

test('a module draws its state again after rendering and in another place', async () => {
  const [first, second] = [1, 2].map(() => document.body.appendChild(document.createElement('div')))
  const steps: unknown[] = []
  class Page extends ModuleLayout {
    override afterRender() {
      super.afterRender()
      steps.push('afterRender')
    }
    /**
     * Records where the page stands at the time of the call, which shows that a move to another
     * container is done before the state is drawn again.
     */
    override redrawState() {
      steps.push(this.element?.parentElement === first ? 'first' : 'second')
    }
  }
  const page = new Page()
  await page.render(first)
  await page.render(first)
  await page.render(second)
  // Three renders give one afterRender: only the first draws the view, and the two later ones
  // redraw its state, in the same place and then in the new one.
  expect(steps).toEqual(['afterRender', 'first', 'second'])
  page.destroy()
})

test('on small pages the way back leads to the left column', async () => {
  const layout = new TwoColumnModuleLayout()
  // Before the layout is drawn there is nowhere to render, so the call resolves to undefined
  // instead of failing.
  await expect(layout.renderRight(new LegacyView())).resolves.toBeUndefined()
  await layout.render(document.body)
  await layout.renderRight(new LegacyView())
  const isLeftActive = () => !layout.moduleLeftColDOM?.classList.contains('module-column-inactive')
  const goBack = () => layout.moduleNavContainerDOM?.querySelector('button')?.click()
  // The page is still large here, so the click is ignored and the right column keeps the focus.
  goBack()
  expect(isLeftActive()).toBe(false)
  BaseComponent.pageResolution = BaseComponent.RESOLUTION.SMALL
  goBack()
  // The resolution is shared by all components. It is put back before the check, so a failure here
  // doesn't carry the small size into later tests.
  BaseComponent.pageResolution = BaseComponent.RESOLUTION.LARGE
  // The width constraint comes from the default modifier and survives the change of focus, which
  // removes only the inactive mark.
  expect([isLeftActive(), layout.moduleLeftColDOM?.className]).toEqual([true, 'primal-module-column width-constraint'])
  layout.destroy()
})

test('of the records that arrive before a module is drawn the last one counts', async () => {
  const layout = new CollapsableModuleLayout()
  // The spy still calls the real method, so the entity can be checked as well as the number of
  // calls.
  const load = vi.spyOn(layout, '_load')
  layout.load({ id: 'first' })
  layout.load({ id: 'second' })
  await layout.render(document.body)
  // One call with the second record: the first was replaced while waiting and never reached _load.
  expect([load.mock.calls, layout.get('entity.id')]).toEqual([[[{ id: 'second' }]], 'second'])
  layout.destroy()
})

test('a panel offers what its item is capable of, and opens the panels of actions', async () => {
  const handler = vi.fn()
  const panel = new ActionPanel({ autoPanelLayout: true })
  const prompted = vi.fn()
  panel.bind(panel.EVENTS.PROMPT!, prompted)
  const item = { name: 'Fractions' }
  await panel.loadItemActions(item, {
    RENAME: {
      // The text may be a function of the item, here giving "Rename Fractions".
      actionText: ({ name }: typeof item) => `Rename ${name}`,
      actionClass: LegacyView,
      actionClassConfig: { title: 'New name' },
    },
    SHARE: { actionText: 'Share', handler },
    DELETE: { actionText: 'Delete', capable: () => false },
  })
  await panel.render(document.body)
  // DELETE is missing because it isn't capable, and Share comes before Rename although it was
  // declared after it.
  await vi.waitFor(() => expect(panel.element?.textContent).toBe('ShareRename Fractions'))
  expect(panel.element?.classList.contains('light')).toBe(true)
  panel.forceAction('SHARE')
  // A handler gets the item, the panel's formAction and the menu entry that was chosen.
  expect(handler).toHaveBeenCalledExactlyOnceWith(item, panel.formAction, {
    item: expect.objectContaining({ text: 'Share' }),
  })
  panel.forceAction('RENAME')
  await vi.waitFor(() => expect(prompted).toHaveBeenCalledOnce())
  const { panel: opened } = prompted.mock.lastCall![0] as { panel: LegacyView }
  // The opened panel gets its title from actionClassConfig and its item from the one the actions
  // were loaded for.
  expect([opened.get('title'), opened.get('item.name')]).toEqual(['New name', 'Fractions'])
  panel.destroy()
})
