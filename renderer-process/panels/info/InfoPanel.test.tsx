// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import type { InfoType } from './INFO_TYPE.ts'
import { InfoPanel } from './InfoPanel.tsx'

// The cast slips in a value that `infos` has no entry for, so the panel is drawn from `nothing`,
// with neither words nor buttons.
test('a reason that nobody knows leaves the panel empty', () => {
  document.body.innerHTML = renderToStaticMarkup(<InfoPanel infoType={'other' as InfoType} />)
  expect(document.querySelector('.panel-container .empty-state')).not.toBeNull()
  expect(document.body.textContent).toBe('')
})
