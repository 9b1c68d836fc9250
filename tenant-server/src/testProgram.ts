import { join } from 'node:path'
import { resource } from './http/resource.ts'
import type { JobKind } from './resources/jobs/JobKind.ts'
import { seedDemoSchool } from './seed/demoSchool.ts'
import { start } from './server.ts'

/** The real server in a process that can be killed and measured, with the demo school in the folder SCHOOL_DATA. */

const endless: JobKind<null> = { name: 'endless', run: () => new Promise(() => {}) }

let mostMemory = 0
setInterval(() => {
  mostMemory = Math.max(mostMemory, process.memoryUsage.rss())
}, 20)

const rows = resource({
  'POST /test/upload': {
    access: 'staff',
    upload: {},
    answer: ({ files, file, user }) => files.keep(file, { ownerId: user.id }).id,
  },
  'POST /test/job': {
    access: 'staff',
    answer: ({ jobs, user }) => jobs.start(endless, { ownerId: user.id, input: null }),
  },
  /** The most bytes that the process has held since this was last asked. */
  'POST /test/memory': {
    access: 'staff',
    answer: () => {
      const most = mostMemory
      mostMemory = process.memoryUsage.rss()
      return most
    },
  },
})

const { SCHOOL_DATA: folder, DEMO_PASSWORD: password } = process.env
if (!folder || !password) throw new Error('SCHOOL_DATA and DEMO_PASSWORD must be set')
const server = await start({ file: join(folder, 'school.sqlite'), passwordCost: 4, moreResources: [rows] })
await seedDemoSchool({ ...server, password, passwordCost: 4 })
console.log(`The school's server listens at ${server.url}`)
// Its sources can be loaded on demand only for as long as this module runs.
await new Promise(() => {})
