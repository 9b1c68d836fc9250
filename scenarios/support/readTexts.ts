import type { Page } from 'playwright-core'
import { atRest } from './atRest.ts'

export interface ShownText {
  text: string
  /** Part of it is hidden, or stands outside its control. */
  isCut: boolean
}

/** The texts that a page shows, but for those on cards and in games, which are their authors'. */
export async function readTexts(page: Page): Promise<ShownText[]> {
  await atRest(page)
  await page.evaluate(() => document.fonts.ready)
  return page.evaluate(() => {
    const CONTROLS = 'button, .button, label, th, [role=tab], [role=menuitem], [role=treeitem]'
    const hides = (element: Element) => ['hidden', 'clip'].includes(getComputedStyle(element).overflowX)
    const scrolls = (element: Element) => ['auto', 'scroll'].includes(getComputedStyle(element).overflowX)

    /** Nothing for a text that only screen readers get, or that lies in a part which is out of view. */
    function judge(node: Node): boolean | undefined {
      const range = new Range()
      range.selectNodeContents(node)
      const { left, right, width } = range.getBoundingClientRect()
      const control = node.parentElement!.closest(CONTROLS)
      let isCut = false
      for (let frame = node.parentElement; frame && !scrolls(frame); frame = frame.parentElement) {
        if (frame !== control && !hides(frame)) continue
        const box = frame.getBoundingClientRect()
        if (box.width <= 1 || left >= box.right || right <= box.left) return undefined
        isCut ||= left < box.left - 1 || right > box.right + 1
      }
      return width > 0 ? isCut : undefined
    }

    const shown = []
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node.textContent!.trim()
      const element = node.parentElement!
      if (!text || element.closest('.ov-card-sheet')) continue
      const isCut = element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
        ? judge(node)
        : undefined
      if (isCut !== undefined) shown.push({ text, isCut })
    }
    return shown
  })
}
