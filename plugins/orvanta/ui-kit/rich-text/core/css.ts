/** CSS values by property name. */
export type Css = Record<string, string>

const DECLARATION = /([\w-]+)\s*:((?:"[^"]*"|'[^']*'|[^;])*)/g

/** What could end the declaration or fetch something. */
const UNSAFE = /[;{}<>\\]|\/\*|(?:url|expression|image|image-set)\s*\(/i

/** The wanted declarations of an element's style attribute, spelled as they stand there. */
export function readCss(element: Element, properties: readonly string[]): Css {
  const css: Css = {}
  for (const [, name = '', text = ''] of (element.getAttribute('style') ?? '').matchAll(DECLARATION)) {
    const property = name.toLowerCase()
    const value = text.replace(/!\s*important/i, '').trim()
    if (value && properties.includes(property) && !UNSAFE.test(value)) css[property] = value
  }
  return css
}

/** The text of a style attribute. */
export function writeCss(css: Css, properties: readonly string[] = Object.keys(css)): string {
  return properties
    .filter((property) => css[property] && !UNSAFE.test(css[property]))
    .map((property) => `${property}: ${withUnit(property, String(css[property]))}`)
    .join('; ')
}

/** A bare number means pixels; for a line height it is a factor. */
export function withUnit(property: string, value: string): string {
  return property !== 'line-height' && value !== '0' && /^\d+(\.\d+)?$/.test(value) ? `${value}px` : value
}
