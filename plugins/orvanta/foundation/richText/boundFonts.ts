/** Fonts that a page begins to use within a period. A lesson of a hundred slides from elsewhere has fewer. */
const MOST_NEW = 200
const PERIOD = 10_000

/** What the page's texts have said of their fonts so far, as it stands in their styles. */
const known = new Set<string>()
let since = 0
let added = 0

/**
 * A browser looks up each font by its name, size and weight, for some milliseconds each, and keeps what it has found. Where
 * texts ask for more than anybody reads, the further ones have the letters of their place, until they are shown again later.
 */
export function boundFonts(text: Element): void {
  for (const element of text.querySelectorAll('[style]')) {
    const style = element.getAttribute('style')!
    const bounded = boundStyle(style)
    if (bounded !== style) element.setAttribute('style', bounded)
  }
}

/** The same for one style attribute. */
export function boundStyle(style: string): string {
  const fonts = style.match(/font-[^;]*/gi)?.join(';')
  if (!fonts || isTaken(fonts)) return style
  const others = style.split(';').filter((declaration) => !/font-/i.test(declaration))
  return others.join(';')
}

function isTaken(fonts: string): boolean {
  if (known.has(fonts)) return true
  if (Date.now() - since > PERIOD) {
    since = Date.now()
    added = 0
  }
  const count = fonts.split(',').length
  if (added + count > MOST_NEW) return false
  added += count
  known.add(fonts)
  return true
}
