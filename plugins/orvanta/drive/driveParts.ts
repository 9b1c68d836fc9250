/** What the drive shows of other areas, each fetched when it is first needed. */
export const driveParts = {
  commentList: async () => (await import('#classes/feed/comments/LegacyCommentList.tsx')).LegacyCommentList,
  classesSelect: () => import('#classes/class-page/services/OvClassesMultiSelect.tsx'),
  publishForm: async () => (await import('#marketplace/publishing/PublishForm.tsx')).PublishForm,
  deliveryForm: async () => (await import('#assignments/planner/PlannerEventForm.tsx')).PlannerEventForm,
}
