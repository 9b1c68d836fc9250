import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { build, type Rolldown } from 'vite'
import { root } from '../../scripts/folders.mjs'

/** A module of this folder with all that it imports, as one classic script. */
export async function bundleScript(name: string): Promise<string> {
  const [script] = await bundle(name, 'iife')
  return script.code
}

/** Loads a module of this folder into a page of the web application, with the workers that it starts. */
export async function loadModule(page: Page, name: string): Promise<void> {
  const folder = new URL('scenario/', page.url()).href.replace(/#.*/, '')
  const files = await bundle(name, 'es')
  await page.route(`${folder}**`, (route) => {
    const path = route.request().url().slice(folder.length)
    const file = files.find(({ fileName }) => fileName === path)
    const body = file?.type === 'asset' ? String(file.source) : file?.code
    return route.fulfill({ status: file ? 200 : 404, contentType: 'text/javascript', body })
  })
  await page.addScriptTag({ type: 'module', url: folder + files[0].fileName })
}

const made = new Map<string, ReturnType<typeof make>>()

function bundle(name: string, format: 'iife' | 'es') {
  const key = `${name} ${format}`
  const bundle = made.get(key) ?? make(name, format)
  made.set(key, bundle)
  return bundle
}

async function make(name: string, format: 'iife' | 'es') {
  const bundles = await build({
    configFile: false,
    logLevel: 'error',
    root,
    base: './',
    build: {
      write: false,
      target: 'es2022',
      rollupOptions: { input: resolve(import.meta.dirname, name), output: { format } },
    },
  })
  const [result] = [bundles].flat() as Rolldown.RolldownOutput[]
  return result!.output
}
