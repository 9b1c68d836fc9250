import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { findBrowser } from '../../scripts/find-browser.mjs'
import type { Display } from './display.ts'

/** Opens a window that isn't the shell's and shows the page in it. */
export async function openOtherProgram(
  display: Display,
  html: string,
  size = { width: 500, height: 400 },
): Promise<{ page: Page; end(): Promise<void> }> {
  const folder = mkdtempSync(join(tmpdir(), 'other-program-'))
  const program = await chromium.launchPersistentContext(folder, {
    executablePath: findBrowser(),
    headless: false,
    viewport: null,
    env: { ...process.env, DISPLAY: display.name },
    args: [
      '--no-sandbox',
      '--test-type',
      // It goes on drawing beneath other windows, and so never shows an empty one when they have gone.
      '--disable-backgrounding-occluded-windows',
      '--ozone-platform=x11',
      `--app=data:text/html,${encodeURIComponent(html)}`,
      `--window-size=${size.width},${size.height}`,
      '--window-position=60,50',
    ],
  })
  return {
    page: program.pages()[0]!,
    async end() {
      await program.close()
      await rm(folder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}
