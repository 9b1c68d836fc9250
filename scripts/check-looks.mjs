/*
 * Runs the web application's style sheets, one after another, through Vite's CSS preprocessing
 * with refuseWide as a PostCSS plugin.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { preprocessCSS, resolveConfig } from 'vite'
import { root } from './folders.mjs'
import { refuseWide } from './has-looks.mjs'

const folder = join(root, 'plugins/orvanta')
const plugins = [{ postcssPlugin: 'has-looks', Once: refuseWide }]
const config = await resolveConfig({ configFile: false, logLevel: 'silent', css: { postcss: { plugins } } }, 'build')

for (const path of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
  if (!path.endsWith('.css')) continue
  const file = join(folder, path)
  // Errors are caught for each sheet, so one that is refused doesn't hide those after it.
  await preprocessCSS(readFileSync(file, 'utf8'), file, config).catch((error) => {
    console.error(error.message)
    process.exitCode = 1
  })
}
