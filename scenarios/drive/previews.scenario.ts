/*
 * Previews are checked in the details beside the drive's list and in the full-size dialog that
 * opens from there. Lessons are turned by button, key and finger, and have to show what the
 * viewer's role may see. Two scenarios store their own material straight in the school's database
 * before the page opens, so that the list has it from the start. The last ones make sure that
 * foreign markup and scripts stay shut off from the page, and that a preview arriving late doesn't
 * push the rest of the panel about.
 */
import type { Locator, Page } from 'playwright-core'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { opHide, opShow } from '#lesson/model/actions/runtime.ts'
import { addEntry } from '#tenant-server/src/resources/drive/core/addEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { zipOf } from '#tenant-server/src/resources/imports/testImports.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { button, shape, text } from '../support/builderPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { fingerDrag, pointOf } from '../support/touch.ts'
import { uploadsOn } from '../support/uploadsWindow.ts'

const tab = (page: Page, name: string) => page.getByRole('tab', { name })

scenario(
  'a lesson is paged through beside the list, and goes on in full size from the same card',
  async ({ visit }) => {
    const page = await visit({ as: 'teacher', route: 'drive' })
    const drive = driveOf(page)
    await drive.select('Fractions')
    await drive.details.getByText('Equal parts of a whole').waitFor()
    await button(drive.details, 'Next').click()
    await drive.details.getByText('Three of four equal parts').waitFor()
    expect(await findBarriers(page)).toEqual([])
    await takePicture(page, 'drive/preview-lesson')

    await drive.act('Preview')
    const dialog = page.getByRole('dialog', { name: 'Fractions' })
    // The dialog has to open at the second card, where the panel had got to; had it started over,
    // this text would not be found.
    await dialog.getByText('Three of four equal parts').click()
    await page.keyboard.press('End')
    await dialog.getByText('Comparing fractions', { exact: true }).waitFor()
    await takePicture(page, 'drive/preview-lesson-full')
    await page.keyboard.press('Escape')
    await tab(page, 'Description').click()
    await drive.details.getByRole('tabpanel').getByText('Equal parts, naming fractions').waitFor()
  },
)

scenario('on a phone a finger turns the cards', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive', screen: 'phone', touch: true })
  const drive = driveOf(page)
  await drive.select('Fractions')
  await drive.details.getByText('Equal parts of a whole').waitFor()
  await takePicture(page, 'drive/preview-lesson-phone')
  const { x, y } = await pointOf(page.locator('.ov-card-previewer__card'))
  // The finger moves 200 pixels to the left at one height, from 100 right of the point to 100 left
  // of it, which turns to the next card.
  await fingerDrag(page, { x: x + 100, y }, { x: x - 100, y })
  await drive.details.getByText('Three of four equal parts').waitFor()
})

scenario('a student’s own copy hides what her class hasn’t seen yet', async ({ visit, school }) => {
  // Playing the card hides the text through its own action, and a click on the shape shows it
  // again. So the text tells whether the actions take effect in a preview.
  const answer = { blob: { targetId: 'four', content: 'Four', actions: { play: [opHide('four')] } } }
  const trigger = { type: 'CLICK', success: [opShow('four')] }
  // Stores the lesson as the given user before visiting as that user, so each looks at a copy of
  // their own with the same content.
  const open = async (as: 'student1' | 'teacher') => {
    const shower = {
      ...shape(`show-${as}`, 'rect', { left: 300, top: 60 }),
      blob: { url: 'rect', actions: { trigger } },
    }
    const sum = { type: 'TEACHER' as const, components: [{ ...text(`answer-${as}`, 'Four'), ...answer }, shower] }
    // Neither viewer has the segment counted as a card. The teacher gets the sum and the hidden
    // card, "Card 1 of 2"; the student gets the sum alone, "Card 1 of 1".
    storeLesson(actorFor(school.db, as), {
      name: 'Two and two',
      cards: [{ type: 'SEGMENT' }, sum, { type: 'TEACHER', visible: false }],
    })
    const page = await visit({ as, route: 'drive' })
    await driveOf(page).select('Two and two')
    return page
  }
  const teacher = driveOf(await open('teacher'))
  await teacher.details.getByText('Card 1 of 2').waitFor()
  // The teacher sees the answer without clicking the shape, although its play action would hide
  // it.
  await teacher.details.getByText('Four').waitFor()

  const page = await open('student1')
  const student = driveOf(page)
  await takePicture(page, 'drive/preview-own-copy')
  await student.act('Preview')
  const dialog = page.getByRole('dialog', { name: 'Two and two' })
  const buttonIn = (place: Locator) => button(place, 'Rect')
  for (const place of [student.details, dialog]) {
    await place.getByText('Card 1 of 1').waitFor()
    // The shape has to be there before the text is counted, because a card that isn't drawn yet
    // would have no "Four" either.
    await buttonIn(place).waitFor()
    expect(await place.getByText('Four').count()).toBe(0)
  }
  // Clicked in the dialog only, after both places were found to hide the answer.
  await buttonIn(dialog).click()
  await dialog.getByText('Four').waitFor()
})

scenario('neither a description nor a widget reaches the page or the session', async ({ visit, school, tolerate }) => {
  tolerate(/login\/user/)
  // The image can't load, so its onerror would set a flag on the top window if the markup were
  // taken as it is. The words behind it show that the description itself is displayed.
  const description = '<img src="data:," onerror="top.hasRun = true">About dice'
  addEntry(actorFor(school.db, 'admin'), { objectType: 'SCRIBORA', name: 'Pack', properties: { description } })
  const page = await visit({ as: 'admin', route: 'drive' })
  const [drive, uploads] = [driveOf(page), uploadsOn(page)]
  await drive.select('Pack')
  await tab(page, 'Description').click()
  await drive.details.getByRole('tabpanel').getByText('About dice').waitFor()

  // The widget asks for the session with credentials and writes down the answer, or "refused" if
  // the request fails, followed by its own origin.
  const content = await zipOf({
    'index.html': '<img src="art/six.svg" alt="Six"><p></p><script type="module" src="ask.js"></script>',
    'art/six.svg':
      '<svg xmlns="http://www.w3.org/2000/svg" width="60" height="60"><circle cx="30" cy="30" r="20"/></svg>',
    'ask.js': `const answer = await fetch('/fundara/login/user', { credentials: 'include' }).then((one) => one.text(), () => 'refused')
      document.querySelector('p').textContent = answer + ' at ' + origin`,
  })
  await uploads.choose(() => button(page, 'Upload').click(), { name: 'Dice.zip', content })
  await uploads.until('Dice.zip', 'Uploaded')
  await drive.select('Dice')
  const widget = drive.details.frameLocator('iframe')
  // An origin of "null" is what a frame cut off from its server's origin reports, and "refused"
  // means that the request was rejected, not merely answered with an error.
  await widget.getByText('refused at null').waitFor()
  // 60 is the width given in art/six.svg, so files within the pack still load by their relative
  // paths despite the separation.
  await expect
    .poll(() => widget.getByRole('img').evaluate((picture: HTMLImageElement) => picture.naturalWidth))
    .toBe(60)
  // Asked at the end, when both the description and the widget have been on the page and had their
  // chance to run.
  expect(await page.evaluate(() => 'hasRun' in window)).toBe(false)
})

scenario(
  'what stands below a lesson’s picture is there already before that has come, also on a phone',
  async ({ visit }) => {
    for (const screen of ['phone', 'laptop'] as const) {
      const page = await visit({ as: 'teacher', route: 'drive', screen })
      // The preview's script is held until bringPicture is called, which gives time to measure the
      // panel without it. Each screen gets a promise of its own.
      const { promise: picture, resolve: bringPicture } = withResolvers<void>()
      await page.route('**/DrivePreviewFactory-*.js', async (route) => {
        await picture
        await route.continue()
      })
      const { details, select } = driveOf(page)
      await select('Fractions')
      // Measures how far down the button below the picture stands, not how tall it is. An
      // invisible button has no bounding box, and reading y then throws.
      const heightOf = async () => (await details.getByRole('button', { name: 'Edit lesson' }).boundingBox())!.y
      const before = await heightOf()
      bringPicture()
      await details.getByText(/Card 1 of 5/).waitFor()
      // A shift in either direction counts, with room for rounding: from 412 to 413.5 passes, from
      // 412 to 414 doesn't.
      expect(Math.abs((await heightOf()) - before)).toBeLessThan(2)
    }
  },
)
