/*
 * Reads a Japanese font from an installed package in Node and registers it in the document that
 * the page shows at that moment.
 */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import type { Page } from 'playwright-core'

const FONT = '@fontsource/noto-sans-jp/files/noto-sans-jp-japanese-400-normal.woff2'

/** Browsers of testing machines have no letters for Japanese. */
export async function addJapaneseFont(page: Page): Promise<void> {
  const font = await readFile(createRequire(import.meta.url).resolve(FONT), 'base64')
  await page.evaluate(async (data) => {
    const face = new FontFace(
      'Noto Sans JP',
      Uint8Array.from(atob(data), (sign) => sign.charCodeAt(0)),
    )
    // The face belongs to this document, so a reload or navigation loses it.
    document.fonts.add(await face.load())
  }, font)
}
