// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { StudentAssignment, TrackerDetails } from '#tenant-server/contract/assignments.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import { ScoringModule } from './ScoringModule.tsx'
import type { ScoringNode } from './ScoringTree.tsx'

test('the rows follow when work is opened that was turned in since they were read', async () => {
  const responses = [{ id: 'r', status: 'COMPLETED' }]
  const read = vi.spyOn(AssignmentService, 'getAssignmentTracker').mockResolvedValue({ responses } as TrackerDetails)
  const showRows = vi.fn()
  // The module is never rendered here; refreshRows needs no more than the entity's id and a left
  // panel with showRows.
  const scoring = Object.assign(new ScoringModule(), { entity: { id: 't' }, leftPanel: { showRows } })
  const openFrom = (status: string) => {
    const panel = scoring._constructRightPanel({ id: 'r', name: 'Amara', row: { status } } as ScoringNode)
    panel.load({ status: 'COMPLETED', assignmentTracker: {} } as StudentAssignment)
  }
  // Row and loaded response agree, so the tracker isn't read again.
  openFrom('COMPLETED')
  expect(read).not.toHaveBeenCalled()
  // Now the row still says OPENED while the response says COMPLETED. The rows arrive after an
  // awaited read, hence the wait.
  openFrom('OPENED')
  await vi.waitFor(() => expect(showRows).toHaveBeenCalledWith(expect.objectContaining({ responses })))
})
