/** Those that editors and word processors offer. */
const USUAL = `open sans, arial, helvetica, century gothic, comic sans ms, courier new, courier, georgia, lucida sans,
  lucida sans unicode, lucida grande, tahoma, geneva, times new roman, times, trebuchet ms, verdana, calibri, cambria,
  serif, sans-serif, monospace, cursive, fantasy, system-ui, inherit, initial, unset`

/**
 * Further names that a page looks up while it is open. Hardly anybody's lessons have as many, and a browser forgets what it has
 * found of more than 150, and then looks them up again for each text. Each counts once for every weight and slant.
 */
const MOST_OTHERS = 40
/** Each is looked up for every size of the letters. */
const MOST_IN_LIST = 12

/** A browser looks for the letters that a font lacks anew in each language. */
const MOST_LANGUAGES = 20

const PROPERTIES = ['font-family', '--ov-marker-font-family']

const known = new Set(USUAL.split(/,\s+/))
let others = 0
const languages = new Set<string>()

/**
 * A browser takes a millisecond to find out that it lacks a font, so thousands of made-up names would hold a page up. Past
 * the most, a text has the letters of its place. It looks each font up again for every weight, and nearly all have two.
 */
export function boundFonts(text: Element): void {
  for (const element of text.querySelectorAll<HTMLElement>('[style*="font-family" i]')) boundFontsOf(element)
  for (const { style } of text.querySelectorAll<HTMLElement>('[style*="font-weight" i]')) {
    const weight = usualWeight(style.fontWeight)
    if (weight !== style.fontWeight) style.fontWeight = weight
  }
  for (const element of text.querySelectorAll<HTMLElement>('[lang]')) {
    if (languages.size < MOST_LANGUAGES) languages.add(element.lang)
    if (!languages.has(element.lang)) element.removeAttribute('lang')
  }
}

/** The same for the font names of the element alone. */
function boundFontsOf({ style }: HTMLElement): void {
  for (const property of PROPERTIES) if (!mayLookUp(style.getPropertyValue(property))) style.removeProperty(property)
}

/** The one of the two weights that a browser takes for any other one. */
function usualWeight(weight: string): string {
  if (weight === 'bolder') return 'bold'
  if (weight === 'lighter') return 'normal'
  if (!/\d/.test(weight) || weight === '400' || weight === '700') return weight
  return Number(weight) > 500 ? '700' : '400'
}

/** Whether a page may show the fonts of a style's value. */
export function mayLookUp(fonts: string): boolean {
  const names = fonts.match(/"[^"]*"|'[^']*'|[^\s,"'][^,"']*/g) ?? []
  if (names.length > MOST_IN_LIST) return false
  const unknown = new Set(names.map(plainName).filter((name) => !known.has(name)))
  if (others + unknown.size > MOST_OTHERS) return false
  others += unknown.size
  for (const name of unknown) known.add(name)
  return true
}

const plainName = (name: string): string => name.replace(/["']/g, '').trim().toLowerCase()
