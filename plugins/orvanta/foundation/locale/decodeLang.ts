/** The text at a dotted key, or nothing when the key leads to none. */
export function decodeLang(key: string | undefined, texts: object): string | undefined {
  if (!key) return undefined
  let found: unknown = texts
  for (const segment of key.split('.')) {
    if (typeof found !== 'object' || found === null || !Object.hasOwn(found, segment)) return undefined
    found = (found as Record<string, unknown>)[segment]
  }
  return typeof found === 'string' && found !== '' ? found : undefined
}
