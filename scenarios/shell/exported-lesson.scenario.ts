/*
 * Takes a lesson from a school's server to the offline builder by way of an exported file. The
 * test server stores a lesson with a picture and a document, a signed-in teacher downloads the
 * export, and the shell starts with that file as its argument. The story then checks that the
 * pictures come from local files and that later pages of the document can still be shown.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { startTestServer } from '#tenant-server/src/testServer.ts'
import { button } from '../support/builderPage.ts'
import { expect, shellScenario, takePicture } from '../support/shellHarness.ts'
import { cardOn } from '../support/stagePage.ts'

shellScenario(
  'a lesson that the school has exported opens with its picture and its document',
  async ({ startShell, findPage, dataFolder, display }) => {
    const school = await startTestServer()
    // Builds a component around a drive entry that the test server already holds under this name.
    // With a width of 300, left positions of 50 and 400 keep the two side by side: the first ends
    // at 350.
    const showing = (type: string, name: string, left: number) => {
      const { id } = school.db.one<{ id: string }>('SELECT object_id AS id FROM drive_entry WHERE name = ?', name)!
      const blob = { resourceId: id, url: downloadPath(id) }
      return { type, styles: { left, top: 50, width: 300, height: 400 }, blob, resource: { id } }
    }
    const components = [showing('image', 'The water cycle', 50), showing('document', 'Weather diary', 400)]
    const { objectId } = storeLesson(actorFor(school.db, 'teacher'), {
      name: 'Weather',
      cards: [{ type: 'TEACHER', components }],
    })
    const exported = await (await school.signIn('teacher')).download(`/lesson/export?lessonId=${objectId}`)
    const file = join(dataFolder, 'Weather.ovl')
    await writeFile(file, Buffer.from(await exported.arrayBuffer()))

    void startShell([file])
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'Weather' }).waitFor()
    // Addresses of the pictures that have really loaded. One that is pending or broken has a
    // naturalWidth of 0 and drops out, so the poll goes on until both are there.
    const loaded = () =>
      cardOn(builder)
        .locator('img')
        .evaluateAll((pictures: HTMLImageElement[]) =>
          pictures.flatMap(({ src, naturalWidth }) => (naturalWidth ? src : [])),
        )
    await expect
      .poll(loaded)
      .toEqual([expect.stringMatching(/^file:.*\.svg/), expect.stringMatching(/^file:.*_1\.png/)])

    // Its file has no picture of the other pages.
    await button(builder, 'Preview').click()
    const pages = builder.locator('.ov-lesson-presenter-preview .ov-card-document')
    await button(pages, 'Next').click()
    await button(pages, 'Next').click()
    const last = pages.getByRole('img', { name: 'Page 3 of 3' })
    // Page 1 came from a file, whereas this one has to arrive as a data address. Its natural
    // height shows that the picture was decoded, which the address alone would not.
    await expect.poll(() => last.getAttribute('src')).toMatch(/^data:image/)
    await expect.poll(() => last.evaluate((picture: HTMLImageElement) => picture.naturalHeight)).toBe(1920)
    await takePicture(display, builder, 'exported lesson')
  },
)
