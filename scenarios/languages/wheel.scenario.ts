/*
 * Takes the desktop shell's wheel through a whole session in six locales: signed out, choosing the
 * school, signing in, opening its panels and going on to the web page. LanguageWalk looks at the
 * texts at each stop and presses buttons by their English names, whatever the language shown. The
 * steps build on one another, as the panels are visited after the sign-in has gone through. School
 * and walk have file scope and are shared by the locales.
 */
import { join } from 'node:path'
import { buildFolder } from '../../scripts/folders.mjs'
import { PASSWORD } from '../support/harness.ts'
import { LanguageWalk } from '../support/LanguageWalk.ts'
import { StorySchool } from '../support/StorySchool.ts'
import { expect, shellScenario } from '../support/shellHarness.ts'

const PANELS = ['Apps', 'Screenshot', 'Class', 'Send', 'Poll', 'Menu']

const story = shellScenario
  .extend('school', { scope: 'file' }, async ({ desktopColor: _ }, { onCleanup }) => {
    // Runs on the built web folder, so the plugin has to be built before this scenario.
    const school = await StorySchool.open({ write: () => {}, webFolder: join(buildFolder, 'plugins/orvanta') })
    onCleanup(() => school.close())
    return school
  })
  .extend('walk', { scope: 'file' }, ({ school, display }) => {
    return new LanguageWalk(school, (_, name) => display.keepPicture(name))
  })

story.for(['en-US', 'de-DE', 'fi-FI', 'ar-EG', 'th-TH', 'ja-JP'])(
  'the wheel, its panels and the page that it opens speak the language of %s',
  async (locale, { openShell, findPage, school, walk }) => {
    // The wheel is opened with the full locale, but texts go by language: 'de-DE' gives 'de'.
    const language = locale.split('-')[0]!
    await openShell(school.url, locale)
    const wheel = await findPage('wheel')
    await walk.begin(wheel, language)
    // Waits until the wheel has stopped turning before it presses. 'attached' asks for the state
    // alone, whether or not the element is visible.
    const press = async (name: string) => {
      await wheel.locator('.wheel:not(.is-moving)').waitFor({ state: 'attached' })
      await walk.press(wheel, name)
    }
    await press('Open the wheel')
    await walk.look(wheel, 'wheel ring')
    await press('Poll')
    await walk.look(wheel, 'wheel signed out')
    await press('Sign in')
    await walk.look(wheel, 'wheel school')
    await press('Save')
    // The password field shows that the sign-in form has replaced the choice of school.
    await wheel.locator('input[type=password]').waitFor()
    await walk.look(wheel, 'wheel sign in')
    await wheel.locator('input').first().fill('teacher')
    await wheel.locator('input[type=password]').fill(PASSWORD)
    await wheel.keyboard.press('Enter')
    // Sign-in has gone through once this status is there; the panels must not be opened earlier.
    await wheel.locator('.login-status.no-students').waitFor({ state: 'attached' })
    await press('Close the wheel')
    for (const panel of PANELS) {
      await wheel.locator('.wheel:not(.is-moving)').waitFor({ state: 'attached' })
      await walk.open(wheel, panel)
      await walk.look(wheel, `wheel ${panel}`)
      // Closed again, so that the next panel is opened from the same state.
      await press('Close the wheel')
    }
    await press('Orvanta')
    // The address must carry `lang=`, which shows that the wheel passes its language on.
    const page = await findPage(/^http.*\/orvanta\/?\?.*lang=/)
    await expect.poll(() => page.evaluate(() => document.documentElement.lang)).toBe(language)
  },
)
