import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Lets the shell that keeps its data here start straight to the wheel, as on every day but the first.
 * @param {string} dataFolder */
export function acceptAgreement(dataFolder) {
  mkdirSync(dataFolder, { recursive: true })
  writeFileSync(join(dataFolder, 'preferences.json'), JSON.stringify({ eulaAccepted: true }))
}
