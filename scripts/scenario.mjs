import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './folders.mjs'
import { ended, launch } from './programs.mjs'
import { installStoryTools, setUp } from './set-up.mjs'
import { command } from './steps.mjs'

/** Plays the stories whose path has one of the given words. From the first option on (`-t TITLE`), all is the runner's. */
await command(async () => {
  const given = process.argv.slice(2)
  const optionsAt = given.findIndex((word) => word.startsWith('-'))
  const [words, options] = optionsAt < 0 ? [given, []] : [given.slice(0, optionsAt), given.slice(optionsAt)]
  const files = readdirSync(join(root, 'scenarios'), { recursive: true, encoding: 'utf8' })
    .map((name) => join('scenarios', name))
    .filter((path) => path.endsWith('.scenario.ts') && (!words.length || words.some((word) => path.includes(word))))
  if (!files.length) throw new Error(`No story has ${words.join(' or ')} in its path.`)

  await setUp()
  await installStoryTools()
  const needsGallery = files.some((path) => readFileSync(join(root, path), 'utf8').includes('galleryHarness'))
  const env = { ...process.env, WITHOUT_GALLERY: needsGallery ? '' : 'yes' }
  const runner = ['node_modules/vitest/vitest.mjs', 'run', '--project', 'scenarios']
  process.exitCode = await ended(launch(process.execPath, [...runner, ...files, ...options], { env }))
})
