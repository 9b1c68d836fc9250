/*
 * Starts a school and the shell on a display of its own, opens the wheel there and copies the
 * picture into the scripts folder. Agreement, school and shell share one temporary data folder,
 * which goes at the end.
 */
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openDisplay } from '../scenarios/support/display.ts'
import { acceptAgreement } from './accept-agreement.mjs'
import ensureBuild from './ensure-build.mjs'
import { findWheel } from './find-wheel.ts'
import { root } from './folders.mjs'
import { startSchool, startShell } from './services.mjs'
import { command } from './steps.mjs'

/** Takes the README's picture: the wheel with its ring open over the desktop. */
await command(async () => {
  await ensureBuild()
  const data = mkdtempSync(join(tmpdir(), 'orvanta-picture-'))
  const display = await openDisplay({ width: 640, height: 360 })
  try {
    display.paint('#3f757d')
    acceptAgreement(data)
    // Port 0 lets the system choose a free one; "told" is the address that came of it.
    const school = await startSchool({ port: '0', data })
    await startShell(school.told, data, { DISPLAY: display.name, HOST_TEST: '1' })
    const wheel = await findWheel(data)
    await wheel.locator('.wheel-nav-container.collapsed').click()
    await wheel.locator('.wheel-nav-container.expanded').waitFor()
    // Waits for running animations to finish, so that the picture doesn't catch the ring half
    // open.
    await wheel.evaluate(() => Promise.all(document.getAnimations().map((animation) => animation.finished)))
    await display.takePicture('readme')
    copyFileSync(join(root, 'screenshots/readme.png'), join(root, 'scripts/readme.png'))
    process.exitCode = 0
  } finally {
    await display.end()
    rmSync(data, { recursive: true, force: true })
  }
})
