// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { findButton, press, render } from '#builder/testing/render.ts'
import { findPlainAddress } from '#foundation/boot/decodeUrlRedirect.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { FilterTagsList } from './FilterTagsList.tsx'
import { readFilterRecord, toFilterRecord } from './filterRecord.ts'
import { priceText } from './priceText.ts'
import { SearchFilterGroup } from './SearchFilters.tsx'
import { StorefrontItemList } from './StorefrontItemList.tsx'
import { StorefrontService, type StoreList } from './StorefrontService.ts'
import { StorefrontStore } from './StorefrontStore.ts'
import type { StoreItem } from './StoreItemSchema.ts'

const textsOf = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent)

// "%2F" has to come back as three characters, not as a slash. `encodeSearchText` makes it
// "%25252F", one decoding leaves "%252F", and `readFilterRecord` decodes that to "%2F".
test.each(['a/b=c', '50% of 1/2', '%2F', 'say "être" \\ #1'])('the search %s survives its address', (searchString) => {
  const record = toFilterRecord({ ...readFilterRecord({}), searchString })
  location.hash = HashState.formatState('filter', record, '#!/marketplace')
  expect(findPlainAddress(location.href)).toBeUndefined()
  expect(readFilterRecord(HashState.get('filter', true)).searchString).toBe(searchString)
})

test('one rating counts at a time, and without any choice the featured lessons are back', () => {
  // "broken" isn't a list, so no subject counts as chosen, while the rating of 3 is kept.
  const store = new StorefrontStore({ subjects: 'broken', ratings: [3] }, false)
  store.handleFilterDidClick({ id: 4, filterType: 'ratings' }, true)
  expect(store.filterRecord).toEqual({ ratings: [4] })
  store.handleFilterDidClick({ id: 4, filterType: 'ratings' }, false)
  // Unchecking the last choice leaves an empty record, which reads as null and so brings back the
  // featured lessons.
  expect([store.filterRecord, store.hasSearchCriteria]).toEqual([null, false])
  // An unreadable filter counts as empty, but the flag alone is enough for a search.
  expect(new StorefrontStore('no record', true).hasSearchCriteria).toBe(true)
})

test('filters that have failed can be asked for again', async () => {
  // The first call fails and the second succeeds. Empty lists will do, as no standard is chosen
  // and so none is fetched.
  vi.spyOn(StorefrontService, 'initFilters')
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValueOnce({} as never)
  const store = new StorefrontStore({}, false)
  // Doesn't throw, because the store catches the error and keeps it as a flag.
  await store.initFilters()
  expect(store.hasFailed).toBe(true)
  await store.initFilters()
  expect([store.hasFailed, Boolean(store.allFilterNames)]).toEqual([false, true])
})

test('a group shows five options until all are asked for or one is chosen', async () => {
  // Twelve options are well above the five shown at first, so both states can be told apart by
  // counting inputs.
  const data = Array.from({ length: 12 }, (_, id) => ({ id, title: `Option ${id}`, filterType: 'subjects' as const }))
  const group = (selectedFilters: number[]) => (
    <SearchFilterGroup
      {...{ selectedFilters, title: 'Subjects', collapsible: true, onFilterItemDidClick: () => {} }}
      allPossibleFilters={{ type: 'subjects', data }}
    />
  )
  const draw = await render(group([]))
  const count = () => document.querySelectorAll('input').length
  expect(count()).toBe(5)
  await press('+ Show all')
  expect(count()).toBe(12)
  await press('- Show fewer')
  // Option 9 lies beyond the first five, so the group must open for it to be seen, and the button
  // to show all goes away.
  await draw(group([9]))
  expect([count(), findButton('+ Show all')]).toEqual([12, undefined])
  // The title carries the number of chosen options, and pressing it folds the group.
  await press('Subjects (1)')
  expect(count()).toBe(0)
})

test('a long tag is cut, and the record of the page stays as it is', async () => {
  // Writing to a frozen object throws in a module, so a list that changed the record's members
  // would fail here.
  const tagsToShow = Object.freeze({ standards: ['s'] })
  const data = [{ id: 's', title: 'MATH.5.1', section: 'x'.repeat(40), filterType: 'standards' as const }]
  const onTagDidClick = vi.fn()
  await render(
    <FilterTagsList
      {...{ tagsToShow, onTagDidClick, onFilterReset: () => {} }}
      allPossibleTags={{ standards: { type: 'standards', data } }}
    />,
  )
  // The full text has 51 characters: 10 up to the bracket, 40 of the section and the closing
  // bracket. The tag keeps 50 and adds the dots.
  expect(textsOf('.tag')).toEqual([`StandardMATH.5.1 [${'x'.repeat(40)}...`, 'Clear all'])
  // The button's label still holds the uncut text.
  await press(`Remove MATH.5.1 [${'x'.repeat(40)}]`)
  expect(onTagDidClick).toHaveBeenCalledWith({ id: 's', filterType: 'standards' }, false)
})

test('a late answer is dropped, and a click on a card is told once', async () => {
  // This promise is settled by hand, so the test decides when the old answer arrives.
  const [late, onItemClick] = [withResolvers<StoreList>(), vi.fn()]
  const listOf = (name: string): StoreList => ({ data: [{ id: name, productId: name, name, objectType: 'ZIP' }] })
  const list = (searchKey: string, answer: Promise<StoreList>) => (
    <StorefrontItemList showWithoutScrolling {...{ searchKey, onItemClick }} dataService={() => answer} />
  )
  const draw = await render(list('old', late.promise))
  await draw(list('new', Promise.resolve(listOf('new'))))
  // The old search answers after the new one has been drawn, and its product must not replace the
  // new one.
  await act(async () => late.resolve(listOf('old')))
  expect(textsOf('.grid-item-title')).toEqual(['new'])
  document.querySelector<HTMLElement>('.grid-item-title')?.click()
  // Comparing the whole list of calls also proves that the click was reported no more than once.
  expect(onItemClick.mock.calls).toEqual([['new', expect.anything()]])
})

// The free row has an amount of 0 and so takes the default text; the last row shows that a
// subscription hides its 5 dollars.
test.each([
  [0, 'FREE', 'Free'],
  [5, 'PAID', '$5.00'],
  [5, 'SUBSCRIPTION', 'Subscription'],
])('%d dollars, %s, read %s', (amount, priceType, text) => {
  expect(priceText({ price: { amount, currencyCode: 'USD' }, priceType } as StoreItem)).toBe(text)
})
