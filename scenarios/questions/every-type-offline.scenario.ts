/*
 * Writes the questions in the shell's offline builder, saves them to a file, closes the builder
 * and opens the file again from the Apps panel. What `writeEveryType` returns is kept in `shown`
 * and compared with the reopened builder. The picture's own width tells which image is there: 320
 * for the dropped one, 400 for the one from the disk.
 */
import { join } from 'node:path'
import type { Locator, Page } from 'playwright-core'
import sharp from 'sharp'
import { button } from '../support/builderPage.ts'
import { dropPicture, expectEveryType, writeEveryType } from '../support/everyQuestion.ts'
import { expect, openPanel, pressLast, shellScenario } from '../support/shellHarness.ts'

const BUILDER = /assessment-builder-offline/

function untilWide(place: Page | Locator, width: number): Promise<void> {
  const image = place.getByRole('img', { name: 'Image to label' })
  return expect.poll(() => image.evaluate((each: HTMLImageElement) => each.naturalWidth)).toBe(width)
}

shellScenario(
  'a question of every type is written into a file, with a picture from the disk',
  async ({ openShell, findPage, controls, dataFolder }) => {
    const [picture, file] = ['Sea.png', 'Types.ove'].map((name) => join(dataFolder, name))
    await sharp({ create: { width: 400, height: 200, channels: 3, background: 'teal' } })
      .png()
      .toFile(picture!)
    await openShell('http://localhost:9')
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Apps')
    await button(wheel, 'Create new').click()
    await button(wheel, 'Assessment').click()
    const builder = await findPage(BUILDER)
    const shown = await writeEveryType(builder, async (question) => {
      await dropPicture(question)
      await untilWide(question, 320)
      // The answer is given before the click that asks for a file, so it is ready when the dialog
      // comes.
      await controls.answerDialog(picture)
      await button(question, 'Replace Image').click()
      await untilWide(question, 400)
    })

    await button(builder, 'Exit').click()
    await controls.answerDialog(file)
    // Listening starts before the click; a builder that closed at once would otherwise be missed
    // and the wait would never end.
    const closed = builder.waitForEvent('close')
    await pressLast(button(builder.getByRole('dialog'), 'Save'))
    await closed

    await openPanel(wheel, 'Apps')
    await wheel.getByRole('button', { name: 'Types' }).click()
    const again = await findPage(BUILDER)
    await button(again.getByRole('alertdialog'), 'Edit').click()
    await expectEveryType(again, shown)
    await untilWide(again, 400)
  },
)
