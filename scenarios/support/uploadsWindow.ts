import type { Page } from 'playwright-core'

export interface ChosenFile {
  name: string
  content: Buffer | string
}

/** From its sources the server first has to read the program of its worker thread, which a busy machine does slowly. */
const CONVERTING = { timeout: 90_000 }

/** The window that lists uploads, and the ways in which files get there. */
export function uploadsOn(page: Page) {
  const window = page.getByRole('region', { name: 'Uploads' })
  const row = (name: string) => window.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) })
  return {
    window,
    row,
    until: (name: string, text: string) => row(name).getByText(text).waitFor(CONVERTING),
    close: () => window.getByRole('button', { name: 'Close' }).click(),
    /** Answers the file chooser that `open` brings up, and tells whether it takes several. */
    async choose(open: () => Promise<unknown>, ...files: ChosenFile[]) {
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), open()])
      await chooser.setFiles(files.map(({ name, content }) => ({ name, mimeType: '', buffer: Buffer.from(content) })))
      return chooser.isMultiple()
    },
    /** Drops files on the drive's list or another place. A number stands for so many empty bytes. */
    async drop(
      files: Record<string, Buffer | string | number>,
      place = page.getByRole('listbox', { name: 'Resources' }),
    ) {
      const contents = Object.entries(files).map(([name, content]) => ({
        name,
        content: typeof content === 'number' ? content : [...Buffer.from(content)],
      }))
      const dataTransfer = await page.evaluateHandle((list) => {
        const transfer = new DataTransfer()
        for (const { name, content } of list) transfer.items.add(new File([new Uint8Array(content as number)], name))
        return transfer
      }, contents)
      await place.dispatchEvent('drop', { dataTransfer })
    },
  }
}
