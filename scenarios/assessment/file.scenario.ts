/*
 * Runs an assessment through its whole life in the desktop shell: built and saved to a local file
 * while nobody is signed in, reopened from that file, uploaded after signing in, then exported by
 * the server and opened once more. The outline read before the first save is the yardstick, and
 * both reopened builders must show an equal one. The 64 pixel wide picture is checked beside it,
 * to show that media travels with the questions. The steps build on each other, since the upload
 * needs the saved file and the export needs the uploaded assessment's id.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { vi } from 'vitest'
import { loadAssessment, questionsOf } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { PASSWORD, startTestServer } from '#tenant-server/src/testServer.ts'
import { buildFolder } from '../../scripts/folders.mjs'
import {
  chooseFrom,
  openQuestion,
  outlineOn,
  questionText,
  replaceText,
  summaryOf,
  writePassage,
} from '../support/assessmentPage.ts'
import { button } from '../support/builderPage.ts'
import { expect, openPanel, pressLast, shellScenario, takePicture } from '../support/shellHarness.ts'

// The keyring answers with no stored password and drops whatever is written, so a run neither
// depends on nor changes the machine's own credentials.
vi.mock('@napi-rs/keyring', () => ({
  AsyncEntry: class {
    getPassword = async () => undefined
    setPassword = async () => {}
  },
}))

const BUILDER = /assessment-builder-offline/

const pictureWidth = (page: Page) =>
  page
    .locator('main img')
    .first()
    .evaluate((picture: HTMLImageElement) => picture.naturalWidth)

/**
 * Waiting for the close event starts before the press, because a window that closed at once would
 * otherwise have fired it with nobody listening.
 */
async function exit(builder: Page): Promise<void> {
  const closed = builder.waitForEvent('close')
  await pressLast(button(builder, 'Exit'))
  await closed
}

shellScenario(
  'an assessment is written into a file without a school, uploaded later, and opened again from its export',
  async ({ openShell, findPage, controls, dataFolder, display }) => {
    const school = await startTestServer({ webFolder: join(buildFolder, 'plugins/orvanta') })
    const [picture, file, exported] = ['Whale.PNG', 'Whales.ove', 'Export.ove'].map((name) => join(dataFolder, name))
    await sharp({ create: { width: 64, height: 48, channels: 3, background: 'teal' } })
      .png()
      .toFile(picture!)
    await openShell(school.url)
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Apps')
    await button(wheel, 'Create new').click()
    await button(wheel, 'Assessment').click()

    const builder = await findPage(BUILDER)
    await replaceText(builder, 'Which is a whale?')
    await openQuestion(builder).getByRole('checkbox', { name: 'Option A is correct' }).check()
    await controls.answerDialog(picture)
    await button(builder, 'Attach a picture to Option A').click()
    // An image's natural width is 0 until it has loaded, so this polls until the 64 pixels drawn
    // above arrive.
    await expect.poll(() => pictureWidth(builder)).toBe(64)
    await writePassage(builder, 'Giants', 'Whales are large.')
    await button(builder.getByRole('complementary', { name: 'Passages' }), 'Close').click()
    await button(summaryOf(builder), 'Question').click()
    await expect.poll(() => outlineOn(builder)).toHaveLength(3)
    await openQuestion(builder)
      .getByRole('button', { name: /Question type/ })
      .click()
    await builder.getByRole('option', { name: 'Essay' }).click()
    await builder.locator('.mod-edit.essay').waitFor()
    await questionText(builder).fill('Describe it.')
    await chooseFrom(builder, button(builder, 'Section options'), 'Duplicate')
    // The outline doubles from 3 entries to 6, which shows that the section was copied along with
    // its contents.
    await expect.poll(() => outlineOn(builder)).toHaveLength(6)
    const outline = await outlineOn(builder)
    await button(builder, 'Preview').click()
    await builder.getByRole('dialog').getByText('Which is a whale?').waitFor()
    await takePicture(display, builder, 'assessment file preview')
    await button(builder.getByRole('dialog'), 'Close').click()

    await button(builder, 'Exit').click()
    await controls.answerDialog(file)
    const closed = builder.waitForEvent('close')
    await pressLast(button(builder.getByRole('dialog'), 'Save'))
    await closed

    await openPanel(wheel, 'Apps')
    await wheel.getByRole('button', { name: 'Whales' }).click()
    const again = await findPage(BUILDER)
    // Nobody has signed in yet, so delivering is refused with an alert, but the builder must still
    // hold the complete assessment afterwards.
    await button(again.getByRole('alertdialog', { name: 'Open Assessment' }), 'Deliver').click()
    await again.getByRole('alert').getByText("can't be uploaded").waitFor()
    expect(await outlineOn(again)).toEqual(outline)
    await button(openQuestion(again), 'Giants').waitFor()
    await expect.poll(() => pictureWidth(again)).toBe(64)
    await takePicture(display, again, 'assessment file')

    await openPanel(wheel, 'Poll')
    await button(wheel, 'Sign in').click()
    await button(wheel, 'Save').click()
    await wheel.getByLabel('User name').fill('teacher')
    await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
    await button(wheel, 'Sign in').click()
    await wheel.getByText('Choose a class to start').waitFor()
    await chooseFrom(again, button(again, 'Open menu'), 'Upload to Orvanta')
    await again.getByText('successfully uploaded').waitFor()
    await exit(again)

    const teacher = await school.signIn('teacher')
    // The highest rowid belongs to the row inserted last, which here is the upload.
    const { id } = school.db.one<{ id: string }>('SELECT id FROM assessment ORDER BY rowid DESC')!
    // The second question, the essay, is skipped. The third is the duplicate of the first, and it
    // has to point to the same passage.
    const [first, , copy] = questionsOf(await loadAssessment(teacher, id))
    expect(copy).toMatchObject({ passageId: first?.passage?.id, instructions: first?.instructions })
    const address = first?.activityOptions?.[0]?.metadata?.resourceUrl ?? ''
    // The stored address begins with a prefix that the download helper's paths go without, as the
    // export path below shows, so it is cut off first.
    expect((await teacher.download(address.replace('/fundara', ''))).headers.get('content-type')).toBe('image/png')

    const download = await teacher.download(`/assessment/export?assessmentId=${id}`)
    await writeFile(exported!, Buffer.from(await download.arrayBuffer()))
    await wheel.reload()
    await openPanel(wheel, 'Apps')
    await controls.answerDialog(exported)
    await button(wheel, 'Browse this computer').click()
    const third = await findPage(BUILDER)
    await button(third.getByRole('alertdialog'), 'Edit').click()
    expect(await outlineOn(third)).toEqual(outline)
    await expect.poll(() => pictureWidth(third)).toBe(64)
  },
)
