import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { findLocale, translateInto } from '#strings/loadLocaleBundles.ts'

/** What the school has drawn of a page stands there until the application itself shows anything in its place. */
export function drawnPage(language: string | undefined, html: string, isHidden = false): string {
  const locale = findLocale(language ?? '') ?? 'en'
  return `<div class="ov-drawn" lang="${locale}" dir="${locale === 'ar' ? 'rtl' : 'ltr'}"${isHidden ? ' hidden' : ''}>${html}</div>
<script>(${giveWay})(document.currentScript.previousElementSibling)</script>`
}

/** Some of an area's texts as HTML; `path` leads to them and ends in a dot. */
export async function drawnWords<Texts extends Record<string, string>>(
  language: string | undefined,
  english: Texts,
  path: string,
): Promise<Texts> {
  const words = Object.entries<string>(await translateInto(language, english, path))
  return Object.fromEntries(words.map(([key, text]) => [key, escapeHtml(text)])) as Texts
}

/** Runs in the page, where nothing else of this file is. */
function giveWay(drawn: Element): void {
  let pressed: string | undefined
  // A link only works with the application, which then hears the press.
  drawn.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('a')) drawn.setAttribute('aria-busy', 'true')
    pressed = (target as Element).closest('[data-press]')?.getAttribute('data-press') ?? undefined
  })
  const watch = new MutationObserver(() => {
    const root = document.getElementById('root')
    if (!root?.firstElementChild || root.querySelector('.main-loading-ajax')) return
    watch.disconnect()
    const focused = drawn.contains(document.activeElement) && document.activeElement?.getAttribute('href')
    drawn.remove()
    if (focused) root.querySelector<HTMLElement>(`a[href="${focused}"]`)?.focus()
    if (pressed) root.querySelector<HTMLElement>(pressed)?.click()
  })
  watch.observe(document, { childList: true, subtree: true })
}
