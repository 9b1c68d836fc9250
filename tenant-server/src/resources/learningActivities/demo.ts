/*
 * Fills the demo school with a flash card set and a folder of games, all owned by its teacher.
 * Each form is converted and read by the fields of an activity, then its picture names are
 * exchanged for file ids, and only then is it stored.
 */
import { convertFromBuilder } from '#activities/document/builderForm.ts'
import type { LearningActivityBuilderForm } from '#activities/document/LearningActivity.ts'
import { encodeToDB } from '#activities/document/records.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import { readFields } from '../../http/readFields.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { DEMO_GAMES } from './demoGames.ts'
import { changePictures } from './pictures.ts'
import { createActivity } from './saveActivity.ts'
import { ACTIVITY_FIELDS } from './shapes.ts'

const PICTURES = import.meta.glob<string>('./pictures/*.svg', { query: '?raw', import: 'default', eager: true })

/**
 * A key is both the English text and the name of the picture, so a new animal needs an SVG file of
 * the same name.
 */
const ANIMALS = {
  cat: 'le chat',
  dog: 'le chien',
  horse: 'le cheval',
  rabbit: 'le lapin',
  cow: 'la vache',
  bird: 'l’oiseau',
  fish: 'le poisson',
  butterfly: 'le papillon',
}

/** The teacher's activities. */
export function addDemoActivities({ db, files, now, teacherId }: DemoSchool): void {
  // Dated three days back, which is 259,200,000 milliseconds before the seed's `now`.
  const teacher = { db, now: now - 3 * 24 * 60 * 60_000, user: findUser(db, teacherId)!, newId: generateHouseId }
  const pictureIds = new Map<string, string>()
  const picture = (name: string) => {
    const file = { type: 'image/svg+xml', name: `${name}.svg`, ownerId: teacherId }
    // A picture is stored at its first use and shared afterwards: 'owl' stands in two games but
    // becomes one file.
    if (!pictureIds.has(name)) pictureIds.set(name, files.add(PICTURES[`./pictures/${name}.svg`]!, file).id)
    return pictureIds.get(name)!
  }
  const add = (form: LearningActivityBuilderForm, folderId?: string) => {
    const sent = readFields(ACTIVITY_FIELDS, encodeToDB(convertFromBuilder(form)))
    createActivity(teacher, changePictures(sent, picture), { folderId })
  }

  add({
    type: 'FLASH_CARD',
    name: 'Animals in French',
    description: 'Eight animals with their French names and articles.',
    blob: {
      theme: 'GREEN',
      content: Object.entries(ANIMALS).map(([animal, text]) => [{ text: animal, image: animal }, { text }]),
    },
  })
  // The folder has to exist before the games, which need its id. The flash cards above are added
  // without one.
  const folder = addEntry(teacher, { objectType: 'CATEGORY', name: 'Games' })
  for (const [type, game] of Object.entries(DEMO_GAMES)) add({ type, ...game }, folder.id)
}
