/*
 * Starts the program the way a user does, as a child process on a temporary data folder, and
 * checks how it comes up and how it ends. The tests read its output to learn when it is ready,
 * then send signals or start it again on the same data. Whether all of it has ended is seen in the
 * system's list of processes, where the folder's path marks those that belong to the test.
 */
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { expect, onTestFinished, test } from 'vitest'
import { root } from '../../scripts/folders.mjs'
import { openDisplay } from '../support/display.ts'

test.each([
  // Like a terminal's, the group gets Ctrl+C as a whole.
  ['Ctrl+C', (npm: number) => process.kill(-npm, 'SIGINT')],
  ['a signal to npm alone', (npm: number) => process.kill(npm, 'SIGTERM')],
])('npm start brings up a new school and the desktop shell, and %s ends all of it', async (_, stop) => {
  const data = mkdtempSync(join(tmpdir(), 'orvanta start '))
  // Vitest runs these in reverse order, so the folder goes last, after the child has been told to
  // end and the display is closed.
  onTestFinished(() => rm(data, { recursive: true, force: true, maxRetries: 10 }))
  const display = await openDisplay()
  onTestFinished(display.end)
  // Port 0 lets the system pick a free one, so the address can only be learnt from the output.
  const start = spawn('npm', ['start', '--', '--port', '0', '--data', data], {
    cwd: root,
    env: { ...process.env, DISPLAY: display.name, DEMO_PASSWORD: 'marble42', XDG_DATA_HOME: join(data, 'share') },
    detached: true,
  })
  onTestFinished(() => void start.kill())

  const told: string[] = []
  // Should the program end early, the loop ends with its output; the address is then undefined and
  // the lines in told show why.
  for await (const line of createInterface(start.stdout)) {
    told.push(line)
    if (line.startsWith('Orvanta is ready at')) break
  }
  const address = /ready at (http:\/\/localhost:\d+)\/orvanta\/$/.exec(told.at(-1) ?? '')?.[1]
  expect(told.join('\n')).not.toContain('no display')
  expect(told.join('\n')).toMatch(/teacher, teacher2, admin, publisher, student1, student2, student3.*marble42/)

  const answer = await fetch(`${address}/fundara/login/submit`, {
    method: 'POST',
    body: JSON.stringify({ userId: 'teacher', password: 'marble42' }),
  })
  expect(await answer.json()).toMatchObject({ data: { userLoginId: 'teacher' }, errorMsgKeys: [] })

  // From now on a double click on a lesson's file starts the program, in whichever build is the last one by then.
  const entry = () => readFile(join(data, 'share/applications/orvanta.desktop'), 'utf8')
  await expect.poll(entry).toContain(`"${join(root, 'build/main-process/main.js')}" %f`)

  stop(start.pid!)
  const running = () => execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })
  // Both the end of the server and that of the shell take a moment, so the list is asked until no
  // command line names the folder.
  await expect.poll(running).not.toContain(data)
})

test('a server that is killed ends npm start as a failure, and its data open nowhere else meanwhile', async () => {
  const data = mkdtempSync(join(tmpdir(), 'orvanta-server-'))
  onTestFinished(() => rm(data, { recursive: true, force: true, maxRetries: 10 }))
  const start = (folder: string) => {
    const child = spawn('node', ['scripts/start.mjs', '--no-shell', '--port', '0', '--data', folder], { cwd: root })
    onTestFinished(() => void child.kill())
    const told: string[] = []
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => told.push(String(text)))
    // Unlike exit, close comes only once the output streams have ended too, so told is complete
    // when it is joined.
    const end = once(child, 'close').then(([code]) => ({ code, told: told.join('') }))
    return { child, told, end }
  }
  const school = start(data)
  await expect.poll(() => school.told.join('')).toContain('Orvanta is ready at')

  // The first server still runs on this folder, so the second start must give up by itself;
  // awaiting its end would hang otherwise.
  expect(await start(data).end).toMatchObject({
    code: 1,
    told: expect.stringContaining('Another server uses the data'),
  })
  // A restored backup, say, that was named itself in the place of the folder around it.
  const misnamed = await start(join(data, 'school')).end
  expect(misnamed).toMatchObject({ code: 1, told: expect.stringContaining(`start with --data ${data}.`) })

  const servers = execFileSync('pgrep', ['-f', `tenant-server/main.js.*${data}/school`], { encoding: 'utf8' })
  // The pattern has to find exactly one process: two lines from pgrep would make NaN of the
  // number.
  process.kill(Number(servers.trim()), 'SIGKILL')
  expect(await school.end).toMatchObject({ code: 1, told: expect.stringContaining("school's server has ended") })

  // Nobody could end a server that has lost its starter, nor start another one beside it.
  const orphan = start(data)
  await expect.poll(() => orphan.told.join('')).toContain('Orvanta is ready at')
  // SIGKILL cannot be caught, so the starter has no chance to end its server, which must notice
  // the loss itself.
  orphan.child.kill('SIGKILL')
  await expect.poll(() => execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })).not.toContain(`${data}/school`)

  // Half of a backup.
  rmSync(join(data, 'school/school.sqlite'))
  expect(await start(data).end).toMatchObject({ code: 1, told: expect.stringContaining('"school.sqlite" is missing') })
})
