import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { build } from 'vite'
import { gallery } from './builds.mjs'
import { buildFolder } from './folders.mjs'
import { step } from './steps.mjs'

/** Builds the UI kit's gallery for the scenarios, unless it is there: each build of the application removes the one before. */
export default async function ensureGallery() {
  if (process.env.WITHOUT_GALLERY || existsSync(join(buildFolder, 'gallery/index.html'))) return
  await step('Gallery', () => build({ ...gallery(), logLevel: 'warn' }))
}
