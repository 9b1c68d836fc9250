/** Links lead to web pages and mail addresses, nowhere else. */
export function isLinkAddress(address: string): boolean {
  return /^(?:https?:\/\/|mailto:)\S/i.test(address.trim())
}

/** Pictures and sounds come from the school, the web, an offline lesson's folder or the text itself. */
export function isMediaAddress(address: string): boolean {
  // Browsers pass over blanks and control characters in a scheme.
  const bare = address.replace(/[\s\p{Cc}]/gu, '')
  return bare !== '' && !/^(?:javascript:|vbscript:|data:(?!image\/|audio\/))/i.test(bare)
}
