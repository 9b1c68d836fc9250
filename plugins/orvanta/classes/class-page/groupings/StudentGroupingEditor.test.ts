// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { StudentGroupingService } from '../services/StudentGroupingService.ts'
import { StudentGroupingEditor } from './StudentGroupingEditor.tsx'

Object.assign(lang, root)

test('groups that aren’t saved yet outlast a page that a tablet throws away, until they are given up', async () => {
  const stored = { id: 'tables', name: 'Tables', description: '', sectionId: 'maths', studentGroups: [] }
  vi.spyOn(StudentGroupingService, 'getGroupingById').mockResolvedValue(stored as never)
  // Each call stands for a page opened afresh: the editor is new but has the same id, so that only
  // a kept draft can link it to the one before.
  const open = async () => {
    const editor = new StudentGroupingEditor({ groupingId: 'tables', studentsCount: 5 })
    await editor._loadGrouping()
    return editor
  }
  ;(await open()).createGroup()
  const again = await open()
  expect([again.grouping!.studentGroups.length, again.dirtyGrouping]).toEqual([1, true])
  // Back at the stored state nothing is dirty, which ends the draft, and the third editor finds
  // none.
  again.setGrouping(stored as never)
  expect((await open()).dirtyGrouping).toBe(false)
})
