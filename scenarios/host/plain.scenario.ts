/*
 * Starts a host without the shared harness and without an X11 display, then checks a window's
 * place in both directions: from main to a hidden window, and from the browser back to main. The
 * test makes its own folder and page, and a second connection to the browser plays the user who
 * moves the window.
 */
import { mkdtempSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { chromium } from 'playwright-core'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createHost } from '#host/main/index.ts'
import { connectTestControls } from '#host/testing.ts'

test('without X11 a window takes the place that it got while hidden, and tells where the user puts it', async () => {
  // The variables must be set before the host is created, which finds them in the environment.
  vi.stubEnv('DISPLAY', undefined)
  vi.stubEnv('HOST_TEST', '1')
  const folder = mkdtempSync(join(tmpdir(), 'host-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 10 }))
  const file = join(folder, 'page.html')
  writeFileSync(file, '<!doctype html><title>plain</title>')
  const host = createHost({ appFolder: folder, dataFolder: folder, version: '1.0.0' })
  await host.app.ready()
  // Vitest runs these in reverse order, so the host has ended before its folder is removed.
  onTestFinished(() => {
    host.app.quit()
    return host.app.ended
  })

  const window = await host.windows.open('plain', pathToFileURL(file).href, { kind: 'shell', hidden: true })
  window.setBounds({ x: 50, y: 60, width: 400, height: 250 })
  window.show()
  const place = '[screenX, screenY, innerWidth, innerHeight]'
  await expect.poll(() => window.page.evaluate(place)).toEqual([50, 60, 400, 250])

  const driver = await chromium.connectOverCDP(await connectTestControls(folder).browserAddress())
  const session = await driver.newBrowserCDPSession()
  const { targetInfos } = await session.send('Target.getTargets')
  const { targetId } = targetInfos.find(({ title }) => title === 'plain')!
  const { windowId } = await session.send('Browser.getWindowForTarget', { targetId })
  // Only the position is given, so the size must stay at 400 by 250.
  await session.send('Browser.setWindowBounds', { windowId, bounds: { left: 99, top: 88 } })
  await expect.poll(() => window.getBounds()).toEqual({ x: 99, y: 88, width: 400, height: 250 })
  await driver.close()
})
