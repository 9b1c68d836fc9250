import { ended, launch, runScript } from './programs.mjs'
import { installStoryTools, setUp } from './set-up.mjs'
import { command, sideBySide, step } from './steps.mjs'

await command(async () => {
  await setUp()
  await installStoryTools()
  await sideBySide([
    step('Compiler', () => runScript('node_modules/typescript/bin/tsc')),
    step('Lint and format', () =>
      runScript('node_modules/@biomejs/biome/bin/biome', ['check', '--diagnostic-level=error']),
    ),
    step('Rooms', () => runScript('scripts/check-rooms.mjs')),
    step('Browsers', () => runScript('scripts/check-browsers.mjs')),
    step('Build', () => runScript('scripts/build.mjs')).then(console.log),
  ])
  const tests = launch(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2)])
  process.exitCode = await ended(tests)
})
