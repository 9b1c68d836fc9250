/** The school's address as users type it. Students' links and mails begin with it, so that a slip shows only there. */
export function readPublicUrl(typed: string): string {
  const url = URL.parse(typed.trim())
  const isWhole = url && /^https?:$/.test(url.protocol) && url.pathname === '/' && !url.search && !url.hash
  if (!isWhole || url.username) {
    throw new Error('--public-url takes the address alone, with its https:// in front, such as https://hill.school.org')
  }
  return url.origin
}
