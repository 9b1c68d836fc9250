import { post } from '#foundation/rest/post.ts'
import { changedFields } from '#foundation/utils/changedFields.ts'
import { ProfileService } from '#marketplace/publishing/ProfileService.ts'
import type { ChosenSchool, SchoolRecord } from '#tenant-server/contract/schools.ts'
import type { Profile } from './Profile.ts'
import { PUBLISHER_TEXTS } from './profileRules.ts'
import { getEditSectionsTree } from './sectionTree.ts'

/** They are stored when they are chosen. */
const PICTURES = ['avatarPath', 'logoPath']
const OF_PUBLISHERS = [...Object.keys(PUBLISHER_TEXTS), 'bannerPath']

/** The account editor's requests. A saved profile comes back as it is stored. */
export const AccountEditorService = {
  getEditSectionsTree,
  // Without its empty values the record holds no blanks in the place of a yes or no.
  getProfile: () => ProfileService.getBasicProfile() as Promise<Profile>,
  saveTeacherProfile: (profile: Profile, stored?: object) => save(profile, stored, [...PICTURES, ...OF_PUBLISHERS]),
  savePublisherProfile: (profile: Profile, stored?: object) => save(profile, stored, PICTURES),
  saveEmailOptInPreference: (optIn: boolean) => post('/profile/saveEmailOptIn', { optIn }),

  getSchools: () => post<SchoolRecord[]>('/profile/findSchools', {}),
  saveSchools: (schools: readonly ChosenSchool[]) => post<SchoolRecord[]>('/profile/saveSchools', { schools }),
  findSchools: (keywords: string) =>
    post<SchoolRecord[]>('/school/findSchoolsByKeywords', { keywords, pageNumber: 0, pageSize: 20 }),
}

/** Sends what was changed. */
function save(profile: Profile, stored: object | undefined, leftOut: readonly string[]): Promise<Profile> {
  const changes = Object.entries(changedFields(profile, stored)).filter(([name]) => !leftOut.includes(name))
  return post('/profile/save', { ...Object.fromEntries(changes), globalId: profile.globalId })
}
