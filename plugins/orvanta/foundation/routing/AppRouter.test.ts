// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { AppRouter } from './AppRouter.ts'

const settled = () =>
  new Promise((resolve) => window.addEventListener('popstate', () => setTimeout(resolve), { once: true }))

test('routes are taken, replaced and left again, and the one before is known', async () => {
  const handleChange = vi.fn()
  AppRouter.subscribe('change', handleChange)
  expect(AppRouter.hasHistory).toBe(false)

  for (const path of ['/drive', '#/classes/7b', 'edit-profile']) {
    const change = settled()
    AppRouter.navigate(path)
    await change
  }
  expect(location.hash).toBe('#!/edit-profile')
  expect(AppRouter.getHistoryEntry(-1)).toBe('classes/7b')

  let change = settled()
  AppRouter.replace('/store')
  await change
  expect([location.hash, AppRouter.getHistoryEntry(-1)]).toEqual(['#!/store', 'classes/7b'])

  change = settled()
  AppRouter.back()
  await change
  expect([location.hash, AppRouter.getHistoryEntry(-1)]).toEqual(['#!/classes/7b', 'drive'])
  expect(AppRouter.hasHistory).toBe(true)
  expect(handleChange).toHaveBeenCalledTimes(5)
})
