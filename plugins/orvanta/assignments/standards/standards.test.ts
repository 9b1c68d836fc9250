// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import { root as texts } from '#strings/root.ts'
import { LegacyStandardsTree } from './LegacyStandardsTree.tsx'
import { StandardDetailPanel } from './StandardDetailPanel.tsx'
import { StandardsSearchPanel } from './StandardsSearchPanel.tsx'
import { toReviewFields } from './toReviewFields.ts'

// Fills the shared `lang` object in place, so the modules that have imported it see these texts.
Object.assign(lang, texts)

/**
 * `standard('a')` has the code `A` and the text `About a`.
 */
const standard = (id: string) => ({ id, code: id.toUpperCase(), standardText: `About ${id}` })

// In the first row `a` and `b` are preselected. Toggling `d`, `a`, `c` leaves `b`, `c`, `d`
// ticked; `b` was there already, so `c` and `d` are added and `a` is removed. In the second, `z`
// isn't among the four loaded standards, so it isn't reported as removed.
test.each([
  ['unticked and newly ticked ones, in the list’s order', ['a', 'b'], ['d', 'a', 'c'], ['c', 'd'], ['a']],
  ['no removal of one that never loaded', ['z'], ['c'], ['c'], []],
])('attaching tells of %s', async (_, preSelectedIds, toggled, added, removedIds) => {
  vi.spyOn(StandardsService, 'getStandardsSearch').mockResolvedValue({ data: [...'abcd'].map(standard) })
  const results = new LegacyStandardsTree({ preSelectedIds })
  const heard = vi.fn()
  results.bind('standards:attaching', heard)
  await results.render()
  // The ticks can be compared with the list once its four rows have arrived.
  await vi.waitFor(() => expect(results.element?.querySelectorAll('li')).toHaveLength(4))
  // Nothing differs from the preselection yet, so attaching must stay silent.
  results.forceAction('ATTACH_STANDARDS')
  expect(heard).not.toHaveBeenCalled()
  for (const id of toggled) results.list.toggleStandard(standard(id))
  results.forceAction('ATTACH_STANDARDS')
  expect(heard.mock.lastCall?.[0]).toMatchObject({ addItems: added.map(standard), removedIds })
  results.destroy()
})

test('a second search waits until the first one’s results are closed', async () => {
  // A request that never settles keeps the results loading, so no reply plays a part.
  vi.spyOn(window, 'fetch').mockImplementation(() => new Promise(() => {}))
  const search = new StandardsSearchPanel()
  const prompted: LegacyStandardsTree[] = []
  search.bind('prompted', ({ panel }: { panel: LegacyStandardsTree }) => prompted.push(panel))
  await search.render()
  search.search()
  search.search()
  expect(prompted).toHaveLength(1)
  // Closing disposes of the results, which clears `hasResults` and lets the next search through.
  prompted[0]!.close()
  search.search()
  expect(prompted).toHaveLength(2)
  search.destroy()
})

// The panel has no id, so showing it requests nothing. The second call leaves out the anchor and
// falls back on the element's parent, where it finds the dimmer of the first call.
test('a flyout dims the page once, and only while it is shown', async () => {
  const anchor = document.body.appendChild(document.createElement('div'))
  const review = new StandardDetailPanel()
  const state = () => [review.element?.matches('.flyout'), anchor.hidden, document.querySelectorAll('.overlay').length]
  await review.toggle(true, anchor)
  await review.toggle(true)
  expect(state()).toEqual([true, false, 1])
  await review.toggle(false)
  expect(state()).toEqual([false, true, 0])
})

// Sorted as plain text the grades would read 1, 10, 3, K; the ranks put K first and compare the
// others as numbers.
test('a review orders the grades, and leaves empty what the standard lacks', () => {
  const educationLevels = ['3', 'K', '10', '1'].map((name) => ({ name }))
  expect(toReviewFields({ educationLevels })).toMatchObject({
    educationLevels: 'K,1,3,10',
    standard: '',
    active: 'Not active',
  })
})
