/*
 * Starts the shell three times on one data folder to show what it remembers of the first run.
 * Refusing the agreement ends the first start, the second asks again and leads through the slides
 * to the wheel, and the third goes straight to the wheel. The preferences file in the data folder
 * carries the consent from one start to the next.
 */
import { readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { vi } from 'vitest'
import { expect, pressLast, shellScenario } from '../support/shellHarness.ts'

shellScenario(
  'a new teacher agrees, sees what the wheel does, and finds it at once from then on',
  async ({ display, dataFolder, startShell, findPage, controls }) => {
    // Set before the first start, since the German labels searched for below depend on it.
    vi.stubEnv('LC_ALL', 'de_DE.UTF-8')
    const preferences = join(dataFolder, 'preferences.json')
    rmSync(preferences)

    const refused = startShell()
    await pressLast((await findPage('startup')).getByRole('button', { name: 'Ich stimme nicht zu' }))
    // Refusing is a regular way out, so the exit code is 0. That the next start shows the
    // agreement again proves that the refusal was not taken for consent.
    expect(await refused).toBe(0)

    const firstStart = startShell()
    const pages = await findPage('startup')
    await pages.getByRole('heading', { name: 'Lizenzvereinbarung' }).waitFor()
    expect(await pages.evaluate('document.documentElement.lang')).toBe('de')
    // The window has come back from where it was parked.
    await expect.poll(() => pages.evaluate('screenX < 400 && screenY < 300')).toBe(true)
    await pages.getByRole('link', { name: 'privacy policy' }).click()
    await expect.poll(() => controls.opened()).toEqual(['https://www.orvanta.example/privacy'])
    await display.takePicture('first run agreement')

    await pages.getByRole('button', { name: 'Ich stimme zu' }).click()
    // The consent must reach the disk before the slides are through. Polling bridges the moment
    // until the file exists.
    await expect.poll(() => JSON.parse(readFileSync(preferences, 'utf8'))).toMatchObject({ eulaAccepted: true })
    await pages.getByRole('heading', { name: 'Das ist das Rad' }).waitFor()
    await display.takePicture('first run slide')
    await pages.getByRole('button', { name: 'Weiter' }).click()
    await pages.getByRole('heading', { name: 'Bringen Sie Ihre Klasse zusammen' }).waitFor()
    // Jumps from the second slide to the last by its title, where there is nothing left to go on
    // to.
    await pages.getByRole('button', { name: 'Aufnehmen und teilen' }).click()
    await pages.getByRole('heading', { name: 'Aufnehmen und teilen' }).waitFor()
    await expect.poll(() => pages.getByRole('button', { name: 'Weiter' }).isDisabled()).toBe(true)
    await display.takePicture('first run last slide')
    await pages.getByRole('button', { name: 'Los geht’s' }).click()
    const wheel = await findPage('wheel')
    await wheel.getByRole('button', { name: 'Rad öffnen' }).waitFor()
    // Closing the wheel ends the shell, which settles the promise kept from the start.
    await wheel.close()
    expect(await firstStart).toBe(0)

    const secondStart = startShell()
    const nextWheel = await findPage('wheel')
    await nextWheel.getByRole('button', { name: 'Rad öffnen' }).waitFor()
    await nextWheel.close()
    expect(await secondStart).toBe(0)
  },
  // Three starts of the whole shell.
  120_000,
)
