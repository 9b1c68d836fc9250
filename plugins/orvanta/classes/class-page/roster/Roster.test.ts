/*
 * Checks that a reload does not bring back a student who was removed while the answer was on its
 * way.
 */
import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import type { SectionRecord, StudentRecord } from '#tenant-server/contract/classes.ts'
import { SectionService } from '../services/SectionService.ts'
import { Roster } from './Roster.ts'

test('a student who is removed while the roster is read stays away', async () => {
  const [ada, ben] = ['ada', 'ben'].map((id) => ({ id, firstName: id, lastName: id }) as StudentRecord)
  const roster = new Roster({ id: 'class', studentDTOs: [ada, ben] } as SectionRecord)
  const read = vi.spyOn(SectionService, 'findFullyLoadedSectionById')
  // The removal happens inside the first read, so its answer still lists ada and is out of date on
  // arrival.
  read.mockImplementationOnce(async () => {
    roster.removeStudent('ada')
    return { id: 'class', studentDTOs: [ada, ben] } as SectionRecord
  })
  read.mockResolvedValueOnce({ id: 'class', studentDTOs: [{ ...ben, firstName: 'Ben' }] } as SectionRecord)
  const seen = vi.fn()
  const stop = autorun(() => seen(roster.students.map(({ id }) => id)))
  await roster.reloadRosterData()
  stop()
  // The outdated answer would show up as a second list with ada. The last entry repeats ben
  // because the second read replaces the records, although the ids stay the same.
  expect(seen.mock.calls).toEqual([[['ada', 'ben']], [['ben']], [['ben']]])
})
