import { keepSigns } from '../richText/keepSigns.ts'

/** An element holding the HTML, in a document of its own where no script, image or event handler runs. */
export function parseHtml(html: string): Element {
  const holder = document.implementation.createHTMLDocument('').createElement('div')
  holder.innerHTML = keepSigns(html)
  return holder
}
