export type Text = string | string[]
export interface TextTree {
  [key: string]: Text | TextTree
}

/** A locale's translations: one for each English wording, and exceptions by dotted path. */
export interface Wording {
  texts: Record<string, string>
  keys: Record<string, Text>
}

/** The translated part of a tree of English texts; what has no translation is left out. */
export function translate(
  tree: TextTree,
  wording: Wording,
  isTranslated: (path: string) => boolean = () => true,
  parent = '',
): TextTree {
  const translated: TextTree = {}
  for (const [key, value] of Object.entries(tree)) {
    const path = parent + key
    if (!isTranslated(path)) continue
    const found = isText(value)
      ? (wording.keys[path] ?? translateText(value, wording))
      : translate(value, wording, isTranslated, `${path}.`)
    if (found !== undefined && (isText(found) || Object.keys(found).length > 0)) translated[key] = found
  }
  return translated
}

export function isText(value: Text | TextTree): value is Text {
  return typeof value === 'string' || Array.isArray(value)
}

/** A list is translated whole or not at all. */
function translateText(text: Text, { texts }: Wording): Text | undefined {
  if (typeof text === 'string') return texts[text]
  const items = text.flatMap((item) => texts[item] ?? [])
  return items.length === text.length ? items : undefined
}
