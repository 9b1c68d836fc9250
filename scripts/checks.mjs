import { runScript } from './programs.mjs'
import { step } from './steps.mjs'

/** What looks at the sources alone. All of them run at once. */
export const startChecks = () => [
  step('Compiler', () => runScript('node_modules/typescript/bin/tsc')),
  step('Lint and format', () =>
    runScript('node_modules/@biomejs/biome/bin/biome', ['check', '--diagnostic-level=error']),
  ),
  step('Rooms', () => runScript('scripts/check-rooms.mjs')),
  step('Browsers', () => runScript('scripts/check-browsers.mjs')),
  step('Looks', () => runScript('scripts/check-looks.mjs')),
]
