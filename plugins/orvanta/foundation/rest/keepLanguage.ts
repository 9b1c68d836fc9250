type Place = Pick<Location, 'search' | 'hash'>

/** The language that an address asks for, still escaped. Its query counts; only an address without one is searched after the "#". */
export function readAskedLanguage({ search, hash }: Place = location): string | undefined {
  return /[?&]lang=([^&]*)/.exec(search || hash)?.[1]
}

/** Another address of the application, with the language that the address of this page asks for. */
export function keepLanguage(address: string, page?: Place): string {
  const asked = readAskedLanguage(page)
  return asked === undefined ? address : `${address}?lang=${asked}`
}
