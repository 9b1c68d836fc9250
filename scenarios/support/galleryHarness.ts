import type { Locator, Page } from 'playwright-core'
import { preview } from 'vite'
import { gallery } from '../../scripts/builds.mjs'
import { scenario } from './harness.ts'

export { expect, findBarriers, takePicture } from './harness.ts'

/** A story in the UI kit's gallery. */
export const story = scenario
  .extend('galleryUrl', { scope: 'file' }, async ({ school }, { onCleanup }) => {
    // The pickers read their lists from the story's school.
    const proxy = { '/fundara': { target: school.url, changeOrigin: true, headers: { Origin: school.url } } }
    const server = await preview({ ...gallery(), logLevel: 'warn', preview: { port: 0, host: '127.0.0.1', proxy } })
    onCleanup(() => server.close())
    return server.resolvedUrls!.local[0]!
  })
  .extend('open', ({ galleryUrl, visit }) => async (query = '', screen?: 'phone' | 'tablet', touch?: boolean) => {
    const page = await visit({ screen, touch, address: `${galleryUrl}${query}` })
    await page.locator('[data-kit]').first().waitFor()
    return page
  })

/** The section of an element. */
export const sample = (page: Page, name: string) => page.locator(`[data-kit="${name}"]`)

/** The calls that a sample has made, oldest first. */
export async function callsOf(section: Locator): Promise<string[]> {
  return ((await section.locator('.gallery-calls').textContent()) ?? '').split('\n').filter(Boolean)
}
