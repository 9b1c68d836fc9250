import { startChecks } from './checks.mjs'
import { ended, launch, runScript } from './programs.mjs'
import { installStoryTools, setUp } from './set-up.mjs'
import { command, sideBySide, step } from './steps.mjs'

await command(async () => {
  await setUp()
  await installStoryTools()
  await sideBySide([...startChecks(), step('Build', () => runScript('scripts/build.mjs')).then(console.log)])
  const tests = launch(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2)])
  process.exitCode = await ended(tests)
})
