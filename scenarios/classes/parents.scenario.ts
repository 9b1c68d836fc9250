/*
 * Covers both ways to invite parents from the roster: a mail per student, whose link registers a
 * parent until the teacher removes that parent, and a printed sheet for the whole class. The mails
 * are read from `mails`, and the sheet is rendered to pixels and scanned, so what is checked is
 * what a parent would receive.
 */
import { readFile } from 'node:fs/promises'
import { createCanvas } from '@napi-rs/canvas'
import jsQR from 'jsqr'
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { classPageOf } from '../support/classPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

scenario.override('moreOptions', { parentAppUrl: 'https://skellan.example/' })

scenario('a teacher invites a parent, who registers by the link until it is taken back', async ({ visit, mails }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { open, button, detail, panel, answer } = classPageOf(page)
  await open('Maths 5B', 'Roster')
  await detail.getByText('r.castillo@family.example').waitFor()
  await takePicture(page, 'classes/a roster')
  await button('Invite parents').click()
  await page.getByRole('tab', { name: 'Whole class' }).click()
  // This address stays behind on the other tab. The send further down happens under "By student"
  // and must not include it.
  await panel.getByRole('textbox').fill('never@sent.example')
  await page.getByRole('tab', { name: 'By student' }).click()
  await panel.getByLabel('Ben Castillo').fill('a@b.example, nope')
  await button('Send').click()
  await panel.getByRole('alert').getByText('nope').waitFor()
  // One bad address holds back the whole send, so the good one next to it gets no mail either.
  expect(mails).toEqual([])
  await takePicture(page, 'classes/inviting parents')
  expect(await findBarriers(page)).toEqual([])
  await panel.getByLabel('Ben Castillo').fill('a@b.example')
  await button('Send').click()
  await detail.getByText('a@b.example').waitFor()
  // The array has to match in length as well, so exactly one mail went out.
  expect(mails).toMatchObject([{ to: 'a@b.example' }])

  // The link is the first run of non-space characters in the mail that begins with http.
  const address = /http\S+/.exec(mails[0]!.text)![0]
  const parent = await visit({ address, screen: 'phone' })
  await parent.getByLabel('Your name').fill('Alba Castillo')
  await parent.getByRole('button', { name: 'Confirm' }).click()
  await parent.getByText('You are now registered as a parent of Ben.').waitFor()
  await page.reload()
  await button('Remove Alba Castillo').click()
  await answer('Remove')
  await detail.getByText('Alba Castillo').waitFor({ state: 'detached' })
  // Removing the parent also ends the link she registered with, so the very address that worked
  // before must now be refused.
  await parent.goto(address)
  await parent.getByText('This link no longer works').waitFor()
})

scenario('the sheet is one Letter page whose QR code reads as the invite code', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { open, button } = classPageOf(page)
  await open('Maths 5B', 'Roster')
  await button('Invite parents').click()
  await page.getByRole('tab', { name: 'Whole class' }).click()
  const [download] = await Promise.all([page.waitForEvent('download'), button('Save a printable invitation').click()])
  expect(download.suggestedFilename()).toBe('Parent_invitation_Maths_5B.pdf')

  const pdf = await getDocument({ data: new Uint8Array(await readFile(await download.path())) }).promise
  const sheet = await pdf.getPage(1)
  // One page, with its corner at 0, 0 and a size of 612 by 792 points. At 72 points to the inch
  // that is 8.5 by 11 inches, which is Letter.
  expect([pdf.numPages, ...sheet.view]).toEqual([1, 0, 0, 612, 792])
  // Enlarged to 918 by 1188 pixels, which gives the scanner more pixels for each module of the
  // code.
  const viewport = sheet.getViewport({ scale: 1.5 })
  const canvas = createCanvas(viewport.width, viewport.height)
  await sheet.render({ canvas: canvas as never, viewport }).promise
  const { data, width, height } = canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height)
  const { code } = school.db.one<{ code: string }>("SELECT invite_code AS code FROM class WHERE code = 'MATH5'")!
  // `jsQR` gives null when it finds no code; the value is then undefined and the comparison fails
  // with a clear message instead of throwing.
  expect(jsQR(data, width, height)?.data).toBe(code)
})
