import { ensureSignedIn } from './ensureSignedIn.ts'

/** Has the browser save a file of the school's. Whose sign-in has ended signs in first: the refusal would be saved as the file. */
export async function download(address: string): Promise<void> {
  if (await ensureSignedIn()) saveFile(address)
}

/** The browser fetches it by itself, so that a large film never lies in the page's memory. */
export function saveFile(address: string, name = ''): void {
  Object.assign(document.createElement('a'), { href: address, download: name }).click()
}
