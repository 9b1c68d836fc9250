/*
 * Fills the drives of a demo school through the same functions that store real entries. The
 * teacher gets folders with files and a link, then a shared folder that her colleague joins, and
 * the colleague stores a lesson there and shares it with everybody. Each step runs as an actor
 * whose clock is set back by some days, so the entries carry different dates. Folders come before
 * what lies in them, as their ids are needed.
 */
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import waterCycle from '../marketplace/drawings/water-cycle.svg?raw'
import { addDemoFiles } from '../uploads/demo.ts'
import { addEntry } from './core/addEntry.ts'
import { addFileEntry } from './core/addFileEntry.ts'
import { addSharedFolder, setMembers } from './core/members.ts'
import { updateEntry } from './core/updateEntry.ts'

const DAY = 24 * 60 * 60_000

/** A few folders in the teacher's drive, and one that she shares with her colleague, who offers a lesson to all. */
export function addDemoDrive({ db, files, now, teacherId, teacher2Id }: DemoSchool): void {
  // The account is looked up anew for each actor; `daysAgo(30)` acts 2,592,000,000 ms before the
  // seed's `now`.
  const daysAgo = (days: number) => ({
    db,
    now: now - days * DAY,
    user: findUser(db, teacherId)!,
    newId: generateHouseId,
  })
  const science = addEntry(daysAgo(30), { objectType: 'CATEGORY', name: 'Science' })
  const worksheets = addEntry(daysAgo(21), { objectType: 'CATEGORY', name: 'Worksheets', folderId: science.id })
  addDemoFiles(daysAgo(12), files, worksheets.id)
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
  const grade = addEntry(daysAgo(14), { objectType: 'CATEGORY', name: 'Grade 5', folderId: team.id })

  // The spread keeps the clock of six days ago and replaces the teacher by her colleague, who
  // thereby becomes the lesson's author.
  const colleague = { ...daysAgo(6), user: findUser(db, teacher2Id)! }
  const cards = [
    textCard('Angles around us', 'Doors, clocks and scissors: where do two lines meet?'),
    textCard('Go and find', 'One right angle, one that is smaller and one that is larger.'),
  ]
  const lesson = { name: 'Angles around us', tags: 'geometry,angles', styles: { cardAspectRatio: '16:9' }, cards }
  // Protection and sharing are flags, so `updateEntry` leaves the lesson's date as it was stored.
  // With no shelf named, it files the lesson under the community itself.
  updateEntry(colleague, storeLesson(colleague, lesson, { folderId: grade.id }), {
    protected: true,
    sharing: 'EVERYONE',
  })
}

function textCard(title: string, line: string): NewCard {
  // Left 120 and width 1040 leave 120 free at the right of a card 1280 wide. The title ends at 220
  // + 140 = 360, just above the line at 370. The content goes into the markup as it is, so it must
  // be valid HTML.
  const text = (content: string, top: number, size: number) => ({
    type: 'text',
    styles: { left: 120, top, width: 1040, height: 140 },
    blob: { content: `<p><span style="font-size: ${size}px">${content}</span></p>` },
  })
  const styles = { width: 1280, height: 720, backgroundColor: '#fdf1dd' }
  return {
    type: CARD_TYPE.TEACHER,
    visible: true,
    styles,
    components: [text(`<strong>${title}</strong>`, 220, 88), text(line, 370, 40)],
  }
}
