/** Elements that are drawn once, and take no longer than their size. */
const SHAPES =
  /^(?:svg|g|defs|symbol|title|desc|metadata|path|rect|circle|ellipse|line|polyline|polygon|text|tspan|linearGradient|radialGradient|stop)$/
/** What repeats, blurs or moves, what other texts could bring in, and words that only a browser would read as one of these. */
const COSTLY =
  /<!(?!--)|<\?(?!xml )|dash|filter|mask|clip|marker|blend|shadow|animation|url\(\s*['"]?[^#'"\s]|&#|\\|[^\P{Cc}\s]/iu
const LONGEST = 50_000
/** Bytes. No simple drawing is longer, whatever its letters. */
const HEAD = 256 * 1024
const MOST_SHAPES = 1000
/** Each may be a picture of its own before it is laid on the others. */
const MOST_LAYERS = 20

/** Whether any browser draws this SVG file at once. A short one can ask for a hundred million circles. */
export function isSimpleDrawing(read: (at: number, length: number) => Buffer): boolean {
  const text = read(0, HEAD).toString()
  if (text.length > LONGEST) return false
  const bare = text.replace(/<!--[\s\S]*?-->/g, '')
  const tags = bare.match(/<[^/?!][^\s/>]*/g) ?? []
  const layers = bare.match(/(?<!-)opacity/gi) ?? []
  if (tags.length > MOST_SHAPES || layers.length > MOST_LAYERS || COSTLY.test(bare)) return false
  return tags.every((tag) => SHAPES.test(tag.slice(1)))
}
