import type { BrowserContext } from 'playwright-core'

/** Answers in the place of Google's sign-in page, where Noor then goes on; the school's stand-in provider knows her. */
export function standInForGoogle(context: BrowserContext): Promise<unknown> {
  return context.route('https://accounts.google.com/**', (route) => {
    const asked = new URL(route.request().url()).searchParams
    const answer = new URLSearchParams({ code: 'code-of-noor', state: asked.get('state') ?? '' })
    const body = `<a href="${asked.get('redirect_uri')}?${answer.toString().replace('&', '&amp;')}">Continue as Noor</a>`
    return route.fulfill({ contentType: 'text/html', body })
  })
}
