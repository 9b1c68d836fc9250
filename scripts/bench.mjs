import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import ensureBuild from './ensure-build.mjs'
import { root } from './folders.mjs'
import { ended, launch } from './programs.mjs'
import { setUp } from './set-up.mjs'
import { command } from './steps.mjs'

/** Runs all benchmarks, or those whose names contain one of the given words, each in a process of its own. */
await command(async () => {
  await setUp()
  await ensureBuild()
  process.exitCode = 0
  const words = process.argv.slice(2)
  // Libraries, also those in the pages that a benchmark builds, come with their checks otherwise.
  const env = { ...process.env, NODE_ENV: 'production' }
  for (const name of readdirSync(join(root, 'benchmarks'))) {
    if (!/\.bench\.ts$/.test(name) || (words.length && !words.some((word) => name.includes(word)))) continue
    console.log(`\n${name.split('.')[0]}`)
    const code = await ended(
      launch(process.execPath, ['scripts/run-typescript.mjs', join('benchmarks', name)], { env }),
    )
    if (code) process.exitCode = code
  }
})
