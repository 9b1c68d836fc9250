/** The file address of a path, also where Node.js isn't there to tell it. */
export function fileAddress(path: string): string {
  const [start] = /^(?:[a-z]:[\\/]|\\\\)/i.exec(path) ?? []
  // Schools often keep the documents on another computer, whose name the address begins with.
  const place = start === '\\\\' ? path.slice(2) : start ? `/${path}` : path
  const address = encodeURI(start ? place.replaceAll('\\', '/') : place)
  return `file://${address.replaceAll('?', '%3F').replaceAll('#', '%23')}`
}
