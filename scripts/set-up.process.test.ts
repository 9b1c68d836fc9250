/*
 * Builds a small project around copies of the set-up scripts, with a registry that can't be
 * reached, and runs setUp there. It has to fail with the fitting reason, keep the installed folder
 * and leave no temporary one behind.
 */
import { cpSync, existsSync, mkdirSync, mkdtempSync, readdirSync, realpathSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'

test.each([
  ['an update that gets no packages', {}, 'No packages came'],
  // As npm notes it when it was run by hand. What was compiled doesn't open with this Node.js.
  ['another Node.js without the internet', { 'node_modules/newer': { integrity: 'sha512-AAAA' } }, 'another Node.js'],
])('%s leaves those from which schools and wheels are running', async (_, packages, reason) => {
  const project = realpathSync(mkdtempSync(join(tmpdir(), 'orvanta-project-')))
  onTestFinished(() => rmSync(project, { recursive: true }))
  for (const name of ['set-up.mjs', 'find-browser.mjs', 'folders.mjs', 'programs.mjs', 'steps.mjs'])
    cpSync(join(import.meta.dirname, name), join(project, 'scripts', name))
  const needed = { name: 'project', version: '1.0.0', dependencies: { newer: '1.0.0' } }
  // The second row's record has this same integrity, so hasPackages answers true there and only
  // opensDatabase fails, as better-sqlite3 isn't in the project. The empty record of the first row
  // already fails in hasPackages.
  const newer = { version: '1.0.0', resolved: 'http://127.0.0.1:9/newer.tgz', integrity: 'sha512-AAAA' }
  const lock = { ...needed, lockfileVersion: 3, packages: { '': needed, 'node_modules/newer': newer } }
  writeFileSync(join(project, 'package.json'), JSON.stringify({ ...needed, engines: { node: '>=20' } }))
  writeFileSync(join(project, 'package-lock.json'), JSON.stringify(lock))
  // With node_modules present, replacePackages installs into a folder beside it; without it, npm
  // would work in the project itself.
  const inUse = join(project, 'node_modules/older')
  mkdirSync(inUse, { recursive: true })
  writeFileSync(join(project, 'node_modules/.package-lock.json'), JSON.stringify({ packages }))

  // npm reads these from the environment, so they must be set before setUp starts it. No retries
  // and an empty cache make the failure quick and certain.
  const offline = { registry: 'http://127.0.0.1:9', fetch_retries: '0', cache: join(project, 'cache') }
  // npm hands on that it was started with "--silent".
  for (const [name, value] of Object.entries({ ...offline, loglevel: 'error' })) vi.stubEnv(`npm_config_${name}`, value)
  onTestFinished(() => void vi.unstubAllEnvs())
  const { setUp } = await import(/* @vite-ignore */ join(project, 'scripts/set-up.mjs'))
  await expect(setUp()).rejects.toThrow(reason)
  expect(existsSync(inUse)).toBe(true)
  expect(readdirSync(project).filter((name) => name.startsWith('.packages'))).toEqual([])
})
