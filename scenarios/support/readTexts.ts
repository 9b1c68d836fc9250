import type { Page } from 'playwright-core'
import { atRest } from './atRest.ts'

export interface ShownText {
  text: string
  /** Part of it is hidden, or stands outside its control. */
  isCut?: boolean
  /** Another control of the same dialog or page lies on it. */
  isCovered?: boolean
}

/**
 * The texts that a page shows, and the names and hints of its elements, but for those on cards and in games, which are
 * their authors'.
 */
export async function readTexts(page: Page): Promise<ShownText[]> {
  await atRest(page)
  await page.evaluate(() => document.fonts.ready)
  return page.evaluate(() => {
    const CONTROLS = 'button, .button, label, th, [role=tab], [role=menuitem], [role=treeitem]'
    const LAYERS = '[role=dialog], [role=alertdialog], [role=menu], [role=listbox], .ov-prompted-panel, [popover]'
    const NAMES = ['aria-label', 'title', 'placeholder', 'alt']
    const hides = (element: Element) => ['hidden', 'clip'].includes(getComputedStyle(element).overflowX)
    const scrolls = (element: Element) => ['auto', 'scroll'].includes(getComputedStyle(element).overflowX)

    /** Nothing for a text that only screen readers get, or that lies in a part which is out of view. */
    function judge(node: Node): Omit<ShownText, 'text'> | undefined {
      const range = new Range()
      range.selectNodeContents(node)
      const box = range.getBoundingClientRect()
      const control = node.parentElement!.closest(CONTROLS)
      let isCut = spills(node.parentElement!, box)
      for (let frame = node.parentElement; frame && !scrolls(frame); frame = frame.parentElement) {
        if (frame !== control && !hides(frame)) continue
        const { left, right, width } = frame.getBoundingClientRect()
        if (width <= 1 || box.left >= right || box.right <= left) return undefined
        isCut ||= box.left < left - 1 || box.right > right + 1
      }
      return box.width > 0 ? { isCut, isCovered: control !== null && isCovered(control, box) } : undefined
    }

    /** Whether a text reaches out of its own block, over what stands beside it. */
    function spills(element: Element, box: DOMRect): boolean {
      let block = element
      while (['inline', 'contents'].includes(getComputedStyle(block).display)) block = block.parentElement!
      const { left, right } = block.getBoundingClientRect()
      return box.left < left - 1 || box.right > right + 1
    }

    function isCovered(control: Element, { left, right, top, bottom }: DOMRect): boolean {
      const y = (top + bottom) / 2
      for (let frame = control.parentElement; frame; frame = frame.parentElement) {
        const box = frame.getBoundingClientRect()
        if (getComputedStyle(frame).overflowY !== 'visible' && (y < box.top || y > box.bottom)) return false
      }
      return [left + 1, (left + right) / 2, right - 1].some((x) => {
        const other = document.elementFromPoint(x, y)?.closest(CONTROLS)
        if (!other || other.contains(control) || control.contains(other)) return false
        return other.closest(LAYERS) === control.closest(LAYERS)
      })
    }

    /** A field's hint can only be measured by itself. */
    function isTooLong(field: HTMLInputElement): boolean {
      const { font, paddingLeft, paddingRight } = getComputedStyle(field)
      const pen = Object.assign(new OffscreenCanvas(1, 1).getContext('2d')!, { font })
      const room = field.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight)
      return pen.measureText(field.placeholder).width > room + 1
    }

    const isShown = (element: Element) =>
      !element.closest('.ov-card-sheet') && element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    const shown: ShownText[] = []
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node.textContent!.trim()
      const verdict = text && isShown(node.parentElement!) ? judge(node) : undefined
      if (verdict) shown.push({ text, ...verdict })
    }
    for (const element of document.querySelectorAll(NAMES.map((name) => `[${name}]`).join())) {
      if (isShown(element)) shown.push(...NAMES.map((name) => ({ text: element.getAttribute(name)?.trim() ?? '' })))
    }
    for (const field of document.querySelectorAll<HTMLInputElement>('input:placeholder-shown')) {
      if (isShown(field)) shown.push({ text: field.placeholder, isCut: isTooLong(field) })
    }
    return shown.filter(({ text }) => text)
  })
}
