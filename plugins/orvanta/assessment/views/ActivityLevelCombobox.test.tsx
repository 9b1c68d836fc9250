// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { RefCodeService } from '#foundation/services/RefCodeService.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { ActivityLevelCombobox } from './ActivityLevelCombobox.tsx'

test('a level is typed only once there are levels, and then chosen', async () => {
  Object.assign(lang, texts)
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  // The test holds the answer back itself, so that it can look at the field while the levels are
  // still loading.
  const { promise, resolve } = withResolvers<{ id: string; name: string }[]>()
  // Must come before the first render: the picker's source looks the method up when it runs, and
  // so finds the mock.
  vi.spyOn(RefCodeService, 'geActivityLevels').mockReturnValue(promise)
  const onChange = vi.fn()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  await act(async () => root.render(<ActivityLevelCombobox label="Level" onChange={onChange} />))
  const input = document.querySelector('input')!
  expect(input.disabled).toBe(true)
  await act(async () => resolve(['1', '2'].map((name) => ({ id: `level${name}`, name }))))
  expect(input.disabled).toBe(false)
  await act(async () => typeText(input, '2'))
  // Exactly one call: showing the first level by default reports nothing, and typing '2' reports
  // the whole level, not its text.
  expect(onChange.mock.calls).toEqual([[{ id: 'level2', name: '2' }]])
})
