import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { prepareElement } from './prepareElement.ts'
import type { ParsedTheme, PreparedElement, ThemeRecord, ThemeTemplate } from './theme.ts'

/** Fails for a record whose content holds no templates. */
export function parseTheme({ id = '', name = '', content }: ThemeRecord): ParsedTheme {
  const templates = mapValues(readTemplates(content), (template) => ({
    ...template,
    elements: mapValues(template.elements ?? {}, (element) => prepareElement(element)),
  }))
  return { id, name, templates }
}

/** The templates by name, from any of the forms in which a theme's content is stored. */
export function readTemplates(content: unknown): Record<string, ThemeTemplate> {
  const value: unknown = typeof content === 'string' ? JSON.parse(content) : content
  if (!isPlainObject(value)) throw new TypeError('A theme holds its templates by name')
  if ('content' in value) return readTemplates(value.content)
  if (!Object.values(value).every(isPlainObject)) throw new TypeError('A template of the theme is no record')
  return value as Record<string, ThemeTemplate>
}

/** The theme's templates as they are stored, without the texts that were made from them. */
export function storedTemplates({ templates }: ParsedTheme): Record<string, ThemeTemplate> {
  return mapValues(templates, (template) => ({
    ...template,
    elements: mapValues(template.elements ?? {}, ({ _placeholder, fontStyles: _, content: __, ...element }) => ({
      ...element,
      placeholder: _placeholder,
    })),
  }))
}

export function getTemplateFromTheme(theme: ParsedTheme, name: string): ThemeTemplate<PreparedElement> {
  return Object.hasOwn(theme.templates, name) ? theme.templates[name]! : {}
}

export function getElementFromTemplate(
  { elements = {} }: ThemeTemplate<PreparedElement>,
  name: string,
): Partial<PreparedElement> {
  return Object.hasOwn(elements, name) ? elements[name]! : {}
}

function mapValues<From, To>(record: Record<string, From>, map: (value: From) => To): Record<string, To> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, map(value)]))
}
