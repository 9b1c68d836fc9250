/*
 * Reads the web application's TypeScript sources, without those for tests, and hands them to
 * findTooNew together. Each line that comes back is printed, and a single one makes the script
 * fail.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './folders.mjs'
import { FOR_TESTS } from './rooms.mjs'
import { findTooNew } from './too-new.mjs'

const folder = join(root, 'plugins/orvanta')
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter((path) => /\.tsx?$/.test(path) && !FOR_TESTS.test(path))
  .map((path) => ({ path, code: readFileSync(join(folder, path), 'utf8') }))

const found = findTooNew(files)
for (const line of found) console.error(line)
if (found.length) {
  console.error('Some browsers that are served (scripts/browsers.mjs) lack this. Write it otherwise, or fill it in.')
  process.exitCode = 1
}
