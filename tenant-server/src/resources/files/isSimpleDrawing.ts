/** Elements that are drawn once, and take no longer than their size. */
const SHAPES =
  /^(?:svg|g|defs|symbol|title|desc|metadata|path|rect|circle|ellipse|line|polyline|polygon|text|tspan|linearGradient|radialGradient|stop)$/
/** What repeats, blurs or moves, and what other texts could bring in. */
const COSTLY = /<!(?!--)|<\?(?!xml )|dash|filter|mask|clip|marker|blend|shadow|animation|url\(\s*['"]?[^#'"\s]|\0/i
const LONGEST = 200_000
const MOST_SHAPES = 1000

/** Whether any browser draws this SVG text at once. A short one can ask for a hundred million circles. */
export function isSimpleDrawing(text: string): boolean {
  if (text.length > LONGEST) return false
  const bare = text.replace(/<!--[\s\S]*?-->/g, '')
  const tags = bare.match(/<[^/?!][^\s/>]*/g) ?? []
  return tags.length <= MOST_SHAPES && !COSTLY.test(bare) && tags.every((tag) => SHAPES.test(tag.slice(1)))
}
