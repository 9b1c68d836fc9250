import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { preprocessCSS, resolveConfig } from 'vite'
import { root } from './folders.mjs'
import { refuseWide } from './has-looks.mjs'

const folder = join(root, 'plugins/orvanta')
const plugins = [{ postcssPlugin: 'has-looks', Once: refuseWide }]
const config = await resolveConfig({ configFile: false, logLevel: 'silent', css: { postcss: { plugins } } }, 'build')

for (const path of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
  const file = join(folder, path)
  const code = path.endsWith('.css') ? readFileSync(file, 'utf8') : ''
  if (!code.includes(':has(')) continue
  await preprocessCSS(code, file, config).catch((error) => {
    console.error(error.message)
    process.exitCode = 1
  })
}
