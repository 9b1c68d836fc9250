/*
 * Goes through the TypeScript files of the source folders, finds what each imports with the help
 * of package.json's aliases, and prints the imports for which findBreach gives a reason. One
 * breach makes the script fail, but the rest are still read.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join, posix, sep } from 'node:path'
import { root } from './folders.mjs'
import { FOR_TESTS, findBreach, findImports } from './rooms.mjs'

// The linter's own rule for this can't tell types and import() from what is loaded at once.
const { imports: aliases } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))

for (const folder of ['common', 'host', 'main-process', 'plugins', 'renderer-process', 'tenant-server']) {
  for (const name of readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })) {
    // Windows lists paths with backslashes; the rules get forward slashes on every system.
    const path = posix.join(folder, ...name.split(sep))
    if (!/\.tsx?$/.test(path) || FOR_TESTS.test(path)) continue
    for (const imported of findImports(path, readFileSync(join(root, path), 'utf8'), aliases)) {
      const breach = findBreach(path, imported)
      if (!breach) continue
      console.error(`${path} imports ${imported}\n  ${breach}`)
      process.exitCode = 1
    }
  }
}
