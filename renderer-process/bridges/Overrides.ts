/** Pages from files have no cookies, and must not be led away from the lesson that is open in them. */
export function Overrides(): void {
  keepCookiesInMemory(document)
  navigation.addEventListener('navigate', (event) => {
    if (event.cancelable && event.downloadRequest === null && isOtherSite(event.destination.url)) event.preventDefault()
  })
}

/** Small settings last as long as the page. What follows a value, such as a path, stays part of it. */
export function keepCookiesInMemory(page: object): void {
  const cookies = new Map<string, string>()
  Object.defineProperty(page, 'cookie', {
    configurable: true,
    get: () => Array.from(cookies, ([name, value]) => `${name}=${value}`).join(';'),
    set: (text: unknown) => {
      const [name = '', ...value] = String(text).split('=')
      cookies.set(name, value.join('='))
    },
  })
  Object.assign(page, { clearCookies: () => cookies.clear() })
}

function isOtherSite(address: string): boolean {
  const { protocol, host } = new URL(address)
  return /^https?:$/.test(protocol) && host !== location.host
}
