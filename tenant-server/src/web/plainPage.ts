import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { findLocale, translateInto } from '#strings/loadLocaleBundles.ts'

/** In the application's colours and sizes, whose own styles such a page does without. */
const STYLES = `
      body { max-width: 36em; margin: 3em auto; padding: 0 1.5em; font: 1.0625em/1.5 system-ui, sans-serif; color: #1c1a24 }
      h1 { font-size: 1.6em; line-height: 1.25 }
      a { color: #6b568e }
      input, button { box-sizing: border-box; min-height: 44px; margin-top: 0.3em; padding: 0 0.9em; border-radius: 8px; font: inherit }
      input { width: 100%; margin-bottom: 1em; border: 1px solid #6c6a76 }
      button { border: 0; background: #6b568e; color: #fff }
    `

/** A page of text outside the web application. All but the language is HTML. */
export function plainPage(title: string, body: string, language = '', foot = '<a href="/">Orvanta</a>'): string {
  const locale = findLocale(language) ?? 'en'
  return `<!doctype html>
<html lang="${locale}" dir="${locale === 'ar' ? 'rtl' : 'ltr'}">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title}</title>
    <style>${STYLES}</style>
  </head>
  <body>
    <h1>${title}</h1>
    ${body}
    <p>${foot}</p>
  </body>
</html>
`
}

/** A page's texts in a language, as HTML. */
export async function htmlWords<Key extends string>(language: string | undefined, english: Record<Key, string>) {
  const words = Object.entries<string>(await translateInto(language, english))
  return Object.fromEntries(words.map(([key, text]) => [key, escapeHtml(text)])) as Record<Key, string>
}
