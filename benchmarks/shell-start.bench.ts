import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { openDisplay } from '../scenarios/support/display.ts'
import { acceptAgreement } from '../scripts/accept-agreement.mjs'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'

/**
 * How long the desktop shell takes to the wheel's first painted page, and what memory it takes when idle, beside the
 * same browser with one empty app window.
 */

const ROUNDS = 5

const folder = mkdtempSync(join(tmpdir(), 'shell-start-'))
const display = await openDisplay()
process.env.DISPLAY = display.name

const bare = {
  program: findBrowser() ?? '',
  args: [
    `--user-data-dir=${join(folder, 'bare')}`,
    '--remote-debugging-port=0',
    '--no-first-run',
    '--ozone-platform=x11',
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
    '--app=data:text/html,<body>Empty',
  ],
  profile: join(folder, 'bare'),
  page: 'data:',
}
const shell = {
  program: process.execPath,
  args: [join(buildFolder, 'main-process/main.js')],
  profile: join(folder, 'shell/browser'),
  page: '/wheel.html',
}
Object.assign(process.env, { HOST_TEST: '1', ORVANTA_DATA: join(folder, 'shell') })
acceptAgreement(join(folder, 'shell'))

try {
  const sides = { ours: () => measure(shell), bare: () => measure(bare) }
  // The first round makes the profiles.
  await inTurns(1, sides)
  const measured = await inTurns(ROUNDS, sides)
  const middle = (side: keyof typeof sides, what: 'time' | 'memory') =>
    median(measured[side].map((result) => result[what]))
  // The shell's own program has to be read before it can start the browser.
  report('The wheel, beside an empty window', { ours: middle('ours', 'time'), bare: middle('bare', 'time') }, 2.3)
  report('Memory when idle', { ours: middle('ours', 'memory'), bare: middle('bare', 'memory') }, undefined, 'MB')
} finally {
  await display.end()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
}

async function measure({ program, args, profile, page: address }: typeof bare) {
  rmSync(join(profile, 'DevToolsActivePort'), { force: true })
  const began = Date.now()
  const running = spawn(program, args, { stdio: 'ignore' })
  const exit = once(running, 'exit')
  try {
    // On a busy machine the port is named before anybody answers there.
    const browser = await soon(() => {
      const [port] = readFileSync(join(profile, 'DevToolsActivePort'), 'utf8').split('\n')
      return chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    })
    const page = await soon(() =>
      browser
        .contexts()[0]
        ?.pages()
        .find((candidate) => candidate.url().includes(address)),
    )
    const painted = await soon(() =>
      page.evaluate(() => {
        const [paint] = performance.getEntriesByType('paint')
        return paint && performance.timeOrigin + paint.startTime
      }),
    )
    await browser.close()
    // Until what a start leaves behind has settled.
    await pause(3000)
    return { time: painted - began, memory: memoryOf(running.pid ?? 0) }
  } finally {
    running.kill()
    await exit
  }
}

/** Asks until there is an answer. */
async function soon<Answer>(ask: () => Answer | undefined | Promise<Answer | undefined>): Promise<Answer> {
  const end = Date.now() + 30_000
  for (;;) {
    try {
      const answer = await ask()
      if (answer !== undefined) return answer
    } catch (error) {
      if (Date.now() > end) throw error
    }
    if (Date.now() > end) throw new Error('Nothing came in 30 seconds')
    await pause(20)
  }
}

/** Megabytes of a program and all that it started; what they share counts once. */
function memoryOf(processId: number): number {
  const parents = readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .map((name) => ({
      id: Number(name),
      parent: Number(
        read(`/proc/${name}/stat`)
          .replace(/.*\) \S /, '')
          .split(' ')[0],
      ),
    }))
  const sum = (id: number): number =>
    Number(/^Pss:\s+(\d+)/m.exec(read(`/proc/${id}/smaps_rollup`))?.[1] ?? 0) / 1024 +
    parents.filter(({ parent }) => parent === id).reduce((total, child) => total + sum(child.id), 0)
  return sum(processId)
}

function read(file: string): string {
  try {
    return readFileSync(file, 'utf8')
  } catch {
    // The process has ended meanwhile.
    return ''
  }
}
