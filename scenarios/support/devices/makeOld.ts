/*
 * Registers an init script, which Playwright runs in each new document before the document's own
 * scripts, so it has to be called before the page is opened.
 */
import type { Page } from 'playwright-core'

/** Has a new page find what Safari 15.6 has: none of the functions that came later, and no top layer for menus. */
export async function makeOld(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const later: [object, string[]][] = [
      [Array.prototype, ['toSorted', 'toReversed', 'toSpliced', 'with']],
      [URL, ['canParse', 'parse']],
      [AbortSignal, ['any', 'timeout']],
      [Promise, ['withResolvers', 'try']],
      [Object, ['groupBy']],
      [Map, ['groupBy']],
      [Set.prototype, ['union', 'difference', 'intersection', 'isSubsetOf']],
      [Element.prototype, ['checkVisibility', 'getHTML']],
      [HTMLElement.prototype, ['showPopover', 'hidePopover', 'popover', 'attachInternals']],
      [window, ['CompressionStream', 'DecompressionStream', 'OffscreenCanvas', 'navigation']],
    ]
    // `Reflect.deleteProperty` gives false where `delete` would throw in strict mode, so a name
    // that this browser lacks does no harm.
    for (const [owner, names] of later) for (const name of names) Reflect.deleteProperty(owner, name)
    const { setAttribute } = Element.prototype
    // Deleting the property doesn't stop the browser from acting on the attribute: it would hide
    // the element, and nothing could show it again.
    Element.prototype.setAttribute = function (name, value) {
      setAttribute.call(this, name === 'popover' ? 'data-popover' : name, value)
    }
  })
}
