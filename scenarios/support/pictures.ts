import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { root } from '../../scripts/folders.mjs'

/** What goes well is photographed only for whoever asks: `PICTURES=yes npm run scenario -- NAME`. */
export const wantsPictures = Boolean(process.env.PICTURES)

/** Keeps a picture as `screenshots/NAME.png`. */
export async function storePicture(name: string, png: Buffer): Promise<void> {
  const file = join(root, 'screenshots', `${name.replace(/[^\w/ -]/g, '')}.png`)
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, png)
}
