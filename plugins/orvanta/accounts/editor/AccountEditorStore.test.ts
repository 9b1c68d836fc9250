// @vitest-environment happy-dom
import { runInAction } from 'mobx'
import { afterEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root as texts } from '#strings/root.ts'
import { AccountEditorService } from './AccountEditorService.ts'
import { AccountEditorStore } from './AccountEditorStore.ts'
import { changeProfile } from './changeProfile.ts'
import type { Profile } from './Profile.ts'
import { type Audience, getEditSectionsTree, readPlace } from './sectionTree.ts'

// The store reads its texts from the shared `lang` object when it shows a notice or asks, so they
// must be filled in before a test runs.
Object.assign(lang, texts)
// Notices live in the document and spies on the shared service object, so both would leak into the
// next test.
afterEach(() => {
  clearNotices()
  vi.restoreAllMocks()
})

/**
 * The opt-in is a string in the record: 'false' has to become the boolean false, which a plain
 * truth test would get wrong.
 */
const STORED: Profile = { firstName: 'Maya', bio: 'Old', logoPath: 'logo', emailOptIn: 'false', hasPassword: true }
const NOTIFICATIONS = 4

/**
 * Opens a store with a loaded profile at the given section of the first group. The user must be
 * set first, because the store reads whether it is a publisher once, when it is built.
 */
async function open(sub = 0) {
  runInAction(() => {
    UserStore.user = UserSchema({ id: 'maya', userType: 'STAFF' })
  })
  const read = vi.spyOn(AccountEditorService, 'getProfile').mockResolvedValue(STORED)
  const store = new AccountEditorStore({ main: 0, sub }, () => {})
  await store.updateProfileFromDB()
  // Stands in for a drawn field, which reports its value and then that the form is dirty. Without
  // the second report a save would return at once and send nothing.
  const edit = (name: string, value: unknown) => {
    store.handleInputChange({ name, value })
    store.dirtyReport(true)
  }
  return { store, read, edit }
}

test('what is typed while the profile is read or saved stays', async () => {
  const { store, read, edit } = await open()
  read.mockResolvedValue({ ...STORED, firstName: 'Renamed' })
  // The read isn't awaited yet, so the edit falls between the question and its answer.
  const reloading = store.updateProfileFromDB()
  edit('bio', ' New ')
  await reloading
  expect(store.profileClone).toMatchObject({ firstName: 'Renamed', bio: ' New ' })

  const answer = withResolvers<Profile>()
  const save = vi.spyOn(AccountEditorService, 'saveTeacherProfile').mockReturnValue(answer.promise)
  // The second click finds the first save running and returns false, hence the single request
  // expected below.
  const saving = [store.handleSaveClick(), store.handleSaveClick()]
  edit('firstName', 'Mia')
  answer.resolve({ ...STORED, firstName: 'Renamed', bio: 'New' })
  await Promise.all(saving)
  expect(save).toHaveBeenCalledOnce()
  // The sent bio ' New ' was not touched again, so the stored 'New' replaces it. The first name
  // went from 'Renamed' to 'Mia' after sending, so it stays as an edit.
  expect([store.profile, store.profileClone]).toMatchObject([
    { firstName: 'Renamed' },
    { firstName: 'Mia', bio: 'New' },
  ])
})

// The logo is written to the stored profile as well as to the edited one, so Cancel, which copies
// the stored one back, restores only the bio.
test('a removed logo stays away after Cancel', async () => {
  const { store, edit } = await open()
  edit('logo', '')
  edit('bio', 'New')
  store.handleCancelClick()
  expect(store.profileClone).toMatchObject({ logoPath: '', bio: 'Old' })
})

// The preference is sent before the profile, so its failure ends the save before the profile
// request is made.
test('a preference that is not saved is told, and keeps the entries and the profile back', async () => {
  const { store, edit } = await open(NOTIFICATIONS)
  expect(store.emailOptInPrefClone).toBe(false)
  vi.spyOn(AccountEditorService, 'saveEmailOptInPreference').mockRejectedValue(new TypeError('offline'))
  const save = vi.spyOn(AccountEditorService, 'saveTeacherProfile')
  edit('emailOptIn', true)
  expect(await store.handleSaveClick()).toBe(false)
  expect(document.querySelector('.ov-notice.error')).not.toBeNull()
  expect(save).not.toHaveBeenCalled()
  expect(store).toMatchObject({ emailOptInPrefClone: true, emailOptInPref: false, formDirty: true })
})

// Each row gives a field, its reported value and the part of the record that must result. The rows
// for `ownDevice` and `countryId` also check that neighbouring values such as `sameClass` and the
// city survive.
test.each<[string, unknown, Profile]>([
  ['roleStartYear', 'defaultOption', { roleStartYear: 0 }],
  ['staffTitle', 0, { professionalTitle: { id: '' } }],
  ['ownDevice', '0', { classroom: { sameClass: true, bringDevice: false } }],
  ['deviceTypes', ['LAPTOP', 'PHONE'], { classroom: { deviceTypes: 'LAPTOP;PHONE' } }],
  ['countryId', 'us', { location: { state: { id: 'ohio' } } }],
  ['countryId', 'de', { location: { country: { id: 'de' }, state: { id: '' }, city: 'Dale' } }],
])('%s takes %j', (name, value, changed) => {
  const profile = {
    classroom: { sameClass: true },
    location: { country: { id: 'us' }, state: { id: 'ohio' }, city: 'Dale' },
  }
  expect(changeProfile(profile, { name, value })).toMatchObject(changed)
})

const TEACHER: Audience = { isStaff: true, isPublisher: false, hasPassword: true, canSell: false }

// Each row changes a few traits of the teacher and gives the number of sections per group. A group
// with nothing to show is left out instead of staying empty.
test.each<[Partial<Audience>, number[]]>([
  [{ isStaff: false, canSell: true }, [2]],
  [{ hasPassword: false }, [5, 2]],
  [{ isPublisher: true, canSell: true }, [6, 5, 2]],
])('%j has these sections in its groups: %j', (audience, counts) => {
  const tree = getEditSectionsTree({ ...TEACHER, ...audience }, { main: 0, sub: 0 })
  expect(tree.map(({ children }) => children.length)).toEqual(counts)
})

// A place may come encoded in full, in part or as an object. One that can't be read, or lies
// outside the tree, leads to the first section.
test.each([
  ['%7B%22main%22%3A1%2C%22sub%22%3A0%7D', 'PurchaseHistoryView'],
  ['{%22main%22:1,%22sub%22:0}', 'PurchaseHistoryView'],
  [{ main: 2, sub: 0 }, 'EditSectionMyInformation'],
  ['{%', 'EditSectionMyInformation'],
  ['null', 'EditSectionMyInformation'],
])('the address %j opens %s', (value, id) => {
  const nodes = getEditSectionsTree(TEACHER, readPlace(value)).flatMap(({ children }) => children)
  // Matching against an array of one also proves that no second section is selected.
  expect(nodes.filter(({ isSelected }) => isSelected)).toMatchObject([{ id }])
})
