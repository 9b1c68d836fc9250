/*
 * Runs the checks of the sources side by side, with Knip's search for what is unused.
 */
import { startChecks } from './checks.mjs'
import { runScript } from './programs.mjs'
import { command, sideBySide, step } from './steps.mjs'

await command(() =>
  sideBySide([...startChecks(), step('Unused', () => runScript('node_modules/knip/bin/knip.js', ['--no-progress']))]),
)
