/*
 * Runs the build store in a temporary project, from a plain `build` folder through eight
 * exchanges, and checks what `build` shows and which earlier builds remain.
 */
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

test('a new build takes the place of the last one, which stays for what was started from it', async () => {
  const project = realpathSync(mkdtempSync(join(tmpdir(), 'orvanta-project-')))
  onTestFinished(() => rmSync(project, { recursive: true }))
  for (const name of ['build-store.mjs', 'folders.mjs'])
    cpSync(join(import.meta.dirname, name), join(project, 'scripts', name))
  // The copied store finds better-sqlite3 through this link.
  symlinkSync(join(import.meta.dirname, '../node_modules'), join(project, 'node_modules'), 'junction')
  const { openBuild, exchangeBuild, takeTurn } = await import(
    /* @vite-ignore */ join(project, 'scripts/build-store.mjs')
  )
  const endTurn = takeTurn()
  // Vitest runs these callbacks in reverse order, so the database is closed before its folder is
  // removed.
  onTestFinished(endTurn)
  const build = join(project, 'build')
  // As earlier versions have left it.
  mkdirSync(build)
  writeFileSync(join(build, 'main.js'), 'first')

  const started = ['second', 'third'].map((version) => {
    const folder = openBuild()
    writeFileSync(join(folder, 'main.js'), version)
    exchangeBuild(folder)
    expect(readFileSync(join(build, 'main.js'), 'utf8')).toBe(version)
    // The resolved path names the numbered folder, which stays the same when `build` later leads
    // elsewhere.
    return realpathSync(build)
  })
  expect(started.map((folder) => readFileSync(join(folder, 'main.js'), 'utf8'))).toEqual(['second', 'third'])
  // These are builds 3 to 8. The last six stay, so 1 and 2 are gone.
  for (let more = 0; more < 6; more++) exchangeBuild(openBuild())
  expect(started.map((folder) => existsSync(folder))).toEqual([false, false])
})
