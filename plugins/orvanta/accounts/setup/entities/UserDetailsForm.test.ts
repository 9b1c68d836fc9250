// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { NEW_ID } from '../SETUP_CONSTANTS.ts'
import { EntityAdminService } from './EntityAdminService.ts'
import { UserDetailsForm } from './UserDetailsForm.tsx'

// The form reads its labels from `lang` while it renders, so the texts must be filled in before
// the test makes one.
Object.assign(lang, root)

test('a new student’s user name follows the name, until the administrator writes another', async () => {
  // Both lists are read even for a new account; only the read of the stored record is skipped, so
  // it needs no stub.
  vi.spyOn(EntityAdminService, 'getAllRoles').mockResolvedValue([])
  vi.spyOn(EntityAdminService, 'getAllPermissions').mockResolvedValue([])
  const form = new UserDetailsForm({ item: { id: NEW_ID, apiType: 'student' } })
  await form.render()
  await vi.waitFor(() => expect(form.element!.querySelector('[name=firstName]')).not.toBeNull())
  const type = (name: string, text: string) =>
    act(async () => typeText(form.element!.querySelector<HTMLInputElement>(`[name=${name}]`)!, text))
  await type('firstName', 'Zoë')
  await type('lastName', "O'Neil")
  expect(form.item.userName).toBe('zoe.oneil')
  // The input is called username although the member is userName. From here the name no longer
  // equals the proposal, so the next change of the first name must leave it alone.
  await type('username', 'zoe7')
  await type('firstName', 'Zoey')
  expect(form.item.userName).toBe('zoe7')
})
