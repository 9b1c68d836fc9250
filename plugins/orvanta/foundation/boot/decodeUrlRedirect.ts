import { DesktopBridge } from '../hosts/DesktopBridge.ts'

/** Links that were escaped on their way, in mails for example, load the page once more on the plain address. */
export function decodeUrlRedirect(): boolean {
  const decoded = DesktopBridge.isEmbeddedInsideDesktop() ? undefined : findPlainAddress(location.href)
  if (decoded === undefined) return false
  history.replaceState(null, '', decoded)
  location.reload()
  return true
}

/** The address with all escapes undone, as the browser would write it. Nothing: it is plain already, or has to stay. */
export function findPlainAddress(address: string): string | undefined {
  // The storefront escapes the text of its search on purpose. A link that was escaped on its way has no plain brace.
  if (address.includes('nodecode') || address.includes('/marketplace/filter={')) return undefined
  try {
    let text = address
    while (text.includes('%')) text = decodeURIComponent(text)
    const { href, origin } = new URL(text)
    return href !== address && origin === new URL(address).origin ? href : undefined
  } catch {
    // A "%" that begins no escape belongs to the text.
    return undefined
  }
}
