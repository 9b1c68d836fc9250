import { execFileSync, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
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
  onTestFinished(() => rmSync(data, { recursive: true, force: true, maxRetries: 10 }))
  const display = await openDisplay()
  onTestFinished(display.end)
  const start = spawn('npm', ['start', '--', '--port', '0', '--data', data], {
    cwd: root,
    env: { ...process.env, DISPLAY: display.name, DEMO_PASSWORD: 'marble42' },
    detached: true,
  })
  onTestFinished(() => void start.kill())

  const told: string[] = []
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

  stop(start.pid!)
  const running = () => execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })
  await expect.poll(running).not.toContain(data)
})
