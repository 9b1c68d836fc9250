/** Another address of the application, with the language that the address of this page asks for. */
export function keepLanguage(address: string, { search, hash }: Pick<Location, 'search' | 'hash'> = location): string {
  const [, asked] = /[?&](lang=[^&]*)/.exec(search || hash) ?? []
  return asked ? `${address}?${asked}` : address
}
