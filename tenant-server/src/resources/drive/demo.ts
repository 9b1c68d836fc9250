import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import waterCycle from '../marketplace/drawings/water-cycle.svg?raw'
import { addEntry } from './core/addEntry.ts'
import { addFileEntry } from './core/addFileEntry.ts'
import { addSharedFolder, setMembers } from './core/members.ts'

const DAY = 24 * 60 * 60_000

/** A few folders in the teacher's drive, and one that she shares with her colleague. */
export function addDemoDrive({ db, files, now, teacherId, teacher2Id }: DemoSchool): void {
  const daysAgo = (days: number) => ({
    db,
    now: now - days * DAY,
    user: findUser(db, teacherId)!,
    newId: generateHouseId,
  })
  const science = addEntry(daysAgo(30), { objectType: 'CATEGORY', name: 'Science' })
  addEntry(daysAgo(21), { objectType: 'CATEGORY', name: 'Worksheets', folderId: science.id })
  addFileEntry(daysAgo(9), files.add(waterCycle, { type: 'image/svg+xml', name: 'water-cycle.svg' }), {
    name: 'The water cycle',
    folderId: science.id,
    properties: { tags: 'water,weather' },
  })
  addEntry(daysAgo(4), {
    objectType: 'URL',
    name: 'Clouds from above',
    folderId: science.id,
    properties: {
      url: 'https://example.org/clouds',
      description: 'Satellite pictures of this week’s weather.',
      tags: 'weather',
    },
  })
  const team = addSharedFolder(daysAgo(14), 'Mathematics team')
  setMembers(db, team, [teacher2Id])
  addEntry(daysAgo(14), { objectType: 'CATEGORY', name: 'Grade 5', folderId: team.id })
}
