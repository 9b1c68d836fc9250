// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { press, render } from '#builder/testing/render.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { RoleRecord, UserRecord } from '#tenant-server/contract/setup.ts'
import { EntityDetailView } from './detailViews.tsx'
import { EntityAdminService } from './EntityAdminService.ts'

/**
 * Twelve holders at ten a page make two pages, without which there would be no button 2 to press.
 * The cast allows a record with only the members that this test needs.
 */
const role = { id: 'r', objectType: 'ROLE', apiType: 'role', permissions: [], userCount: 12 } as unknown as RoleRecord
const holders = (userName: string) => ({ data: [{ id: userName, userName }] }) as RestEnvelope<UserRecord[]>

test('the people with a role stay until those of the next page have come', async () => {
  // Left open on purpose, so that the test can look at the list while the second page is still on
  // its way.
  const next = withResolvers<RestEnvelope<UserRecord[]>>()
  vi.spyOn(EntityAdminService, 'getEntityById').mockResolvedValue(role)
  vi.spyOn(EntityAdminService, 'getAllPermissions').mockResolvedValue([])
  const read = vi.spyOn(EntityAdminService, 'getUsersWithRole')
  read.mockResolvedValueOnce(holders('ada')).mockReturnValueOnce(next.promise)
  await render(<EntityDetailView item={role} />)
  const shown = () => [...document.querySelectorAll('.ov-setup-people .ov-muted')].map(({ textContent }) => textContent)
  await press('2')
  // The second request is pending here: the old names must still stand, not an empty list or a
  // sign of loading.
  expect(shown()).toEqual(['ada'])
  await act(async () => next.resolve(holders('ben')))
  expect(shown()).toEqual(['ben'])
  // The button reads 2 but the request says 1, because the holders' pages count from 0.
  expect(read.mock.calls).toEqual([
    ['r', 0, 10],
    ['r', 1, 10],
  ])
})
