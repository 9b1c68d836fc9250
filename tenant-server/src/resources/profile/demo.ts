/*
 * Gives the demo school's teacher and publisher a filled-in profile. Both sets of details are
 * plain constants that are stored as JSON through setProfileColumn, while the publisher's logo and
 * banner go into columns of their own. The publisher is made the owner of the banner file.
 */
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'
import banner from './pictures/banner.svg?raw'
import logo from './pictures/logo.svg?raw'
import { type Details, setProfileColumn } from './records.ts'

/**
 * Subjects and levels are picked out of the reference lists, so whole records are stored, just as
 * a save through PROFILE_FIELDS does. A title that is not in the list drops out without an error.
 */
const TEACHER: Details = {
  professionalTitle: { id: 'TEACHER' },
  workLocationType: { id: 'ELEMENTARY' },
  roleStartYear: 2014,
  subjects: SUBJECT_LIST.filter(({ title }) => ['Mathematics', 'Science'].includes(title)),
  educationLevels: EDUCATION_LEVELS.filter(({ name }) => name === '5'),
  bio: 'I teach the fifth grade, and like mathematics best when it can be cut up, weighed or eaten.',
}

const PUBLISHER: Details = {
  companyName: 'Albright Learning',
  slogan: 'Lessons that are ready when you are.',
  websiteUrl: 'https://albright-learning.example',
  locationText: 'Portland, Oregon',
  bannerColor: '#14606b',
  description:
    '<p>We are four former teachers who write lessons and quizzes for the board. Each one is tried in a real class before it is published.</p>',
  otherInfo: '<p>Have you found a mistake, or do you miss a topic? Tell us in a review: we read them all.</p>',
}

/** The teacher has told a little of herself, and the publisher has dressed her page. */
export function addDemoProfiles({ db, files, teacherId, publisherId }: DemoSchool): void {
  // The file comes first, because its id is what banner_id holds.
  const picture = files.add(banner, { type: 'image/svg+xml', name: 'Banner.svg', ownerId: publisherId })
  setProfileColumn(db, teacherId, 'details', JSON.stringify(TEACHER))
  setProfileColumn(db, publisherId, 'details', JSON.stringify(PUBLISHER))
  // The logo is kept in the column itself as a data address, not as a file. btoa throws on
  // characters beyond Latin-1, so the SVG must have none.
  setProfileColumn(db, publisherId, 'logo', `data:image/svg+xml;base64,${btoa(logo)}`)
  setProfileColumn(db, publisherId, 'banner_id', picture.id)
}
