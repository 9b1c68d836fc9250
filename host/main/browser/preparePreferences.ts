import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { replaceFile } from '../replaceFile.ts'
import { firstPreferences } from './switches.ts'

interface Preferences {
  profile?: { content_settings?: { exceptions?: Record<string, Record<string, { setting?: unknown }>> } }
}

/** The browser's word for "Never allow". */
const REFUSED = 2

/**
 * Gives a new profile its settings, and again one whose file can't be read: the browser would go on without them, and
 * draw frames around all windows from then on. It must not be running.
 */
export async function preparePreferences(file: string): Promise<void> {
  const preferences = await readPreferences(file)
  if (!preferences) await replace(file, firstPreferences)
  else if (forgetRefusals(preferences)) await replace(file, preferences)
}

async function readPreferences(file: string): Promise<Preferences | undefined> {
  try {
    return JSON.parse(await readFile(file, 'utf8'))
  } catch (error) {
    if (error instanceof SyntaxError || (error as NodeJS.ErrnoException).code === 'ENOENT') return undefined
    throw error
  }
}

/**
 * Where the teacher has refused a site the camera or the microphone, it may ask again from now on: a window without an
 * address bar offers no way to change one's mind. Tells whether there was such a site.
 */
function forgetRefusals(preferences: Preferences): boolean {
  const exceptions = preferences.profile?.content_settings?.exceptions ?? {}
  let hasChanged = false
  for (const device of ['media_stream_camera', 'media_stream_mic']) {
    for (const [site, { setting }] of Object.entries(exceptions[device] ?? {})) {
      if (setting !== REFUSED) continue
      delete exceptions[device]![site]
      hasChanged = true
    }
  }
  return hasChanged
}

/** A full disk leaves the old ones. */
async function replace(file: string, preferences: object): Promise<void> {
  await mkdir(dirname(file), { recursive: true })
  await replaceFile(file, (newFile) => writeFile(newFile, JSON.stringify(preferences), { flush: true }))
}
