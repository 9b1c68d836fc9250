import type { ComponentType } from 'react'
import type { LegacyView, ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'

type Load<Part> = () => Promise<Part>

export interface CommentList extends LegacyView {
  loadMore(): unknown
}

/** What the drive shows of other areas, each fetched when it is first needed. */
export const driveParts: {
  commentList: Load<ViewClass<CommentList>>
  classesSelect: Load<{
    default: ComponentType<{ value: string[]; onChange: (ids: string[]) => void; placeholder: string; id: string }>
  }>
  publishForm: Load<ViewClass>
  deliveryForm: Load<ViewClass>
} = {
  commentList: async () => (await import('#classes/feed/comments/LegacyCommentList.tsx')).LegacyCommentList,
  classesSelect: () => import('#classes/class-page/services/OvClassesMultiSelect.tsx'),
  publishForm: async () => (await import('#marketplace/publishing/PublishForm.tsx')).PublishForm,
  deliveryForm: async () => (await import('#assignments/planner/PlannerEventForm.tsx')).PlannerEventForm,
}
