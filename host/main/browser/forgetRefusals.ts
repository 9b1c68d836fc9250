import { readFile, writeFile } from 'node:fs/promises'

interface Preferences {
  profile?: { content_settings?: { exceptions?: Record<string, Record<string, { setting?: unknown }>> } }
}

/** The browser's word for "Never allow". */
const REFUSED = 2

/**
 * Where the teacher has refused a site the camera or the microphone, it may ask again from now on: a window without an
 * address bar offers no way to change one's mind. The browser must not be running.
 */
export async function forgetRefusals(file: string): Promise<void> {
  const preferences: Preferences = JSON.parse(await readFile(file, 'utf8'))
  const exceptions = preferences.profile?.content_settings?.exceptions ?? {}
  let hasChanged = false
  for (const device of ['media_stream_camera', 'media_stream_mic']) {
    for (const [site, { setting }] of Object.entries(exceptions[device] ?? {})) {
      if (setting !== REFUSED) continue
      delete exceptions[device]![site]
      hasChanged = true
    }
  }
  if (hasChanged) await writeFile(file, JSON.stringify(preferences))
}
