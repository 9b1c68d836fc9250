// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { PopoverMenu } from './PopoverMenu.tsx'
import { placeDropdown } from './placeDropdown.ts'

test('where there is no top layer, a menu leaves the list that would cut it off', async () => {
  const list = (
    <ul>
      <PopoverMenu anchor={() => new DOMRect()} place={placeDropdown} onClose={() => undefined}>
        Rename
      </PopoverMenu>
    </ul>
  )
  Reflect.deleteProperty(HTMLElement.prototype, 'showPopover')
  await render(list)
  expect([document.querySelector('ul')?.textContent, document.body.textContent]).toEqual(['', 'Rename'])
})
