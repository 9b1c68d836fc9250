const DAY = 24 * 60 * 60

/** Cookies that pages keep for themselves on this computer. */
export function readCookie(name: string): string | undefined {
  // The shell's offline pages keep cookies of their own, which stand side by side without a blank.
  const pair = document.cookie.split(/; ?/).find((entry) => entry.startsWith(`${name}=`))
  if (!pair) return undefined
  const value = pair.slice(name.length + 1)
  try {
    return decodeURIComponent(value)
  } catch {
    return value
  }
}

/** Without `days` it lasts until the browser is closed. */
export function writeCookie(name: string, value: string, days?: number): void {
  const life = days === undefined ? '' : ` Max-Age=${days * DAY};`
  // biome-ignore lint/suspicious/noDocumentCookie: the newer store is missing in the shell's and the add-in's older views
  document.cookie = `${name}=${encodeURIComponent(value)}; Path=/;${life} SameSite=Lax`
}

export function removeCookie(name: string): void {
  writeCookie(name, '', 0)
}
