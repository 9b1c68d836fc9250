/*
 * Fills the demo school with three badges in a new drive folder and a handful of awards in MATH5.
 * It goes through addEntry, saveBadge and awardBadges with actors whose clock is set back, so the
 * records come about by the same steps as those of requests. The order is fixed: folder, badges,
 * then awards, since each step needs ids from the one before.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { findClassByCode } from '../classes/records.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { awardBadges } from './awards.ts'
import brightIdea from './pictures/bright-idea.png?inline'
import helpingHand from './pictures/helping-hand.png?inline'
import tooLoud from './pictures/too-loud.png?inline'
import { saveBadge } from './saveBadge.ts'

const DAY = 24 * 60 * 60_000

/** Three badges in the teacher's drive, which Maths 5B has earned this week and the last. */
export function addDemoBadges({ db, files, now, teacherId, studentIds }: DemoSchool): void {
  // What is done with this actor is dated that many days back: the badges at 45 days come before
  // the awards at 7 and 0.
  const daysAgo = (days: number) => ({
    db,
    now: now - days * DAY,
    user: findUser(db, teacherId)!,
    newId: generateHouseId,
  })
  const parentCategoryObjectId = addEntry(daysAgo(45), { objectType: 'CATEGORY', name: 'Badges' }).id
  // saveBadge doesn't check the values it gets; for requests BADGE_FIELDS has done so before. What
  // is written here has to keep to those limits by itself.
  const add = (name: string, points: number, badgeImageData: string, look: object) => {
    const sent = {
      name,
      points,
      badgeImageData,
      badgeMetadata: JSON.stringify({ ...look, badgeText: name }),
      parentCategoryObjectId,
    }
    return saveBadge(daysAgo(45), files, sent).objectId
  }
  const idea = add('Bright idea', 3, brightIdea, {
    badgeShape: 'SEAL',
    imageId: 'lightbulb',
    lightColor: '#FFCE54',
    darkColor: '#F6BB42',
  })
  const help = add('Helping hand', 2, helpingHand, {
    imageId: 'handshake',
    lightColor: '#48CFAD',
    darkColor: '#37BC9B',
  })
  const noise = add('Too loud', -1, tooLoud, {
    badgeShape: 'SHIELD_INSET_CORNER',
    imageId: 'megaphone',
    lightColor: '#FC6E51',
    darkColor: '#E9573F',
  })

  const section = findClassByCode(db, 'MATH5')!.id
  const [amara = '', ben = '', chloe = '', dana = '', elias = ''] = studentIds
  const award = (days: number, id: string, notes: string, ...students: string[]) =>
    awardBadges(daysAgo(days), {
      section,
      badges: [{ id }],
      persons: students.map((id) => ({ id })),
      personGroups: [],
      notes,
    })
  // Amara ends with 2 + 3 = 5 points and Elias with 3 - 1 = 2. The awards of day 0 share one time,
  // so listAwards puts those of the later calls first.
  award(7, help, 'Tidied up the fraction circles.', amara, dana)
  award(7, idea, '', elias)
  award(0, idea, 'Found a second way to compare thirds and quarters.', amara, chloe)
  award(0, help, 'Explained the homework to a classmate.', ben, chloe)
  award(0, noise, '', elias)
}
