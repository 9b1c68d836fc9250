// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { bind } from '../binders/binders.tsx'
import type { ReadRequest } from './ListSource.ts'
import { PagedListView } from './PagedListView.tsx'
import { PAGING } from './paging.ts'

// The tests find buttons by their words, so the texts have to be there before a list is drawn.
Object.assign(lang, texts)

/**
 * Plays list and service in one: it makes up its records by number and keeps the data of the
 * requests that reach it.
 */
class LessonList extends PagedListView {
  declare count: number
  declare requests: ReadRequest['data'][]

  override init(options: object) {
    super.init({ count: 12, ...options })
    this.requests = []
  }

  override async fetchListData({ data }: ReadRequest) {
    this.requests.push(data)
    // Without a page size the whole list is one page. With 12 records and pages of 5, page 3 is
    // slice(10, 15), which gives l11 and l12.
    const { page, pageSize = this.count } = data
    const all = Array.from({ length: this.count }, (_, index) => ({ id: `l${index + 1}`, name: `Lesson ${index + 1}` }))
    return { data: all.slice((page - 1) * pageSize, page * pageSize), totalElements: this.count }
  }
}

const rows = () => [...document.querySelectorAll<HTMLElement>('[role=option]')]
const press = (text: string) =>
  [...document.querySelectorAll('button')].find((button) => button.textContent === text)?.click()

/**
 * Draws a list and waits for its first read. Selection changes are noted as id, number of selected
 * rows and whether the user did it, and are listened to before drawing so that those of the first
 * read are caught.
 */
async function showList(options: object, rowCount: number) {
  const list = new LessonList(options)
  const changes: unknown[] = []
  list.bind(list.EVENTS.LIST_SELECTION_CHANGED, ({ item, items, userSelect }: Record<string, unknown>) =>
    changes.push([(item as { id?: string }).id, (items as unknown[]).length, userSelect]),
  )
  // The options are kept as initialLoadOptions, and afterRender begins a read with them.
  list.load({ keyword: 'a' })
  await list.render(document.body)
  // The row count alone would not do: an empty list has its 0 rows before the reply has come.
  await vi.waitFor(() => expect([rows().length, list.source.isLoading]).toEqual([rowCount, false]))
  return { list, changes }
}

beforeEach(() => {
  // A selection can be kept in the address, so a hash left by one test could select a row in the
  // next.
  document.body.replaceChildren()
  location.hash = ''
})

test('a folded list shows all and the first page in turn', async () => {
  const { list } = await showList({ pagination: { type: PAGING.MIN_MAX, pageSize: 5 } }, 5)
  for (const [text, count] of [
    ['Show more', 12],
    ['Show less', 5],
    ['Show more', 12],
  ] as const) {
    press(text)
    await vi.waitFor(() => expect(rows()).toHaveLength(count))
  }
  expect(list.requests[0]).toMatchObject({ keyword: 'a', page: 1, pageSize: 5 })
  list.destroy()
})

test('a growing list adds pages until the last', async () => {
  const { list } = await showList({ pagination: { type: PAGING.INCREMENT, pageSize: 5 } }, 5)
  press('Show more')
  await vi.waitFor(() => expect(rows()).toHaveLength(10))
  press('Show more')
  await vi.waitFor(() => expect(rows()).toHaveLength(12))
  // Page 3 of ceil(12 / 5) = 3 is held, so there is nothing left to ask for.
  expect(document.querySelector('.js-pagination')).toBeNull()
  list.destroy()
})

test('a growing list that is brought up to date keeps its length and selection, also when that fails', async () => {
  const { list, changes } = await showList({ pagination: { type: PAGING.INCREMENT, pageSize: 5 } }, 5)
  press('Show more')
  await vi.waitFor(() => expect(rows()).toHaveLength(10))
  rows()[7]?.click()
  list.count = 9
  // Pages 1 and 2 are read again as one page of 2 * 5 = 10 records. The reply of 9 replaces what
  // was held, and l8 stays selected because the selection is kept by id.
  await list.source.refresh()
  await vi.waitFor(() => expect(rows()).toHaveLength(9))
  vi.spyOn(list, 'fetchListData').mockRejectedValue(new Error('Offline'))
  await list.source.refresh()
  expect([list.source.hasFailed, list.itemsLength(), list.getCurrentSelection()?.id]).toEqual([false, 9, 'l8'])
  // Only the click was reported: refresh does not raise the count of reads, so the view does not
  // restore or announce a selection again.
  expect(changes).toEqual([['l8', 1, true]])
  list.destroy()
})

test('a list in another order begins again with what was asked for', async () => {
  const { list } = await showList({ pagination: { type: PAGING.INCREMENT, pageSize: 5 } }, 5)
  await list._getDataSource().sort({ field: 'name', dir: 'DESC' })
  const sort = [{ field: 'name', dir: 'DESC' }]
  // The order is sent as an array, and the options given to load are still part of the request.
  expect(list.requests.at(-1)).toEqual({ page: 1, pageSize: 5, keyword: 'a', sort })
  list.destroy()
})

test('an empty list says so and reports that nothing is selected', async () => {
  const { list, changes } = await showList({ count: 0 }, 0)
  await vi.waitFor(() => expect(document.body.textContent).toContain('Nothing here yet'))
  // With no row to name, the event carries an empty record, hence the undefined id.
  expect(changes).toEqual([[undefined, 0, false]])
  list.addItem({ id: 'new', name: 'New lesson' })
  await vi.waitFor(() => expect(document.body.textContent).toBe('New lesson'))
  expect(changes.at(-1)).toEqual(['new', 1, false])
  list.destroy()
})

test('the row in the address is selected; a click beside the rows keeps the last one', async () => {
  location.hash = '#!/drive/lesson-s=l3'
  const { list, changes } = await showList({ selectionStateIdentifier: 'lesson-s', autoSelectFirstItem: true }, 12)
  // The address wins over autoSelectFirstItem, which would have chosen l1.
  await vi.waitFor(() => expect(changes).toEqual([['l3', 1, false]]))
  rows()[4]?.click()
  // This click hits the listbox itself. The last row is selected again and reported as not done by
  // the user.
  list.listDOM?.click()
  expect(changes.slice(1)).toEqual([
    ['l5', 1, true],
    ['l5', 1, false],
  ])
  expect(location.hash).toBe('#!/drive/lesson-s=l5')
  list.destroy()
})

test('no more rows are ticked than allowed', async () => {
  const { list } = await showList({ showSelectedCheckBox: true }, 12)
  list.isMaxSelectedRowsCount = () => list.getAllSelected().length >= 2
  // l1 and l2 are ticked, l3 is refused at the limit of two, and the second click on l2 takes its
  // tick away. Unticking is not held back by the limit.
  for (const index of [0, 1, 2, 1]) rows()[index]?.click()
  expect(list.getAllSelected().map(({ id }) => id)).toEqual(['l1'])
  list.destroy()
})

test('the reply of an earlier read is dropped', async () => {
  const { list } = await showList({ pagination: { type: PAGING.INCREMENT, pageSize: 5 } }, 5)
  const replies: ((reply: never) => void)[] = []
  list.fetchListData = () => new Promise((resolve) => replies.push(resolve))
  // Both reads call the service at once, so replies[0] belongs to page 2 and replies[1] to page 1,
  // the newest read. They are then answered in reverse.
  const reading = [list.source.read(2), list.source.read(1)]
  replies[1]?.({ data: [{ id: 'newer' }], totalElements: 1 } as never)
  replies[0]?.({ data: [{ id: 'older' }], totalElements: 12 } as never)
  await Promise.all(reading)
  expect(list.source.items.map(({ id }) => id)).toEqual(['newer'])
  list.destroy()
})

test('bindings of a row reach the methods of its list', async () => {
  const open = vi.fn()
  const { list } = await showList({ open }, 12)
  list._listTemplate = (item) => <button type="button" {...bind(item, { text: 'name', click: 'open' })} />
  // Adopting the record makes the list its holder, which is where the binding looks for "open".
  list.addItem({ id: 'new', name: 'New lesson' })
  await vi.waitFor(() => expect(rows()).toHaveLength(13))
  press('New lesson')
  expect(open).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: 'click' }), list.findItemById('new'))
  list.destroy()
})

test('a page that could not be read is asked for again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { list } = await showList({ pagination: { type: PAGING.INCREMENT, pageSize: 5 } }, 5)
  const answer = vi.spyOn(list, 'fetchListData').mockRejectedValueOnce(new Error('offline'))
  press('Show more')
  // isLoading is false before the press has any effect too, so the number of calls is waited for
  // as well.
  await vi.waitFor(() => expect([answer.mock.calls.length, list.source.isLoading]).toEqual([1, false]))
  press('Show more')
  await vi.waitFor(() => expect(rows()).toHaveLength(10))
  // The failed read put the page back from 2 to 1. Otherwise this press would have asked for page
  // 3 and left a hole.
  expect(list.requests.at(-1)?.page).toBe(2)
  list.destroy()
})

test('after a removal the records that have moved up are still read', async () => {
  const { list } = await showList({ pagination: { type: PAGING.INCREMENT, pageSize: 5 } }, 5)
  press('Show more')
  await vi.waitFor(() => expect(rows()).toHaveLength(10))
  for (const id of ['l1', 'l2', 'l3']) list.removeItem(id)
  await vi.waitFor(() => expect(rows()).toHaveLength(7))
  press('Show more')
  // With 7 records left the page falls to floor(7 / 5) = 1, so page 2 is asked for again. Page 3
  // would miss the records that moved up into page 2; those already held are skipped by their id.
  await vi.waitFor(() => expect(list.requests.map(({ page }) => page)).toEqual([1, 2, 2]))
  list.destroy()
})

test('a list that reads everything at once sorts it and cuts its page itself', async () => {
  const all = ['Lesson 10', 'Lesson 9', 'Lesson 11', 'Lesson 2'].map((name) => ({ id: name, name }))
  const { list } = await showList(
    {
      pagination: { type: PAGING.ALL, pageSize: 3 },
      fetchListData: async () => ({ data: all }),
      _getSort: () => ({ field: 'name', dir: 'DESC' }),
    },
    3,
  )
  // Numbers inside the names are compared as numbers: as plain text, "Lesson 9" would come first
  // in descending order. Sorting comes before the cut, so Lesson 2 is the one left out.
  expect(rows().map((row) => row.textContent)).toEqual(['Lesson 11', 'Lesson 10', 'Lesson 9'])
  // The total counts the whole reply, not just the three rows shown.
  expect(list.totalElements).toBe(4)
  list.destroy()
})

test('Tab enters the list at the selected row or the one left last, and the arrows go on from there', async () => {
  const { list } = await showList({}, 12)
  // Positions from 1 of the rows that Tab can reach; there should be exactly one.
  const stops = () => rows().flatMap((row, index) => (row.tabIndex === 0 ? index + 1 : []))
  expect(stops()).toEqual([1])
  rows()[4]!.focus()
  rows()[4]!.blur()
  await vi.waitFor(() => expect(stops()).toEqual([5]))
  rows()[2]!.click()
  // A selected row goes before the one left last, which was row 5.
  await vi.waitFor(() => expect(stops()).toEqual([3]))
  rows()[2]!.focus()
  rows()[2]!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true }))
  expect(document.activeElement).toBe(rows()[3])
  // The focused row goes before the selected one. The arrow moved only the focus, so after the
  // blur the stop returns to row 3, which is still selected.
  await vi.waitFor(() => expect(stops()).toEqual([4]))
  rows()[3]!.blur()
  await vi.waitFor(() => expect(stops()).toEqual([3]))
  list.destroy()
})
