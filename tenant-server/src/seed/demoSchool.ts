import { generateHouseId } from '#foundation/users/houseIds.ts'
import { hashPassword, PASSWORD_COST } from '../auth/passwords.ts'
import { ROLE_IDS } from '../auth/roles.ts'
import { addUser, type NewUser } from '../auth/users.ts'
import { addDemoDelivery } from '../resources/assessmentEngine/demo.ts'
import { addDemoAssessments } from '../resources/assessments/demo.ts'
import { addDemoAssignments } from '../resources/assignments/demo.ts'
import { addDemoBadges } from '../resources/badges/demo.ts'
import { addDemoClasses } from '../resources/classes/demo.ts'
import { renameSchool } from '../resources/configuration/school.ts'
import { addDemoDrive } from '../resources/drive/demo.ts'
import { addDemoFeed } from '../resources/feed/demo.ts'
import { addDemoBanks } from '../resources/itemBanks/demo.ts'
import { addDemoActivities } from '../resources/learningActivities/demo.ts'
import { addDemoLesson } from '../resources/lessons/demo.ts'
import { addDemoMarketplace } from '../resources/marketplace/demo.ts'
import { addDemoNotebook } from '../resources/notebooks/demo.ts'
import { addDemoPacks } from '../resources/packs/demo.ts'
import { addDemoEvents } from '../resources/planner/demo.ts'
import { addDemoPolls } from '../resources/polls/demo.ts'
import { addDemoProfiles } from '../resources/profile/demo.ts'
import { addDemoHistory } from '../resources/reports/demo.ts'
import { addDemoSchools } from '../resources/schools/demo.ts'
import { addDemoImport } from '../resources/userImports/demo.ts'
import type { School } from './schoolBasics.ts'

/** What the parts of the demo school are made with; each resource adds its own after the accounts stand. */
export interface DemoSchool extends School {
  teacherId: string
  /** A colleague who teaches only "Science 5", together with the teacher. */
  teacher2Id: string
  adminId: string
  /** Sells in the marketplace. */
  publisherId: string
  studentIds: readonly string[]
}

/** In this order: later parts may read what earlier ones have stored. */
const PARTS: readonly ((school: DemoSchool) => void)[] = [
  ({ db }) => renameSchool(db, 'Demo School'),
  addDemoSchools,
  addDemoProfiles,
  addDemoClasses,
  addDemoImport,
  addDemoDrive,
  addDemoLesson,
  addDemoActivities,
  addDemoPolls,
  addDemoAssessments,
  addDemoDelivery,
  addDemoEvents,
  addDemoPacks,
  addDemoBadges,
  addDemoFeed,
  addDemoNotebook,
  addDemoAssignments,
  addDemoBanks,
  addDemoMarketplace,
]

type DemoAccount = Pick<NewUser, 'login' | 'type' | 'firstName' | 'lastName' | 'roleIds' | 'userIsPublisher'>

/** They share one password. */
export const DEMO_ACCOUNTS: readonly DemoAccount[] = [
  { login: 'teacher', type: 'STAFF', firstName: 'Maya', lastName: 'Lindqvist' },
  { login: 'teacher2', type: 'STAFF', firstName: 'Ravi', lastName: 'Moreau' },
  { login: 'admin', type: 'STAFF', firstName: 'Tomas', lastName: 'Okafor', roleIds: [ROLE_IDS.ADMINISTRATOR] },
  { login: 'publisher', type: 'STAFF', firstName: 'Noor', lastName: 'Albright', userIsPublisher: true },
  { login: 'student1', type: 'STUDENT', firstName: 'Amara', lastName: 'Novak' },
  { login: 'student2', type: 'STUDENT', firstName: 'Ben', lastName: 'Castillo' },
  { login: 'student3', type: 'STUDENT', firstName: 'Chloe', lastName: 'Tanaka' },
]

/** Classmates without a password, who join as guests. */
const GUESTS: readonly DemoAccount[] = [
  { login: 'student4', type: 'STUDENT', firstName: 'Dana', lastName: 'Haddad' },
  { login: 'student5', type: 'STUDENT', firstName: 'Elias', lastName: 'Sorensen' },
]

export interface DemoOptions extends Pick<School, 'db' | 'files'> {
  /** The one password of all accounts. */
  password: string
  passwordCost?: number
  now?: number
  /** With five weeks of use and scores for the reports. Tests do without, and count what they make themselves. */
  withHistory?: boolean
}

/** Fills an empty store with a school to try things out. False, and nothing changed, when the store has users. */
export async function seedDemoSchool(options: DemoOptions): Promise<boolean> {
  const { db, files, password, passwordCost = PASSWORD_COST, now = Date.now() } = options
  if (db.one('SELECT 1 FROM account')) return false
  const hashes = await Promise.all(DEMO_ACCOUNTS.map(() => hashPassword(password, passwordCost)))
  return db.together(() => {
    const ids = [...DEMO_ACCOUNTS, ...GUESTS].map((account, index) => {
      const id = generateHouseId()
      const email = `${account.login}@demo-school.example`
      addUser(db, { ...account, id, email, password: hashes[index] ?? null, termsAcceptedAt: now })
      return id
    })
    const [teacherId = '', teacher2Id = '', adminId = '', publisherId = '', ...studentIds] = ids
    const parts = options.withHistory ? [...PARTS, addDemoHistory] : PARTS
    for (const add of parts) add({ db, files, now, teacherId, teacher2Id, adminId, publisherId, studentIds })
    return true
  })
}
