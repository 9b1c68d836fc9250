import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { OLDEST } from './browsers.mjs'
import { root } from './folders.mjs'

const FILE = 'old-browser.js'

/** Tells whoever comes with an older browser than those served, in the place of a page that wouldn't load.
 * @returns {import('vite').Plugin} */
export function oldBrowserNotice() {
  return {
    name: 'old-browser-notice',
    apply: 'build',
    transformIndexHtml() {
      // Its own text would end the script.
      const children = `(${lookAtBrowser})('${FILE}')`.replaceAll('</script', '<\\/script')
      // Before the application's scripts, which such a browser may not be able to read.
      return [{ tag: 'script', children, injectTo: 'body-prepend' }]
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: FILE, source: `(${tellOfBrowser})(${JSON.stringify(readTexts())})` })
    },
  }
}

/** The title and the description in each language. */
function readTexts() {
  const folder = join(root, 'plugins/orvanta/strings')
  /** @param {string} path */
  const read = (path) => JSON.parse(readFileSync(join(folder, path), 'utf8'))
  const { title, description } = read('en-US/core.json').oldBrowser
  const browsers = Object.entries(OLDEST).map(
    ([name, version]) => `${name[0]?.toUpperCase()}${name.slice(1)} ${version}`,
  )
  /** @type {Record<string, string[]>} */
  const texts = {}
  for (const name of ['en.json', ...readdirSync(join(folder, 'wording'))]) {
    const wording = name === 'en.json' ? {} : read(`wording/${name}`).texts
    texts[basename(name, '.json')] = [title, description].map((text) =>
      (wording[text] ?? text).replace('{0}', browsers.join(', ')),
    )
  }
  return texts
}

// These two run in the page, where nothing else of this file is, and are written for the browsers of 2017.

/** Of all that the pages need, `:has()` came last to every browser.
 * @param {string} file */
function lookAtBrowser(file) {
  const isServed = 'CSS' in window && CSS.supports('selector(:has(a))')
  if (!isServed) document.write(`<script src="${file}"></script>`)
}

/** @param {Record<string, string[]>} texts */
function tellOfBrowser(texts) {
  const { language } = navigator
  const known = texts[language] || texts[language.replace(/-.*/, '')] || texts.en || []
  document.body.innerHTML =
    '<div class="empty-state ov-load-failure" role="alert" dir="auto"><span class="p-icon-warning"></span><h1></h1><p></p></div>'
  document.querySelectorAll('h1, p').forEach((element, index) => {
    element.textContent = known[index] || ''
  })
  // The rest of the page would only fail.
  window.stop()
}
