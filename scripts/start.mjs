/*
 * Sets up, builds and starts the school's server, with the desktop shell if asked, then stays
 * until either one ends. Setup and build come first, one after the other.
 */
import ensureBuild from './ensure-build.mjs'
import { readOptions, startSchool, startShell } from './services.mjs'
import { setUp } from './set-up.mjs'
import { command } from './steps.mjs'

await command(async () => {
  const options = readOptions()
  if (!options) return
  await setUp()
  await ensureBuild()

  const school = await startSchool(options)
  const shell = options.shell ? await startShell(school.told, options.data) : undefined
  console.log(`Orvanta is ready at ${school.told}/orvanta/`)
  // A later signal sets 130 only where no code stands yet, so stopping from here on counts as
  // success.
  process.exitCode = 0

  const schoolEnd = school.ended.then((code) => {
    throw new Error(`The school's server has ended (code ${code})`)
  })
  // Whoever closes the wheel is done with all of it.
  const shellEnd = shell?.ended.then((code) => {
    if (code) throw new Error(`The desktop shell has ended (code ${code})`)
  })
  await (shellEnd ? Promise.race([schoolEnd, shellEnd]) : schoolEnd)
})
