/*
 * Starts a tenant server with a demo school and times sign-ins twice: on the idle server, then
 * while a generated list of pupils is imported by a job. Both timings use the same function and
 * account, so that the import is what sets them apart. The idle one has to come before the upload.
 */
import { join } from 'node:path'
import { buildFolder } from '../scripts/folders.mjs'
import { median, report } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/** How long a sign-in takes while 500 accounts with passwords are imported, beside one on the idle server. */

const SIGN_INS = 21

const school = await startServer([join(buildFolder, 'tenant-server/main.js'), '--seed-demo'])
try {
  const Cookie = cookiesOf(await signIn('admin'))
  const bare = await timeSignIns()

  const rows = Array.from({ length: 500 }, (_, index) => `pupil${index},tulips${index}x`)
  const body = new FormData()
  body.append('file', new Blob([`User Name,Password\n${rows.join('\n')}`]), 'students.csv')
  const ask = async <Data>(path: string, request?: RequestInit) => {
    // The headers stand after the spread, so the cookie replaces any headers of the caller. No
    // content type is set: for a FormData, fetch writes the multipart one with its boundary.
    const response = await fetch(`${school.url}/fundara${path}`, { ...request, headers: { Cookie } })
    return ((await response.json()) as { data: Data }).data
  }
  const jobId = await ask<string>('/tenantSetup/importStudents', { method: 'POST', body })
  const ours = await timeSignIns()
  const { status } = await ask<{ status: string }>(`/job/${jobId}`)
  // Had the job ended by now, some of the sign-ins would have met an idle server and made the
  // figure look better than it is.
  if (status !== 'running') throw new Error(`The import was ${status} before the sign-ins had been timed`)

  report('a sign-in during an import, beside one on the idle server', { ours, bare }, 3)
} finally {
  school.stop()
}

async function signIn(userId: string): Promise<Response> {
  const body = JSON.stringify({ userId, password: PASSWORD })
  const response = await fetch(`${school.url}/fundara/login/submit`, { method: 'POST', body })
  if (!response.ok) throw new Error(`${userId} can't sign in: ${await response.text()}`)
  return response
}

async function timeSignIns(): Promise<number> {
  const times: number[] = []
  while (times.length < SIGN_INS) {
    const start = performance.now()
    // Reading the body to its end keeps the whole answer within the measured time.
    await (await signIn('teacher')).text()
    times.push(performance.now() - start)
  }
  return median(times)
}
