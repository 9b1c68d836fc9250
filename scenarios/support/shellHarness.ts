import './leaveRoot.ts'
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, readFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Locator, type Page } from 'playwright-core'
import { test, vi } from 'vitest'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { createHost } from '#host/main/index.ts'
import { connectTestControls } from '#host/testing.ts'
import { keepLog } from '#main-process/services/logFile.ts'
import { readSettings } from '#main-process/settings.ts'
import { FOREIGN_RIGHTS, OWN_VALUES } from '#main-process/shareSettings.ts'
import type { Shell } from '#main-process/shell.ts'
import { start } from '#main-process/start.ts'
import { acceptAgreement } from '../../scripts/accept-agreement.mjs'
import { buildFolder } from '../../scripts/folders.mjs'
import { atRest } from './atRest.ts'
import { type Display, openDisplay } from './display.ts'

export { expect } from 'vitest'

/** Presses a button that ends its own page: a plain click would wait for an answer of the page and now and then get none. */
export function pressLast(button: Locator): Promise<void> {
  return button.evaluate((element: HTMLElement) => void setTimeout(() => element.click()))
}

/** Presses a key that closes its window, which may be gone before the key is up again. */
export async function pressLastKey(page: Page, key: string): Promise<void> {
  await Promise.all([page.waitForEvent('close'), page.keyboard.press(key).catch(() => {})])
}

export async function openPanel(wheel: Page, item: string): Promise<void> {
  await wheel.getByRole('button', { name: 'Open the wheel' }).click()
  await wheel.getByRole('menuitem', { name: item }).click()
}

/** Waits until the page has come to rest, and keeps a picture of the whole display where pictures are wanted. */
export async function takePicture(display: Display, page: Page, name: string): Promise<void> {
  await atRest(page)
  await display.takePicture(name)
}

/**
 * Closes a window as its user does, and waits until the shell has decided whether it may close: a driver that connects
 * meanwhile would answer in its place. A script of its own may not close every window.
 */
export async function closeByUser(page: Page): Promise<void> {
  const decision = Promise.race([page.context().waitForEvent('dialogclosed'), page.waitForEvent('close')])
  await page.close({ runBeforeUnload: true })
  await decision
}

/** A story of the desktop shell: the built program on a coloured display, with data of its own. */
export const shellScenario = test
  .extend('desktopColor', { scope: 'file' }, () => '#3f757d')
  .extend('display', { scope: 'file' }, async ({ desktopColor }, { onCleanup }) => {
    const display = await openDisplay()
    onCleanup(display.end)
    display.paint(desktopColor)
    return display
  })
  .extend('dataFolder', async ({ task }, { onCleanup }) => {
    const folder = mkdtempSync(join(tmpdir(), 'shell-'))
    acceptAgreement(folder)
    const log = join(folder, 'orvanta.log')
    onCleanup(async () => {
      if (task.result?.state === 'fail' && existsSync(log)) console.log(readFileSync(log, 'utf8'))
      // A browser that is ending under load may still write into it. `rmSync` wouldn't see its new files at the next try.
      await rm(folder, { recursive: true, force: true, maxRetries: 10 })
    })
    return folder
  })
  .extend('programs', ({ task: _ }): ChildProcess[] => [])
  /** Starts the program and gives its exit code when it has ended. */
  .extend('startShell', async ({ display, dataFolder, programs, task }, { onCleanup }) => {
    onCleanup(async () => {
      if (task.result?.state === 'fail') await display.keepPicture(`failed/${task.name}`)
      for (const program of programs) {
        if (program.exitCode !== null || program.signalCode !== null) continue
        program.kill()
        await once(program, 'exit')
      }
    })
    return async (args: string[] = [], workingFolder = dataFolder): Promise<number | null> => {
      const program = spawn(process.execPath, [join(buildFolder, 'main-process/main.js'), ...args], {
        cwd: workingFolder,
        env: {
          ...process.env,
          DISPLAY: display.name,
          // The teacher's documents are kept there.
          HOME: dataFolder,
          HOST_TEST: '1',
          ORVANTA_DATA: dataFolder,
        },
        stdio: ['ignore', 'ignore', 'inherit'],
      })
      programs.push(program)
      const [code] = await once(program, 'exit')
      return code
    }
  })
  /** Starts the shell in this process, where a story can look behind its windows. */
  .extend('openShell', async ({ display, dataFolder, task }, { onCleanup }) => {
    const shells: Shell[] = []
    onCleanup(async () => {
      if (task.result?.state === 'fail') await display.keepPicture(`failed/${task.name}`)
      for (const shell of shells) await end(shell)
    })
    return async (tenant: string, locale = 'en-US'): Promise<Shell> => {
      vi.stubEnv('DISPLAY', display.name)
      vi.stubEnv('HOST_TEST', '1')
      const shell: Shell = createHost<Messages, WindowEvents>({
        appFolder: buildFolder,
        dataFolder,
        version: '3.0.0',
        locale,
        ownValues: OWN_VALUES,
        foreignRights: FOREIGN_RIGHTS,
      })
      shells.push(shell)
      keepLog(shell, join(dataFolder, 'orvanta.log'))
      await start(shell, readSettings({ ORVANTA_DATA: dataFolder, ORVANTA_TENANT: tenant }))
      return shell
    }
  })
  .extend('controls', ({ dataFolder }) => connectTestControls(dataFolder))
  /** The page of one of the shell's windows, once it is there. */
  .extend('findPage', async ({ controls }, { onCleanup }) => {
    const browsers: Browser[] = []
    onCleanup(async () => {
      for (const browser of browsers) await browser.close()
    })
    return (name: string | RegExp): Promise<Page> => {
      const address = typeof name === 'string' ? new RegExp(`/${name}\\.html`) : name
      const find = (browser: Browser) => async () => {
        const page = browser
          .contexts()[0]
          ?.pages()
          .find((candidate) => address.test(candidate.url()))
        if (!page) throw new Error(`The shell shows no page "${name}"`)
        await page.evaluate('0')
        return page
      }
      // A page that crashes answers only connections that come later, also when the shell has brought it back.
      return vi.waitFor(async () => {
        const browser = await chromium.connectOverCDP(await controls.browserAddress())
        browsers.push(browser)
        // The shell decides whether a window may close, and each connection would answer in its place.
        browser.contexts()[0]!.on('dialog', () => {})
        return vi.waitFor(find(browser), { timeout: 5000, interval: 50 })
      }, patience)
    }
  })

export async function end(shell: Shell): Promise<void> {
  shell.app.quit()
  await shell.app.ended
}

const patience = { timeout: 30_000, interval: 50 }
