// @vitest-environment happy-dom

import { expect, test, vi } from 'vitest'
import { press, render } from '#builder/testing/render.ts'
import { OVOCMClassList } from './OVOCMClassList.tsx'

test('of two classes with one title, the pressed one is connected', async () => {
  // The titles are equal, so only displayName tells the rows apart. With no connections given, the
  // direct rows are drawn, and a press reports its id at once.
  const data = ['K3M7Q', 'MATH5'].map((code) => ({ id: code, title: 'Maths 5B', displayName: `Maths 5B (${code})` }))
  const onClassSelect = vi.fn()
  await render(<OVOCMClassList data={data} onClassSelect={onClassSelect} />)
  await press('Maths 5B (MATH5)')
  expect(onClassSelect.mock.calls).toEqual([['MATH5']])
})
