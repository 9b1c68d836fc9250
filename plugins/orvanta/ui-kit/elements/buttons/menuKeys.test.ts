// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { handleMenuKey } from './menuKeys.ts'

test.each([
  ['entries', '<div role="menu"><button role="menuitem">Copy</button><button role="menuitem">Delete</button></div>'],
  [
    "a page's own buttons",
    '<ul class="AriaMenuButton-menu"><li><button disabled>Edit</button></li><li><button>Copy</button></li><li><button>Delete</button></li></ul>',
  ],
])('the arrows walk through %s, and round', (_, html) => {
  document.body.innerHTML = html
  // No entry has the focus at first, so the first arrow goes to (-1 + 1) % 2 = 0. The third wraps,
  // since (1 + 1) % 2 is 0 again. The disabled Edit matches no selector and is never counted.
  const walk = ['ArrowDown', 'ArrowDown', 'ArrowDown', 'End'].map((key) => {
    handleMenuKey(document.body, new KeyboardEvent('keydown', { key }))
    return document.activeElement?.textContent
  })
  expect(walk).toEqual(['Copy', 'Delete', 'Copy', 'Delete'])
})
