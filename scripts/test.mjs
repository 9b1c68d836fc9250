import { existsSync } from 'node:fs'
import { runTool, showTool } from './run.mjs'
import { installSystemPackages, setUp } from './set-up.mjs'
import { command, sideBySide, step } from './steps.mjs'

await command(async () => {
  await setUp()
  await installSystemPackages({
    xvfb: () => existsSync('/usr/bin/Xvfb'),
    openbox: () => existsSync('/usr/bin/openbox'),
  })
  await sideBySide([
    step('Compiler', () => runTool('node_modules/typescript/bin/tsc')),
    step('Lint and format', () =>
      runTool('node_modules/@biomejs/biome/bin/biome', ['check', '--diagnostic-level=error']),
    ),
    step('Build', () => runTool('scripts/build.mjs')),
  ])
  process.exitCode = await showTool('node_modules/vitest/vitest.mjs', ['run', ...process.argv.slice(2)])
})
