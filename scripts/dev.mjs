/*
 * Starts Orvanta for development: Vite's server for the web application, the school's server to
 * which it passes on requests, and the shell if the options ask for it. From then on a change in
 * the source folders builds the shell's pages, programs and bridges again and refreshes the
 * services.
 */
import { join } from 'node:path'
import { bridges, programs, shellPages, webApp } from './builds.mjs'
import ensureBuild from './ensure-build.mjs'
import { root } from './folders.mjs'
import { RestartedService } from './RestartedService.mjs'
import { readOptions, startSchool, startShell } from './services.mjs'
import { setUp } from './set-up.mjs'
import { sourceFolders } from './sources.mjs'
import { command } from './steps.mjs'

/** The shell looks for the development server here. */
const webPort = 3000
const webAddress = `http://localhost:${webPort}`

await command(async () => {
  const options = readOptions()
  if (!options) return
  // Whoever reaches a server for development can make it fail.
  if (options.network) throw new Error('--network is for "npm start" only.')
  await setUp()
  await ensureBuild()
  const { build, createServer } = await import('vite')

  const schoolAddress = `http://localhost:${options.port}`
  const school = new RestartedService(['tenant-server'], () =>
    startSchool(options, ['--development', '--origin', webAddress]),
  )
  const shell = new RestartedService(['main-process', 'renderer-process', 'bridges'], () =>
    startShell(schoolAddress, options.data, { NODE_ENV: 'development' }),
  )
  const services = options.shell ? [school, shell] : [school]

  const web = await createServer({
    ...webApp(),
    server: {
      port: webPort,
      strictPort: true,
      proxy: { '/fundara': { target: schoolAddress, ws: true } },
      fs: { allow: [root] },
    },
  })
  await web.listen()
  // One after the other: the school comes before the shell, which is given its address.
  for (const service of services) await service.refresh()
  console.log(`Orvanta is ready at ${webAddress}/`)

  let isStale = false
  let isBuilding = false
  web.watcher.add(sourceFolders.map((folder) => join(root, folder)))
  web.watcher.on('all', async () => {
    isStale = true
    // A change during a build only sets isStale, and the running loop takes another turn. Five
    // files saved meanwhile cost one more build, and two builds don't write to the same folders at
    // once.
    if (isBuilding) return
    isBuilding = true
    while (isStale) {
      isStale = false
      try {
        await Promise.all(
          [shellPages(), programs(), ...bridges()].map((config) => build({ logLevel: 'error', ...config })),
        )
        for (const service of services) await service.refresh()
      } catch (error) {
        // The next change tries again.
        console.error(error instanceof Error ? error.message : error)
      }
    }
    isBuilding = false
  })
  // This promise never settles, so the command stays unfinished while the servers run.
  await new Promise(() => {})
})
