/** Elements that are drawn once, and take no longer than their size. */
const SHAPES =
  /^(?:svg|g|defs|symbol|title|desc|metadata|path|rect|circle|ellipse|line|polyline|polygon|text|tspan|linearGradient|radialGradient|stop)$/
/** What repeats, blurs or moves, what other texts could bring in, and words that only a browser would read as one of these. */
const COSTLY =
  /<!(?!--)|<\?(?!xml )|dash|filter|mask|clip|marker|blend|shadow|animation|url\(\s*['"]?[^#'"\s]|&#|\\|[^\P{Cc}\s]/iu
const LONGEST = 50_000
const MOST_SHAPES = 1000
/** Each may be a picture of its own before it is laid on the others. */
const MOST_LAYERS = 20

/** Whether any browser draws this SVG text at once. A short one can ask for a hundred million circles. */
export function isSimpleSvg(text: string): boolean {
  if (text.length > LONGEST) return false
  const bare = text.replace(/<!--[\s\S]*?-->/g, '')
  const tags = bare.match(/<[^/?!][^\s/>]*/g) ?? []
  const layers = bare.match(/(?:^|[^-])opacity/gi) ?? []
  if (tags.length > MOST_SHAPES || layers.length > MOST_LAYERS || COSTLY.test(bare)) return false
  return tags.every((tag) => SHAPES.test(tag.slice(1)))
}

/** The same for the picture that a `data:` address holds. */
export function isSimpleSvgData(address: string): boolean {
  // Browsers pass over these.
  const [, base64, data = ''] =
    /^data:image\/svg\+xml(?:;charset=utf-8)?(;base64)?,(.*)$/is.exec(address.replace(/[\t\r\n]/g, '')) ?? []
  if (!data) return false
  try {
    const text = decodeURIComponent(data)
    return isSimpleSvg(base64 ? atob(text) : text)
  } catch {
    return false
  }
}
