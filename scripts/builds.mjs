import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { buildTargets, HAS_LOOKBEHIND, OLDEST } from './browsers.mjs'
import { clipLooks } from './clip-looks.mjs'
import { buildFolder, root } from './folders.mjs'
import { hoverLooks } from './hover-looks.mjs'
import { localeFiles } from './locale-files.mjs'
import { oldBrowserNotice } from './old-browser-notice.mjs'
import {
  findJoinChunks,
  findLanguageChunks,
  findStartChunks,
  isFontOf,
  startFont,
  startGroups,
} from './start-files.mjs'
import { widthLooks } from './width-looks.mjs'

/** @typedef {import('vite').InlineConfig} InlineConfig */

const webAppTag = '6.0.0-38'

/** The web application; relative addresses let it load from the school's server and from files alike.
 * @returns {InlineConfig} */
export function webApp() {
  return {
    configFile: false,
    root: join(root, 'plugins/orvanta'),
    base: './',
    plugins: [
      hoverLooks(),
      describeBuild(),
      preloadStart(),
      retryStart(),
      fetchPieces(),
      oldBrowserNotice(),
      refuseLookbehind(),
    ],
    css: { postcss: { plugins: [clipLooks, widthLooks] } },
    build: {
      outDir: join(buildFolder, 'plugins/orvanta'),
      emptyOutDir: true,
      target: buildTargets,
      // A font is fetched when its letters are met: written into a style sheet, everybody would wait for it.
      assetsInlineLimit: (file) => (/\.woff2?$/.test(file) ? false : undefined),
      rolldownOptions: { output: { codeSplitting: { groups: startGroups } } },
    },
  }
}

/** Tells in the page which build it is, and shows a search engine whose site it is where a deployment wants that.
 * @returns {import('vite').Plugin} */
function describeBuild() {
  const token = process.env.SITE_VERIFICATION
  return {
    name: 'describe-build',
    transformIndexHtml: (html) => ({
      html: html.replace('%BUILD%', `${webAppTag} built ${new Date().toUTCString()}`),
      tags: token ? [{ tag: 'meta', attrs: { name: 'google-site-verification', content: token } }] : [],
    }),
  }
}

/** Has the browser fetch what the boot will ask for next while it still reads the first script.
 * @returns {import('vite').Plugin} */
function preloadStart() {
  return {
    name: 'preload-start',
    transformIndexHtml: {
      order: 'post',
      handler: (html, { bundle = {} }) => {
        const output = Object.values(bundle)
        /** @param {import('vite').Rolldown.OutputChunk} chunk */
        const preloadsOf = (chunk) => linksOf(chunk, { rel: 'preload', as: 'style' })
        const joining = JSON.stringify(findJoinChunks(output).flatMap(preloadsOf))
        /** @param {(name: string) => boolean} isWanted */
        const fontLinks = (isWanted) =>
          Object.keys(bundle)
            .filter(isWanted)
            .map((name) => ({ rel: 'preload', as: 'font', type: 'font/woff2', href: `./${name}` }))
        const languages = JSON.stringify(
          findLanguageChunks(output).map(([language, chunk]) => {
            // The code is still what the page waits for.
            const fonts = fontLinks((name) => isFontOf(name, language))
            return [language, [...preloadsOf(chunk), ...fonts.map((link) => ({ ...link, fetchPriority: 'low' }))]]
          }),
        )
        return {
          // After a style sheet it would wait for that.
          html: html.replace(
            '</title>',
            (end) => `${end}<script data-early>(${preloadForVisit})(${joining}, new Map(${languages}))</script>`,
          ),
          tags: [
            // Their looks are read together with the entry's, and not once more before the page is drawn.
            ...findStartChunks(output)
              .flatMap((chunk) => linksOf(chunk, { rel: 'stylesheet' }))
              .map(toTag),
            ...fontLinks((name) => startFont.test(name)).map(toTag),
          ],
        }
      },
    },
  }
}

/** Loads the page again when its first scripts or looks were lost on their way: without them nothing could say so.
 * @returns {import('vite').Plugin} */
function retryStart() {
  return {
    name: 'retry-start',
    apply: 'build',
    transformIndexHtml: () => [{ tag: 'script', children: `(${watchStart})()`, injectTo: 'head-prepend' }],
  }
}

/** Runs in the page. The browser's own page for a lost network would say less than ours, so the school must answer first. */
function watchStart() {
  const ask = () =>
    fetch(location.pathname, { cache: 'no-store' }).then(({ ok }) => (ok ? location.reload() : wait()), wait)
  const wait = () => setTimeout(ask, 3000)
  const handleError = (/** @type {Event} */ { target }) => {
    if (!(target instanceof Element) || !target.matches('script[type=module], link[rel=stylesheet]')) return
    removeEventListener('error', handleError, true)
    if (!document.querySelector('#root > *')) wait()
  }
  addEventListener('error', handleError, true)
}

/** The links' attributes for a piece of code, which is preloaded, and for each of its style sheets.
 * @param {import('vite').Rolldown.OutputChunk} chunk @param {Record<string, string>} looks
 * @returns {Record<string, string>[]} */
const linksOf = ({ fileName, viteMetadata }, looks) => [
  { rel: 'modulepreload', href: `./${fileName}` },
  ...Array.from(viteMetadata?.importedCss ?? [], (name) => ({ ...looks, href: `./${name}` })),
]

/** @param {Record<string, string>} attrs @returns {import('vite').HtmlTagDescriptor} */
const toTag = (attrs) => ({ tag: 'link', injectTo: 'head', attrs: { ...attrs, crossorigin: true } })

/** Runs in the page, as only that knows what stands after the "#" and which language its browser speaks.
 * @param {Record<string, string>[]} joining
 * @param {Map<string, Record<string, string>[]>} languages */
function preloadForVisit(joining, languages) {
  const language = /[?&]lang=([^&]*)/.exec(location.search || location.hash)?.[1] ?? navigator.language
  const texts = languages.get(language) ?? languages.get(language.replace(/-.*/, '')) ?? []
  for (const link of /^#!\/roster/.test(location.hash) ? texts.concat(joining) : texts) {
    document.head.append(Object.assign(document.createElement('link'), { ...link, crossOrigin: '' }))
  }
}

/** Has every piece of code that was lost on its way asked for again, whatever the page needs it for. Those that are fetched
 * ahead wait behind all that is asked for meanwhile.
 * @returns {import('vite').Plugin} */
function fetchPieces() {
  const loader = 'export const __vitePreload = '
  const link = 'link.crossOrigin = "";'
  const untilLoaded = JSON.stringify(join(root, 'plugins/orvanta/foundation/routing/untilLoaded.ts'))
  return {
    name: 'fetch-pieces',
    apply: 'build',
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler(code) {
        if (!code.includes(loader) || !code.includes(link))
          this.error('The bundler fetches pieces of code in another way now.')
        const behind = `${link} if (document.documentElement.dataset.ahead) link.fetchPriority = "low";`
        return `import { untilLoaded } from ${untilLoaded}
${code.replace(loader, 'const fetchPiece = ').replace(link, behind)}
export const __vitePreload = (...piece) => untilLoaded(() => fetchPiece(...piece))`
      },
    },
  }
}

/** Fails for a library with what a tool can't lower for the oldest browsers.
 * @returns {import('vite').Plugin} */
function refuseLookbehind() {
  return {
    name: 'refuse-lookbehind',
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk' || !HAS_LOOKBEHIND.test(file.code)) continue
        this.error(
          `Safari ${OLDEST.safari} can't read the lookbehind in ${file.fileName}, of ${file.moduleIds.join(', ')}`,
        )
      }
    },
  }
}

/** The UI kit's gallery, for development and scenarios only.
 * @param {string} [folder] where it stands in the build
 * @returns {InlineConfig} */
export function gallery(folder = 'gallery') {
  return {
    configFile: false,
    root: join(root, 'plugins/orvanta/ui-kit/gallery'),
    base: './',
    plugins: [hoverLooks()],
    build: { outDir: join(buildFolder, folder), emptyOutDir: true, target: 'es2022' },
  }
}

/** The shell's own pages: each folder of `renderer-process/windows` with a page named after it.
 * @returns {InlineConfig} */
export function shellPages() {
  const folder = join(root, 'renderer-process')
  const windows = join(folder, 'windows')
  const pages = readdirSync(windows)
    .map((name) => join(windows, name, `${name}.html`))
    .filter((page) => existsSync(page))
  return {
    configFile: false,
    root: folder,
    base: './',
    plugins: [hoverLooks(), pdfFiles()],
    build: {
      outDir: join(buildFolder, 'renderer-process'),
      emptyOutDir: true,
      target: 'es2022',
      modulePreload: { polyfill: false },
      rollupOptions: {
        input: pages,
        // One file is read sooner than the thirty small ones of which a page would consist. It connects to the host, which the
        // recorder's page doesn't have, so what that uses stays out.
        output: {
          codeSplitting: {
            groups: [{ name: 'common', tags: ['$initial'], test: /(?<!toBase64)\.[jt]sx?$/, minShareCount: 2 }],
          },
        },
      },
    },
  }
}

/** The PDF library, and what it fetches for documents with rare fonts, pictures and colours.
 * @returns {import('vite').Plugin} */
function pdfFiles() {
  const library = join(root, 'node_modules/pdfjs-dist')
  return {
    name: 'pdf-files',
    generateBundle() {
      for (const name of ['pdf.min.mjs', 'pdf.worker.min.mjs']) {
        this.emitFile({ type: 'asset', fileName: `pdf/${name}`, source: readFileSync(join(library, 'build', name)) })
      }
      for (const folder of ['cmaps', 'standard_fonts', 'wasm', 'iccs']) {
        for (const name of readdirSync(join(library, folder))) {
          const source = readFileSync(join(library, folder, name))
          this.emitFile({ type: 'asset', fileName: `pdf/${folder}/${name}`, source })
        }
      }
    },
  }
}

/** The programs that Node.js runs: the shell's main process and the school's back-end.
 * @returns {InlineConfig} */
export function programs() {
  return {
    configFile: false,
    root,
    plugins: [localeFiles(), assetFiles()],
    build: {
      ssr: true,
      outDir: buildFolder,
      emptyOutDir: false,
      target: 'node20',
      sourcemap: true,
      rollupOptions: {
        // It isn't installed everywhere.
        external: ['koffi'],
        input: {
          'main-process/main': 'main-process/main.ts',
          'main-process/recognitionWorker': 'main-process/services/recognition/recognitionWorker.ts',
          'tenant-server/main': 'tenant-server/src/main.ts',
          'tenant-server/worker': 'tenant-server/src/work/worker.ts',
        },
        output: { entryFileNames: '[name].js', chunkFileNames: 'shared/[name]-[hash].js' },
      },
    },
  }
}

/** Pictures that the shell's pages load by their place beside the application.
 * @returns {import('vite').Plugin} */
function assetFiles() {
  const folder = join(root, 'assets')
  return {
    name: 'asset-files',
    generateBundle() {
      for (const name of readdirSync(folder)) {
        this.emitFile({ type: 'asset', fileName: `assets/${name}`, source: readFileSync(join(folder, name)) })
      }
    },
  }
}

/** The scripts that run before a page's own ones, each in a file of its own.
 * @returns {InlineConfig[]} */
export function bridges() {
  const folder = join(root, 'renderer-process/bridges')
  if (!existsSync(folder)) return []
  return readdirSync(folder)
    .filter((name) => name.endsWith('.bridge.ts'))
    .map((name) => ({
      configFile: false,
      root,
      build: {
        outDir: join(buildFolder, 'bridges'),
        emptyOutDir: false,
        target: 'es2022',
        // Looks belong to the page. A script that brought some would need a document, which isn't there yet.
        cssCodeSplit: false,
        rollupOptions: {
          input: join(folder, name),
          output: { format: 'iife', entryFileNames: `${basename(name, '.bridge.ts')}.js` },
        },
      },
    }))
}
