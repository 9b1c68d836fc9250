import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { StorySchool } from '../scenarios/support/StorySchool.ts'
import { Device } from './together/Device.ts'
import { bundleProperties, plannerEvent, studentNames } from './together/forms.ts'
import { homeworkText } from './together/homeworkText.ts'
import { itemBank } from './together/itemBank.ts'
import { notebookPage } from './together/notebookPage.ts'
import type { Kind } from './together/Play.ts'
import { sharedLesson } from './together/sharedLesson.ts'
import { testAnswers } from './together/testAnswers.ts'

/**
 * Plays two devices at one record, for each kind of record, with random writing, breaks, lost answers and a server that
 * goes down. What a page has called saved has to be there in the end, once. `npm run robot -- MINUTES KIND SEED`: without
 * a kind it plays them all; the seed is the one that it has printed for what was missing or doubled.
 */

const KINDS: Record<string, Kind> = {
  homeworkText,
  testAnswers,
  sharedLesson,
  notebookPage,
  itemBank,
  plannerEvent,
  bundleProperties,
  studentNames,
}
const ACTS = 40
/** They take no time, and half of them only move something on its way. */
const QUICK_ACTS = 150
const LONGEST_PAUSE = 30

const [length = '1', wantedKind, wantedSeed] = process.argv.slice(3)
const end = Date.now() + Number(length) * 60_000
const school = await StorySchool.open({ developmentControls: false })
const counts = { played: 0, failed: 0 }
try {
  for (let round = 0; round === 0 || (!wantedSeed && Date.now() < end); round++) {
    const seed = wantedSeed ?? `${Date.now()}`
    for (const [name, kind] of Object.entries(KINDS)) {
      if (wantedKind && name !== wantedKind) continue
      const faults = await play(kind, `${seed}/${name}`).catch((error: unknown) => [String(error)])
      counts.played += 1
      if (faults.length === 0) continue
      counts.failed += 1
      console.error(`${name}, seed ${seed}:\n  ${faults.join('\n  ')}`)
    }
  }
} finally {
  await school.close()
}
console.log(`${counts.played} records were played, ${counts.failed} with faults.`)
process.exit(counts.failed > 0 ? 1 : 0)

async function play(kind: Kind, seed: string): Promise<string[]> {
  const random = seededRandom(seed)
  const devices = [new Device(school.server.url), new Device(school.server.url)]
  const { act, settle, isQuick } = await kind(school, devices, random)
  for (let acts = 0; acts < (isQuick ? QUICK_ACTS : ACTS); acts++) {
    const place = random() < 0.5 ? 0 : 1
    const device = devices[place]!
    const chance = random()
    if (chance < 0.1) device.isOnline = !device.isOnline
    else if (chance < 0.15) device.isDeaf = !device.isDeaf
    else if (chance < 0.17) await school.restart()
    else await act(place)
    if (!isQuick) await new Promise((resolve) => setTimeout(resolve, random() * LONGEST_PAUSE))
  }
  for (const device of devices) Object.assign(device, { isOnline: true, isDeaf: false })
  return settle()
}
