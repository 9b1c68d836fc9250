import { ended, launch } from './programs.mjs'
import { installStoryTools, setUp } from './set-up.mjs'
import { command } from './steps.mjs'
import { stories } from './stories.mjs'

/** Plays the stories whose path has one of the given words. From the first option on (`-t TITLE`), all is the runner's. */
await command(async () => {
  const given = process.argv.slice(2)
  const optionsAt = given.findIndex((word) => word.startsWith('-'))
  const [words, options] = optionsAt < 0 ? [given, []] : [given.slice(0, optionsAt), given.slice(optionsAt)]
  const chosen = stories.filter(({ path }) => !words.length || words.some((word) => path.includes(word)))
  if (!chosen.length) throw new Error(`No story has ${words.join(' or ')} in its path.`)

  await setUp()
  await installStoryTools()
  const needsGallery = chosen.some(({ text }) => text.includes('galleryHarness'))
  const env = { ...process.env, WITHOUT_GALLERY: needsGallery ? '' : 'yes' }
  const runner = ['node_modules/vitest/vitest.mjs', 'run', '--project', 'scenarios*']
  process.exitCode = await ended(
    launch(process.execPath, [...runner, ...chosen.map(({ path }) => path), ...options], { env }),
  )
})
