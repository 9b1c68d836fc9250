/** The parts of a line of small print that are there: "Year 5 · 12 students". */
export function joinMeta(...parts: (string | false | null | undefined)[]): string {
  const shown = parts.filter((part) => typeof part === 'string' && part !== '')
  if (globalThis.document?.dir !== 'rtl' || shown.length < 2) return shown.join(' · ')
  // A Latin name at the beginning would else turn the whole line round.
  return `\u200f${shown.map((part) => `\u2068${part}\u2069`).join(' · ')}`
}
