/*
 * Checks how a grouping is cut when some students were absent, with both service calls replaced so
 * that nothing is sent.
 */
import { expect, test, vi } from 'vitest'
import { StudentGroupingService } from '#classes/class-page/services/StudentGroupingService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { createGrouping } from './createGrouping.ts'

// The texts have to be filled in before the call, since the group names are formatted from them.
Object.assign(lang, root)

test('who was absent is in no group, and not among the weakest', async () => {
  // Null stands for absent. Below it becomes a total of 0, the same as `weak` has, so `hasStarted`
  // alone tells them apart.
  const scores = { absent: null, weak: 0, middle: 2, strong: 5, away: null }
  const studentResults = Object.entries(scores).map(([id, score]) => ({
    id,
    hasStarted: score !== null,
    totalScore: score ?? 0,
  }))
  vi.spyOn(StudentGroupingService, 'getStudentAndGrouping').mockResolvedValue({ students: studentResults } as never)
  const save = vi.spyOn(StudentGroupingService, 'saveGrouping').mockResolvedValue({ id: 'grouping' } as never)
  const { students } = await createGrouping({ title: 'Quiz', sectionId: 'class', studentResults } as never)
  const groups = save.mock.calls[0]![0].studentGroups!.map(({ students }) => students.map(({ id }) => id))
  expect([groups, students.length]).toEqual([[['strong'], ['middle'], ['weak']], 5])
})
