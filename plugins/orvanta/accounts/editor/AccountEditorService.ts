import { post } from '#foundation/rest/post.ts'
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
  saveTeacherProfile: (profile: Profile) => save(profile, [...PICTURES, ...OF_PUBLISHERS]),
  savePublisherProfile: (profile: Profile) => save(profile, PICTURES),
  saveEmailOptInPreference: (optIn: boolean) => post('/profile/saveEmailOptIn', { optIn }),

  getSchools: () => post<SchoolRecord[]>('/profile/findSchools', {}),
  saveSchools: (schools: readonly ChosenSchool[]) => post<SchoolRecord[]>('/profile/saveSchools', { schools }),
  findSchools: (keywords: string) =>
    post<SchoolRecord[]>('/school/findSchoolsByKeywords', { keywords, pageNumber: 0, pageSize: 20 }),
}

function save(profile: Profile, leftOut: readonly string[]): Promise<Profile> {
  return post('/profile/save', Object.fromEntries(Object.entries(profile).filter(([name]) => !leftOut.includes(name))))
}
