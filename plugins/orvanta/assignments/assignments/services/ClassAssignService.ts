import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { post } from '#foundation/rest/post.ts'
import type { AssignmentDelivery } from '#tenant-server/contract/assignments.ts'

export const ClassAssignService = {
  /** The school knows by the sign-in whether a student asks. */
  getMyClasses: (_isStudent?: boolean) => ResourceProviderService.getMyClasses(),
  /** Makes a delivery, or changes the one that `id` names. */
  assignToClass: (delivery: AssignmentDelivery & { startDate: number; dueDate: number }) =>
    post<{ assignmentTrackerId: string }>('/assignment/assignToClass', delivery),
}
