// @vitest-environment happy-dom
import { act, createRef } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { RetryingList } from './SetupList.tsx'

// The variable stored plays the server: readPage cuts zero-based pages of two from it, so deleting
// a row moves the later ones up across page borders.
test('whoever deletes many rows keeps their place, and misses none that moves up a page', async () => {
  let stored = ['ada', 'ben', 'cleo', 'dan', 'eve', 'finn'].map((id) => ({ id }))
  const list = createRef<RetryingList<{ id: string }>>()
  const onSelect = vi.fn()
  const readPage = async (page: number, size: number) => ({
    data: stored.slice(page * size, (page + 1) * size),
    totalElements: stored.length,
    totalPages: Math.ceil(stored.length / size),
  })
  await render(
    <RetryingList
      ref={list}
      itemClass={({ id }: { id: string }) => <li>{id}</li>}
      pageSize={2}
      dataService={readPage}
      onSelectionDidChange={(_, row) => onSelect(row?.id)}
    />,
  )
  // Reads the second page, so ada, ben, cleo and dan are loaded before the first deletion.
  await act(() => list.current!.fetchData(1))
  // The row leaves the store first because takeOut reads again at once. The empty act then lets
  // that read finish and render.
  const remove = async (id: string) => {
    stored = stored.filter((row) => row.id !== id)
    act(() => list.current!.takeOut({ id }))
    await act(async () => {})
  }
  const shown = () => [...document.querySelectorAll('li')].map(({ textContent }) => textContent)

  // Dan takes cleo's place and becomes selected, while eve moves up from the third page.
  await remove('cleo')
  expect(shown()).toEqual(['ada', 'ben', 'dan', 'eve'])
  expect(onSelect).toHaveBeenLastCalledWith('dan')
  await remove('eve')
  expect(shown()).toEqual(['ada', 'ben', 'dan', 'finn'])
  // Reading the last page must also correct the earlier ones, where ben, dan and finn have moved
  // up by one.
  stored = ['ben', 'dan', 'finn', 'gus', 'hal', 'ida'].map((id) => ({ id }))
  await act(() => list.current!.fetchData(2))
  expect(shown(), 'a colleague has deleted one and added others').toEqual(stored.map(({ id }) => id))
  for (const { id } of stored) await remove(id)
  expect(shown()).toEqual([])
  // Once the last row has gone there is nothing to select, so the callback gets no row.
  expect(onSelect).toHaveBeenLastCalledWith(undefined)
})
