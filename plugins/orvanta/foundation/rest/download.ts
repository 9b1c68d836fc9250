import { ensureSignedIn } from './ensureSignedIn.ts'

/**
 * Has the browser save a file. For one of the school's, whose sign-in has ended signs in first: the refusal would be saved
 * as the file. What lies elsewhere would open in the place of this page. It gets a window of its own, at once, or the
 * browser blocks it.
 */
export async function download(address: string): Promise<void> {
  if (new URL(address, location.href).origin !== location.origin) window.open(address, '_blank', 'noopener')
  else if (await ensureSignedIn()) saveFile(address)
}

/** Long enough for the browser to have taken the bytes. */
const BYTES_KEPT = 60_000

/** Has the browser save what this page has made or fetched. */
export function saveBytes(bytes: Blob, name: string): void {
  const address = URL.createObjectURL(bytes)
  saveFile(address, name)
  setTimeout(() => URL.revokeObjectURL(address), BYTES_KEPT)
}

/** The browser fetches it by itself, so that a large film never lies in the page's memory. */
function saveFile(address: string, name = ''): void {
  Object.assign(document.createElement('a'), { href: address, download: name }).click()
}
