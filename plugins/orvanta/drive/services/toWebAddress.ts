/** What was typed as a whole http or https address; nothing when it is none. */
export function toWebAddress(typed: string): string | undefined {
  const address = withScheme(typed)
  if (/\s/.test(address) || !/^https?:\/\//i.test(address) || !URL.canParse(address)) return undefined
  // A single word is a host only where somebody has said so by writing the scheme.
  return address === typed.trim() || new URL(address).hostname.includes('.') ? address : undefined
}

/** The typed text with the scheme that it lacks. What follows a host's name is a port, not a scheme's colon. */
export function withScheme(typed: string): string {
  const text = typed.trim()
  if (text.startsWith('//')) return `https:${text}`
  return /^[a-z][a-z\d+.-]*:(?!\d+(\/|$))/i.test(text) ? text : `http://${text}`
}
