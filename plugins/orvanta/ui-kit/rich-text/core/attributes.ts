export type Attributes = Record<string, string | number | true | null | undefined>

/** The named attributes that the element has, and all of its `data-` attributes. */
export function readAttributes(element: Element, names: readonly string[]): Record<string, string> {
  const isKept = (name: string) => names.includes(name) || (/^data-[a-z0-9-]+$/.test(name) && name !== 'data-pm-slice')
  return Object.fromEntries(
    [...element.attributes].filter(({ name }) => isKept(name)).map(({ name, value }) => [name, value]),
  )
}

/** Each with a blank before it. `true` writes the name alone. */
export function writeAttributes(attributes: Attributes): string {
  return Object.entries(attributes)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([name, value]) => (value === true ? ` ${name}` : ` ${name}="${escapeValue(String(value))}"`))
    .join('')
}

const NAMES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** By name, as browsers and the server's cleaner write them: a text then comes back as it was stored. */
export const escapeText = (text: string): string => text.replace(/[&<>]/g, (sign) => NAMES[sign]!)

export const escapeValue = (text: string): string => text.replace(/[&<>"]/g, (sign) => NAMES[sign]!)
