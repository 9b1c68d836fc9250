import { startChecks } from './checks.mjs'
import { ended, launch, runScript } from './programs.mjs'
import { installStoryTools, setUp } from './set-up.mjs'
import { command, sideBySide, step } from './steps.mjs'

/** Tests everything, or a part of it: `--shard=1/4`, as all options, is the runner's. */
await command(async () => {
  await setUp()
  await installStoryTools()
  await sideBySide([...startChecks(), step('Build', () => runScript('scripts/build.mjs')).then(console.log)])
  // The stories take most of the time, and tell nothing new where a unit test has failed.
  for (const project of ['unit*', 'scenarios*']) {
    const tests = ['node_modules/vitest/vitest.mjs', 'run', '--project', project, ...process.argv.slice(2)]
    process.exitCode = await ended(launch(process.execPath, tests))
    if (process.exitCode) return
  }
})
