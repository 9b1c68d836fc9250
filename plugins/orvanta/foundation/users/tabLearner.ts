import { CONSTANTS } from '../constants/CONSTANTS.ts'
import { ROUTES } from '../routing/ROUTES.ts'
import { LegacyStorageHelper } from '../utils/StorageHelper.ts'

const { SESSION_CODE, USER_ID, USER_NAME, USER_TOKEN } = CONSTANTS.STORAGE
const KEYS = [SESSION_CODE, USER_ID, USER_NAME, USER_TOKEN]
const OWN = 'learner'

/** `USER_NAME` is a guest's only. */
export type LearnerRecord = Partial<Record<(typeof KEYS)[number], string>>

/**
 * Who learns in this tab, and at which place of a class session. Children who share a device may have a tab each, and
 * tablets load one again when they need room. A new tab goes on as the latest learner of the device.
 */
export const tabLearner = {
  read: (): LearnerRecord => readOwn() ?? readLatest(),

  keep(learner: LearnerRecord): void {
    sessionStorage.setItem(OWN, JSON.stringify(learner))
    forgetLatest()
    for (const key of KEYS) if (learner[key]) LegacyStorageHelper.setValue(key, learner[key])
  },

  /** Leaves the device to a child who has come since in another tab. */
  forget(): void {
    const own = readOwn()
    sessionStorage.removeItem(OWN)
    if (own && own[USER_TOKEN] !== readLatest()[USER_TOKEN]) return
    forgetLatest()
  },

  /** Whether the page that is being loaded is a guest's in a class, whoever has signed in in another tab. */
  isGuestsPage: (): boolean =>
    location.hash.startsWith(`#!/${ROUTES.LEARNER_CLASS}/`) && Boolean(readOwn()?.[USER_NAME]),
}

function readOwn(): LearnerRecord | undefined {
  return JSON.parse(sessionStorage.getItem(OWN) ?? 'null') ?? undefined
}

function forgetLatest(): void {
  for (const key of KEYS) LegacyStorageHelper.removeValue(key)
}

function readLatest(): LearnerRecord {
  return Object.fromEntries(KEYS.map((key) => [key, LegacyStorageHelper.getValue<string>(key)]))
}
