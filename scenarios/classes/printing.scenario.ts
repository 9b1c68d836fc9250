import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { classPageOf } from '../support/classPage.ts'
import { expect, scenario } from '../support/harness.ts'

scenario("a class's page is printed to its end, and without the menus beside it", async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { open } = classPageOf(page)
  await open('Maths 5B', 'Class home')
  const last = page.getByText('you bring the scissors and the coloured paper on Thursday')
  await last.waitFor()
  const paper = await getDocument({ data: new Uint8Array(await page.pdf({ format: 'A4' })) }).promise
  const sheets = Array.from({ length: paper.numPages }, async (_, at) => {
    const { items } = await (await paper.getPage(at + 1)).getTextContent()
    return items.map((item) => ('str' in item ? item.str : '')).join(' ')
  })
  const text = (await Promise.all(sheets)).join(' ').replace(/\s+/g, ' ')
  expect(text).toContain('you bring the scissors')
  expect(text).not.toContain('Leaderboard')
})
