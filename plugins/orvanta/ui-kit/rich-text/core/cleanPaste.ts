import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { readCss, writeCss } from './css.ts'
import { prepareElement } from './prepareElement.ts'

const EMPHASIS = ['font-weight', 'font-style', 'text-decoration']

/** What a paste from another program keeps: paragraphs, lists, tables, emphasis, links and formulas. */
export function cleanPaste(html: string): string {
  // Copied in one of our editors.
  if (html.includes('data-pm-slice')) return html
  const root = parseHtml(html)
  makeLists(root)
  for (const element of root.querySelectorAll('img, audio, video, meta, link')) element.remove()
  for (const heading of root.querySelectorAll('h1, h2, h3, h4, h5, h6')) {
    const paragraph = root.ownerDocument.createElement('p')
    paragraph.appendChild(root.ownerDocument.createElement('strong')).append(...heading.childNodes)
    heading.replaceWith(paragraph)
  }
  for (const element of root.querySelectorAll('[style]')) {
    element.setAttribute('style', writeCss(readCss(element, EMPHASIS)))
  }
  return prepareElement(root).innerHTML
}

/** Some word processors write a list as paragraphs that name their level and spell out their bullet. */
function makeLists(root: Element): void {
  for (const paragraph of root.querySelectorAll('p[style*="mso-list"]')) {
    const level = Number(/level(\d)/.exec(paragraph.getAttribute('style')!)?.[1] ?? 0)
    if (level === 0) continue
    const bullet = paragraph.querySelector('[style*="mso-list"]')
    const tag = /^\s*\w+[.)]/.test(bullet?.textContent ?? '') ? 'ol' : 'ul'
    bullet?.remove()
    const newList = () => root.ownerDocument.createElement(tag)
    let list = paragraph.previousElementSibling
    if (!list?.matches(level === 1 ? tag : 'ul, ol')) {
      list = newList()
      paragraph.before(list)
    }
    for (let depth = 1; depth < level && list.lastElementChild; depth++) {
      const item: Element = list.lastElementChild
      list = item.lastElementChild?.matches('ul, ol') ? item.lastElementChild : item.appendChild(newList())
    }
    list.appendChild(root.ownerDocument.createElement('li')).append(paragraph)
  }
}
