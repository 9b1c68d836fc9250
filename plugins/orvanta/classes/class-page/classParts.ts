import type { ComponentType } from 'react'
import type { Rubric, RubricGrading } from '#assignments/rubrics/model/Rubric.ts'
import type { CurrentUser } from '#foundation/users/UserContext.ts'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { CommentPage, FeedPost } from '../feed/model/feedRecords.ts'
import type { ClassInfo } from './shell/ClassInfo.ts'

type Load<Part> = () => Promise<Part>
type LoadComponent<Props> = Load<{ default: ComponentType<Props> }>

export interface AttachmentPreview {
  id: string
  type: string
  postData: FeedPost
  commentData: CommentPage
}

export interface FeedProps {
  /** None for the feed of all the user's classes. */
  classInfo?: ClassInfo
  scrollContainer?: HTMLElement
  userService: CurrentUser
  onAttachmentPreview: (preview: AttachmentPreview) => void
}

export interface RubricProps {
  rubric?: Rubric
  rubricGrading?: RubricGrading
  studentView?: boolean
  totalPoints?: number
}

/** What the class page shows of other areas, each fetched when it is first needed. What is missing here isn't offered. */
export const classParts: {
  /** The views of these nodes of the tree. Each is made with `classInfo`, but for the calendar. */
  nodeViews: Partial<Record<'CALENDAR' | 'NOTEBOOKS' | 'LEADERBOARD', Load<ViewClass>>>
  /** The planner's form, which delivers an assignment. */
  eventForm?: Load<ViewClass>
  rubricDetails?: LoadComponent<RubricProps>
} = {
  rubricDetails: () => import('#assignments/rubrics/scoring/RubricScoringDetails.tsx'),
  nodeViews: {
    NOTEBOOKS: async () => (await import('../ui-notebook/builder/ClassNotebooksView.ts')).ClassNotebooksView,
    CALENDAR: async () => (await import('#assignments/planner/PlannerCalendarView.tsx')).PlannerCalendarView,
    LEADERBOARD: async () => (await import('../leaderboard/ClassLeaderboardView.tsx')).ClassLeaderboardView,
  },
  eventForm: async () => (await import('#assignments/planner/PlannerEventForm.tsx')).PlannerEventForm,
}
