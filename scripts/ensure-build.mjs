import { runScript } from './programs.mjs'
import { isBuilt } from './sources.mjs'
import { step } from './steps.mjs'

/** Builds the application unless it was built from the sources as they are. */
export default async function ensureBuild() {
  if (!isBuilt()) await step('Build', () => runScript('scripts/build.mjs', ['--if-needed']))
}
