// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { Grouping } from '#tenant-server/contract/classes.ts'
import { LaterSaves } from './laterSaves.ts'
import { post } from './post.ts'
import { openTestPage } from './testPage.ts'

test('a save that would undo another goes out again once the user wants that', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  const { id: sectionId } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  const save = (grouping: Partial<Grouping>) => post<Grouping>('/studentGrouping/save', grouping)
  const loaded = await save({ sectionId, name: 'Teams', studentGroups: [] })
  // Gives the other save a later time than the one in `loaded`, by which the school can tell that
  // `loaded` is out of date.
  server.wait(1000)
  const theirs = await save({ ...loaded, name: 'Reading circles' })

  const askToReplace = vi.fn(async () => false)
  Object.assign(LaterSaves, { askToReplace })
  // Declined, so agreedReplacement gives nothing and the 409 reaches the caller.
  await expect(save({ ...loaded, name: 'Pairs' })).rejects.toMatchObject({ status: 409 })
  const { lastUpdatedOn } = theirs
  expect(askToReplace.mock.calls).toEqual([[{ lastUpdatedOn, lastUpdatedBy: 'Maya Lindqvist' }]])
  // The same outdated save is refused again, but now goes out a second time naming the time of the
  // save it replaces, and is taken.
  askToReplace.mockResolvedValue(true)
  expect(await save({ ...loaded, name: 'Pairs' })).toMatchObject({ name: 'Pairs' })
})
