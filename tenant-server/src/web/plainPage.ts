/** A page of text outside the web application. Both are HTML. */
export function plainPage(title: string, body: string): string {
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title}</title>
    <style>body { max-width: 36em; margin: 3em auto; padding: 0 1.5em; font: 1.0625em/1.5 system-ui, sans-serif }</style>
  </head>
  <body>
    <h1>${title}</h1>
    ${body}
    <p><a href="/">Orvanta</a></p>
  </body>
</html>
`
}
