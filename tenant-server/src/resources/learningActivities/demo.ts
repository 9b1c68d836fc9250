import { convertFromBuilder } from '#activities/document/builderForm.ts'
import type { BuilderBlob } from '#activities/document/LearningActivity.ts'
import { encodeToDB } from '#activities/document/records.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import { readFields } from '../../http/readFields.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { createActivity } from './saveActivity.ts'
import { ACTIVITY_FIELDS } from './shapes.ts'

const PICTURES = import.meta.glob<string>('./pictures/*.svg', { query: '?raw', import: 'default', eager: true })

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
  const teacher = { db, now: now - 3 * 24 * 60 * 60_000, user: findUser(db, teacherId)!, newId: generateHouseId }
  const picture = (name: string) =>
    files.add(PICTURES[`./pictures/${name}.svg`]!, { type: 'image/svg+xml', name: `${name}.svg`, ownerId: teacherId })
      .id
  const add = (type: string, name: string, description: string, blob: BuilderBlob) =>
    createActivity(
      teacher,
      readFields(ACTIVITY_FIELDS, encodeToDB(convertFromBuilder({ type, name, description, blob }))),
    )

  add('FLASH_CARD', 'Animals in French', 'Eight animals with their French names and articles.', {
    theme: 'GREEN',
    content: Object.entries(ANIMALS).map(([animal, text]) => [{ text: animal, image: picture(animal) }, { text }]),
  })
}
