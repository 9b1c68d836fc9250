/** The file address of a path, also where Node.js isn't there to tell it. */
export function fileAddress(path: string): string {
  const isWindowsPath = /^[a-z]:[\\/]/i.test(path)
  const address = encodeURI(isWindowsPath ? `/${path.replaceAll('\\', '/')}` : path)
  return `file://${address.replaceAll('?', '%3F').replaceAll('#', '%23')}`
}
